/*
 * Keeps one record per user of friends, blocked users and open requests, and replaces the whole
 * record on each change. Each change reads the record through circleOf, builds new arrays and puts
 * the result back. befriend and part write both users' records; the other changes touch one.
 */
import { Table } from "./store";

/** Whom a user knows. */
interface Circle {
  readonly id: string;
  friends: string[];
  blocked: string[];
  /** Who would like to be a friend. */
  asking: string[];
}

const circles = new Table<Circle>("circles", () => []);

export function circleOf(user: string): Readonly<Circle> {
  // The empty circle is not stored, so reading leaves no trace.
  return circles.get(user) ?? { id: user, friends: [], blocked: [], asking: [] };
}

export function ask(asker: string, user: string): void {
  const circle = circleOf(user);
  // Removing the asker first keeps the list free of duplicates: when "a" asks again, ["a", "b"]
  // becomes ["b", "a"].
  circles.put({ ...circle, asking: [...without(circle.asking, asker), asker] });
}

export function befriend(one: string, other: string): void {
  // Becoming friends also lifts a block and clears a request on either side.
  for (const [user, friend] of pairs(one, other)) {
    const { friends, blocked, asking } = circleOf(user);
    circles.put({
      id: user,
      friends: [...without(friends, friend), friend],
      blocked: without(blocked, friend),
      asking: without(asking, friend),
    });
  }
}

export function part(one: string, other: string): void {
  for (const [user, friend] of pairs(one, other)) {
    const circle = circleOf(user);
    circles.put({ ...circle, friends: without(circle.friends, friend) });
  }
}

export function block(user: string, other: string): void {
  const { friends, blocked, asking } = circleOf(user);
  circles.put({
    id: user,
    friends: without(friends, other),
    blocked: [...without(blocked, other), other],
    asking: without(asking, other),
  });
}

export function unblock(user: string, others: readonly string[]): void {
  const circle = circleOf(user);
  circles.put({ ...circle, blocked: circle.blocked.filter((id) => !others.includes(id)) });
}

const without = (ids: readonly string[], id: string) => ids.filter((other) => other !== id);
const pairs = (one: string, other: string) =>
  [
    [one, other],
    [other, one],
  ] as const;
