/*
 * Serves the dialogue that is read in a call and settles what the call earns. Starting a
 * conversation with a person adds one to the learner's unpaid count, and ending a chat takes one
 * off and pays for the lines. A dialogue that was scored in a room also counts towards the day and
 * can bring red packets and daily points. The end route depends on its order: count the call, pay,
 * then read the balance.
 */
import type { DialoguesRoutes } from "@/channels/service/dialogues";
import { accounts } from "./accounts";
import { otherRole } from "./call_partner";
import { callOf, nextTopicOf, roleOf } from "./call_rooms";
import { callsToday, countCall, planOf } from "./chat_plan";
import { dialogueOf } from "./content/topic_category";
import { success } from "./envelope";
import { dailyPoints, payPoints } from "./rtc";
import { serve } from "./serve";
import { Table } from "./store";
import { findTopic, roleFor } from "./topic_progress";
import { learnerOf, studyTopic } from "./topics";

const pointsPerLine = 5;
const pointsWithoutText = 10;
const dialogueEnded = "1";

/** How many dialogues a learner has begun that are not paid yet: an end may come late. */
const unpaid = new Table<{ id: string; count: number }>("unpaid", () => []);
/**
 * A learner without a record has nothing unpaid, so an end without a start earns nothing for its
 * lines.
 */
const unpaidOf = (learner: string) => unpaid.get(learner)?.count ?? 0;

const smallTalk = [
  "What did you have for breakfast?",
  "Do you have any pets?",
  "What's the weather like where you are?",
  "What do you do on weekends?",
  "Have you seen a good film lately?",
  "Where would you like to travel?",
  "Why are you learning English?",
];

/** What is read in a call, and what it earns. */
export const dialogues = serve<DialoguesRoutes>({
  "GET /qz_rtc/v1/dialogue": (context) => {
    const learner = learnerOf(context);
    const { tid, star, target_is_robot: isRobot } = context.req.query();
    const topic = findTopic(tid || nextTopicOf(learner));
    if (!topic) return success(context, { Topics: [] });
    const partner = isRobot === "1" ? undefined : callOf(learner)?.partner;
    // A given star asks for the role that belongs to that star; otherwise the role already set for
    // the topic is taken.
    const chosen = star ? roleFor(learner, topic.id, Number(star)) : roleOf(learner, topic.id);
    // With a partner in the call, his role decides and the learner gets the other one, so that the
    // two never read the same part. Without a partner it is the chosen role, or B.
    const role = partner ? otherRole(partner.role) : (chosen ?? "B");
    return success(context, {
      Role: role,
      TargetUserRole: otherRole(role),
      Topics: [{ ...studyTopic(topic, learner), Dialogue: dialogueOf(topic) }],
    });
  },
  "POST /qz_rtc/v1/start_conversation": async (context) => {
    const { with_robot } = await context.req.parseBody<Record<string, string>>();
    // Points are for talking to people.
    const isPaid = with_robot !== "1";
    const id = learnerOf(context);
    if (isPaid) unpaid.put({ id, count: unpaidOf(id) + 1 });
    return success(context, { can_acquire_bonus_point: isPaid });
  },
  "POST /qz_rtc/v1/end_chat": async (context) => {
    const form = await context.req.parseBody<Record<string, string>>();
    const learner = learnerOf(context);
    const isDialogue = form.category === dialogueEnded;
    // A score says that it was read to its end, a room that somebody else has read it too.
    const isCounted = isDialogue && !!form.score && !!form.room_id;
    // Must come before callsToday and planOf are read below, so that both can take this call into
    // account.
    const red_packets = isCounted ? countCall(learner) : [];
    const mayEarn = form.ignore_bonus_point !== "1";
    const isPaid = mayEarn && unpaidOf(learner) > 0;
    if (isPaid) unpaid.put({ id: learner, count: unpaidOf(learner) - 1 });
    // Twelve sentences, four of them without subtitles, make 5 * 12 + 10 * 4 = 100 points. They
    // are added only if a started conversation is still unpaid.
    const forLines =
      pointsPerLine * Number(form.total_sentence) +
      pointsWithoutText * Number(form.sentence_without_subtitle);
    const forDay = mayEarn && isCounted ? dailyPoints(callsToday(learner)) : 0;
    const points = forDay + (isPaid ? forLines : 0);
    if (points > 0) payPoints(learner, points, "视频对话");
    // Read after the payment, so the balance includes it. If it is now 620 with 20 for the day,
    // the window is sent 600.
    const { bonus_point = 0, scholarship = 0 } = accounts.get(learner) ?? {};
    return success(context, {
      bonus_point: points,
      red_packets,
      success_without_subtitle: isCounted && form.without_subtitle === "1",
      success_without_subtitle_target: false,
      // The app adds what it has not shown yet: the lines it has.
      ...(isDialogue && {
        pop_window_params: {
          ...planOf(learner),
          scholarship,
          bonus_point: bonus_point - forDay,
        },
      }),
    });
  },
  "GET /qz_rtc/v1/get_danmaku": (context) => {
    // The first question travels in a field of its own, and the other six as the list.
    const [FirstDanmaku, ...Danmaku] = smallTalk;
    return success(context, { FirstDanmaku, Danmaku });
  },
});
