/*
 * Offers a learner people to meet and takes her likes and dislikes. Judgements are kept per pair
 * of learner and person, and the list route reads them back to decide who is shown and in which
 * order. A like may also bring a message of mutual liking, at once or after a delay, depending on
 * the person's id. Listing works for guests, while liking and disliking need an account.
 */
import type { DeckRoutes } from "@/channels/service/deck";
import { MessageType } from "@/channels/service/messages";
import { accountOf } from "./accounts";
import { cardOf } from "./cards";
import { failure, notSignedIn, success } from "./envelope";
import { circleOf } from "./friends";
import { later } from "./partners";
import { people, type Person } from "./people";
import { serve } from "./serve";
import { Table } from "./store";
import { tell } from "./tell";

/** What a learner thinks of somebody. */
interface Judgement {
  /** The learner's id and the person's. */
  readonly id: string;
  isLiked: boolean;
}

const judgements = new Table<Judgement>("judgements", () => []);
const thinkingTime = 20_000;

/** One in three likes the learner already, one will like her back, and one will not. */
const feelings = { already: 0, later: 1 };
/**
 * The remainder of the id decides, so a person feels the same at each call: 10011 gives 0 and
 * likes already, 10006 gives 1 and likes back later, 10007 gives 2 and never answers.
 */
const feelingOf = (person: string) => Number(person) % 3;

/** New faces first, then those whom the learner has passed over. */
function deckOf(learner: string, gender: number): Readonly<Person>[] {
  const { friends, blocked } = circleOf(learner);
  const opinion = ({ id }: Person) => judgements.get(`${learner}/${id}`)?.isLiked;
  const strangers = people
    .all()
    .filter(({ id }) => !friends.includes(id) && !blocked.includes(id))
    .filter((person) => !gender || person.gender === (gender === 1 ? "male" : "female"));
  const isNew = (person: Person) => opinion(person) === undefined;
  // A liked person is in neither half, since her opinion is true: she leaves the deck even before
  // she becomes a friend. A gender of 0 lets everybody through the filter above.
  return [...strangers.filter(isNew), ...strangers.filter((person) => opinion(person) === false)];
}

/** People to meet. */
export const deck = serve<DeckRoutes>({
  "GET /qz_rtc/v1/user_list": (context) => {
    const { id = "guest", prefer_gender = 0 } = accountOf(context) ?? {};
    const count = Number(context.req.query("count") ?? 10);
    // The cut comes before the cards are made, so a person without a card makes the answer shorter
    // than count.
    const found = deckOf(id, prefer_gender).slice(0, count);
    return success(context, { users: found.flatMap(({ id: person }) => cardOf(person) ?? []) });
  },
  "POST /qz_rtc/v1/like": async (context) => {
    const learner = accountOf(context)?.id;
    if (!learner) return notSignedIn(context);
    const { target_user_id: person = "" } = await context.req.parseBody<Record<string, string>>();
    // Checked before the judgement is stored, so a like for an unknown id leaves no record.
    if (!people.get(person)) return failure(context, 1010, "找不到这位用户");
    judgements.put({ id: `${learner}/${person}`, isLiked: true });
    const feeling = feelingOf(person);
    const isMutual = feeling === feelings.already;
    if (isMutual) tell(learner, person, MessageType.mutualLike);
    // The answer still says that the like is not mutual; the learner hears of it from the later
    // message, which comes from the person.
    if (feeling === feelings.later) {
      later(thinkingTime, () => tell(person, learner, MessageType.mutualLike));
    }
    return success(context, { is_liked: isMutual, target_user: `12:${person}` });
  },
  "POST /qz_rtc/v1/dislike": async (context) => {
    const learner = accountOf(context)?.id;
    if (!learner) return notSignedIn(context);
    const { target_user_id: person = "" } = await context.req.parseBody<Record<string, string>>();
    judgements.put({ id: `${learner}/${person}`, isLiked: false });
    return success(context, {});
  },
  "POST /qz_user/v1/report": async (context) => {
    const { target_user_id } = await context.req.json<{ target_user_id: number }>();
    if (!cardOf(String(target_user_id))) return failure(context, 1010, "找不到这位用户");
    return success(context, {});
  },
});
