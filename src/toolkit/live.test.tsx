/*
 * Checks how live values reach those who read them: views that are built again, listeners that are
 * called at once, and derived values in between. Views are built later, so those tests wait for a
 * frame, while listeners and `frontChanged` are checked directly after the assignment.
 */
import type { ReactNode } from "react";
import { expect, test } from "vitest";
import { Derived, Live } from "@/toolkit/live";
import { Part } from "@/toolkit/part";
import { PageRoute } from "@/toolkit/route";
import { State } from "@/toolkit/state";
import { nextFrame, showApp } from "@/toolkit/testing";
import { useLive } from "@/toolkit/view_context";

test("a change builds the views that read the value, once for all changes of a turn", async () => {
  const unread = new Live(6);
  const hasUnread = new Derived(() => unread.value > 0);
  const built: string[] = [];
  class Count extends State {
    protected build(): ReactNode {
      built.push("count");
      return unread.value;
    }
  }
  class Dot extends State {
    protected build(): ReactNode {
      built.push("dot");
      return hasUnread.value ? "•" : "";
    }
  }
  function Badge(): ReactNode {
    built.push("badge");
    return useLive(unread);
  }
  const { screen } = await showApp([<Count key={1} />, <Dot key={2} />, <Badge key={3} />]);
  expect(screen.textContent).toBe("6•6");

  built.length = 0;
  unread.value = 8;
  unread.value = 7;
  await nextFrame();
  expect(screen.textContent).toBe("7•7");
  // Two assignments give one build each. The dot is left out because `hasUnread` was true before
  // and still is.
  expect(built).toEqual(["count", "badge"]);
  unread.value = 0;
  await nextFrame();
  expect(screen.textContent).toBe("00");
});

test("a function view that reads a value without following it is told so", async () => {
  const name = new Live("Ann");
  const { errors } = await showApp(<Part build={() => <Name />} />);
  function Name(): ReactNode {
    return name.value;
  }
  // The value is read outside `readAs`, while React has its hooks ready for a function view; that
  // is when `Live` throws.
  expect(String(errors[0])).toContain("useLive");
});

test("a derived value follows its sources only while somebody follows it", async () => {
  const source = new Live(1);
  let computed = 0;
  const double = new Derived(() => {
    computed++;
    return source.value * 2;
  });
  expect(double.value).toBe(2);
  source.value = 2;
  // Without a follower nothing is kept, so each of the two reads computes.
  expect([double.value, computed]).toEqual([4, 2]);

  const told: number[] = [];
  const stop = double.listen((value) => told.push(value));
  // Whoever was there first still finds the new value.
  source.listen(() => told.push(double.value + 0.5));
  source.value = 3;
  // The derived value is told before the plain listener, which therefore reads 6 and not the old
  // 4.
  expect(told).toEqual([6, 6.5]);
  stop();
  computed = 0;
  source.value = 4;
  // `double` has let go of `source`; the one computation comes from the listener still there,
  // which reads it.
  expect(computed).toBe(1);
});

test("a view is in front while its tab, its page and the app are; a page covers it", async () => {
  const tab = new Live(0);
  const fronts: boolean[] = [];
  class Tab extends State {
    protected override frontChanged(isFront: boolean): void {
      fronts.push(isFront);
    }
    protected build(): ReactNode {
      return "tab";
    }
  }
  const { navigator } = await showApp(
    <Part isFront={() => tab.value === 0} build={() => <Tab />} />,
  );
  tab.value = 1;
  // Being in front at the beginning is not reported, only the change.
  expect(fronts).toEqual([false]);
  const page = new PageRoute({ builder: () => "page" });
  void navigator.push(page);
  await expect.poll(() => page.animation.status).toBe("completed");
  tab.value = 0;
  // The tab is chosen again, but the page still covers it.
  expect(fronts).toEqual([false]);
  page.close();
  expect(fronts).toEqual([false, true]);
});
