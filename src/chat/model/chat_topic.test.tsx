import { beforeEach, expect, test } from "vitest";
import { ChatTopic, ChatTopicCategory, Dialogue } from "@/chat/model/chat_topic";
import { needsPurchase } from "@/chat/model/topic_purchase";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { signIn } from "@/common/testing_learner";
import { startPhone } from "../../../demo/phone/phone";

beforeEach(async () => {
  const phone = await startPhone({ frame: false });
  await phone.reset();
  await UserAccountManager.instance.logout();
});

function topicOf(json: object): ChatTopic {
  const topic = ChatTopic.fromJson(json);
  if (!topic) throw new Error("No topic was read");
  return topic;
}

test("a topic is read from the study service and from the game service", () => {
  const study = { NameCh: "点餐", TId: "42", CId: "7", Level: 3, Dialogue: [{ English: "Hi" }] };
  expect(topicOf(study)).toMatchObject({
    name: "点餐",
    id: "42",
    categoryId: "7",
    level: 3,
    dialogue: [{ english: "Hi", excludeWordsIdx: [0] }],
    lessonId: "0",
    dialogueCount: 0,
    star: 0,
    status: undefined,
    lock: false,
  });
  const game = { name_cn: "点餐", id: "42", category_id: "7", index: 5, star: 2, status: 1 };
  expect(ChatTopic.fromJsonNew(game)).toMatchObject({
    name: "点餐",
    id: "42",
    categoryId: "7",
    index: 5,
    star: 2,
    lock: true,
  });
  const nameless = { ...game, name_cn: undefined };
  expect([null, nameless].map(ChatTopic.fromJsonNew)).toEqual([undefined, undefined]);
});

test("a line that blanks no words differs from one that does not say", () => {
  expect(Dialogue.fromJson({ ExcludeWordsIdx: [] }).excludeWordsIdx).toEqual([]);
  expect(Dialogue.fromJson({}).excludeWordsIdx).toEqual([0]);
});

test("an empty line of a dialogue keeps the numbers of the others", () => {
  const lines = topicOf({ Dialogue: [{ English: "Hi" }, null, { English: "Bye" }] }).dialogue;
  expect(lines?.map(({ english }) => english)).toEqual(["Hi", undefined, "Bye"]);
});

test("a topic can be locked and unlocked", () => {
  const topic = new ChatTopic();
  topic.lock = true;
  expect(topic.status).toBe(1);
  topic.lock = false;
  expect(topic.status).toBe(2);
});

const remoteNames = new Map([
  [0, "零"],
  [2, "二"],
]);

test.each([
  [3, undefined, "优秀"],
  [3, new Map(), "优秀"],
  [9, undefined, "萌新"],
  [undefined, undefined, "萌新"],
  [2, remoteNames, "二"],
  [3, remoteNames, "萌新"],
])("level %o with the names %o is called %s", (Level, names, expected) => {
  expect(topicOf({ Level }).levelString(names)).toBe(expected);
});

test("a copy has its own list of lines and no role for the challenge", () => {
  const topic = topicOf({ TId: "1", Dialogue: [{ English: "Hi" }], role_of_3star: "A" });
  const copy = ChatTopic.clone(topic);
  expect(copy).toEqual(Object.assign(new ChatTopic(), topic, { roleOf3star: undefined }));
  expect(copy.dialogue).not.toBe(topic.dialogue);
  expect(ChatTopic.clone(new ChatTopic()).dialogue).toEqual([]);
});

test("a topic learns later on whether its lesson must still be bought", async () => {
  const topic = topicOf({ LessonId: 1301, Dialogue: [] });
  expect(topic).toMatchObject({ lessonId: "1301", needPurchased: true });
  await expect.poll(() => topic.needPurchased).toBe(false);
});

test("only lessons that are neither free nor of a course bought must be bought", async () => {
  await signIn();
  const lessons = ["1301", "1202", "1302", "no such lesson"];
  expect(await Promise.all(lessons.map(needsPurchase))).toEqual([false, false, true, true]);
});

test.each([
  [{ Topics: 10, Study: 1 }, 0.1],
  [{ Topics: 10 }, 0],
  [{ Topics: 10, Master: 4, Study: 2 }, 0.5],
  [{ Study: 1 }, 0],
])("of the category %o the share %d is learnt", (json, expected) => {
  expect(ChatTopicCategory.fromJson(json)?.learningRate).toBe(expected);
});

test("the stars of its topics tell how far a category is learnt", () => {
  const topicsWith = (stars: number[]) =>
    stars.map((star, index) => ({ star, id: index + 1, name_cn: "点餐" }));
  const topic_list = topicsWith([4, 2, 0, 6]);
  const category = ChatTopicCategory.fromJsonNew2({ name: "生活", topic_list });
  expect(category).toMatchObject({ name: "生活", topics: 4, learningRate: 0.625, star: 0 });
  const started = { name: "生活", topic_list: topicsWith([3, 1, 5]) };
  expect(ChatTopicCategory.fromJsonNew2(started)?.star).toBe(1);
  expect(ChatTopicCategory.fromLevel(2, "进阶", 8)).toMatchObject({
    id: "2",
    topics: 8,
    learningRate: 0,
    star: 0,
  });
});

test("a category counts its topics by state, and all of them", () => {
  const category = ChatTopicCategory.fromJson({ Topics: 5, Status: { "1": 2, "-1": 9 } });
  expect(category?.status).toEqual(
    new Map([
      ["1", 2],
      ["-1", 5],
    ]),
  );
});

test("a category is the same one when only its counts have changed", () => {
  const [before, after, other] = [
    { CId: "1", NameCh: "生活", Topics: 5 },
    { CId: "1", NameCh: "生活", Topics: 6 },
    { CId: "2", NameCh: "生活", Topics: 5 },
  ].map((json) => ChatTopicCategory.fromJson(json) ?? new ChatTopicCategory());
  expect(after && before?.equals(after)).toBe(true);
  expect(other && before?.equals(other)).toBe(false);
});
