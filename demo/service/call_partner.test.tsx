import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { MessageType } from "@/channels/service/messages";
import { CallPartner } from "./call_partner";
import { partnerScript } from "./partner_script";

type Ext = Record<string, string>;
type Message = { from: string; type: number; ext: Ext };

/** Of eight lines. */
const topic = "1101";
const { score, scoreReceived, helpFinished, playSentence, scoreOverdue } = MessageType;
const { retry, exchangeRoles, challenge, topicOfDialogue } = MessageType;

beforeEach(() => {
  vi.useFakeTimers();
  partnerScript.reads(() => 90);
});

afterEach(() => {
  partnerScript.reset();
  vi.useRealTimers();
});

/** A partner in a room with nobody: what she says, and what she reads aloud. */
async function meet({ role = "A" } = {}) {
  const said: Message[] = [];
  const voices: string[] = [];
  const send = (type: number, ext: Ext) => void said.push({ from: role, type, ext });
  const partner = new CallPartner({ topic, role, send });
  const play = async (voice: string) => void voices.push(voice);
  const close = vi.fn<() => void>();
  partner.enter({ play, weaken: () => {}, close });
  const pass = (time: number) => vi.advanceTimersByTimeAsync(time);
  const all = (type: number) => said.filter((message) => message.type === type);
  /** They talk freely, where each may ask for something. */
  const rest = () => partner.hear(MessageType.continueFreeChat, {});
  await pass(1000);
  return { partner, said, voices, close, pass, all, rest };
}

/** How the learner has read a line. */
const read = (line: number, points: number, flags: Ext = {}): [number, Ext] => [
  score,
  { score: String(points), index: String(line), msg_id: `${topic}_${line}_${points}`, ...flags },
];

test("two partners read a dialogue to its end, in turns", async () => {
  const said: Message[] = [];
  const voices: string[] = [];
  const sides = new Map<string, CallPartner>();
  for (const [role, other] of [
    ["A", "B"],
    ["B", "A"],
  ] as const) {
    const send = (type: number, ext: Ext) => {
      said.push({ from: role, type, ext });
      sides.get(other)?.hear(type, ext);
    };
    sides.set(role, new CallPartner({ topic, role, send }));
  }
  const picture = {
    play: async (voice: string) => void voices.push(voice),
    weaken: () => {},
    close: () => {},
  };
  for (const side of sides.values()) side.enter(picture);
  await vi.advanceTimersByTimeAsync(35_000);
  expect(voices).toEqual([1, 2, 3, 4, 5, 6, 7, 8].map((line) => `line-${topic}-${line}`));
  const scores = said.filter(({ type }) => type === score);
  expect(scores.map(({ from }) => from).join("")).toBe("ABABABAB");
});

test("a score is said again until it has been received", async () => {
  const { partner, pass, all } = await meet();
  await pass(6000);
  expect(all(score)).toHaveLength(1);
  await pass(3000);
  expect(all(score)).toHaveLength(2);
  partner.hear(scoreReceived, { msg_id: `${topic}_0_0` });
  await pass(60_000);
  expect(all(score)).toHaveLength(2);
  partner.hear(scoreOverdue, { msg_id: `${topic}_0` });
  expect(all(score).at(-1)?.ext).toMatchObject({ index: "0", score: "90", failed: "false" });
});

test.for([
  { star: "1", toHelp: 2, toEnd: 4 },
  { star: "3", toHelp: 3, toEnd: 5 },
])("read for star $star, she asks for help after $toHelp misses", async (limits) => {
  const { star, toHelp, toEnd } = limits;
  const { partner, pass, all, rest } = await meet();
  partnerScript.reads(() => 30);
  rest();
  partner.hear(challenge, { star, role: "B" });
  await pass(60_000);
  const ids = new Set(all(score).map(({ ext }) => ext.msg_id));
  expect(ids.size).toBe(toEnd);
  const idOf = (flag: string) => all(score).find(({ ext }) => ext[flag] === "true")?.ext.msg_id;
  expect(idOf("need_help")).toBe(`${topic}_0_${toHelp}`);
  expect(idOf("failed")).toBe(`${topic}_0_${toEnd}`);
  expect([all(playSentence).length, all(helpFinished).length]).toEqual([1, 1]);
});

test("she answers a score once, and one that comes too early not at all", async () => {
  const { partner, pass, all, voices } = await meet({ role: "B" });
  partner.hear(...read(0, 80));
  expect(all(scoreReceived)).toHaveLength(0);
  await pass(3500);
  partner.hear(...read(2, 80));
  expect(all(scoreReceived)).toHaveLength(0);
  partner.hear(...read(0, 80));
  partner.hear(...read(0, 80));
  expect(all(scoreReceived)).toHaveLength(1);
  await pass(4000);
  expect(voices).toEqual([`line-${topic}-2`]);
});

test("she waits while the learner is helped, and asks for a score that does not come", async () => {
  const { partner, pass, all, voices } = await meet({ role: "B" });
  await pass(3500);
  partner.hear(...read(0, 30, { need_help: "true" }));
  partner.hear(...read(0, 80));
  expect(all(scoreReceived)).toHaveLength(1);
  partner.hear(helpFinished, {});
  await pass(12_000);
  expect(all(scoreOverdue).at(-1)?.ext).toEqual({ msg_id: `${topic}_0` });
  partner.hear(...read(0, 80));
  await pass(4000);
  expect(voices).toEqual([`line-${topic}-2`]);
});

test("asked for two things in a row, she agrees to the first alone", async () => {
  const { partner, pass, all, rest } = await meet();
  rest();
  partner.hear(retry, {});
  await pass(1000);
  partner.hear(exchangeRoles, {});
  await pass(1100);
  partner.hear(exchangeRoles, {});
  await pass(5000);
  expect([all(retry + 10_000).length, all(exchangeRoles + 10_000).length]).toEqual([1, 0]);
  expect(partner.role).toBe("A");
});

test("of two agreements that cross each other she keeps the earlier one", async () => {
  const { partner, pass, all, rest } = await meet();
  const first = String(Date.now());
  rest();
  partner.hear(retry, {});
  await pass(2000);
  const time = all(retry + 10_000)[0]?.ext.request_time;
  partner.hear(exchangeRoles + 10_000, { request_time: String(Number(time) + 300) });
  expect(partner.role).toBe("A");
  partner.hear(exchangeRoles + 10_000, { request_time: first });
  expect(partner.role).toBe("B");
  rest();
  partner.hear(retry, {});
  await pass(1000);
  partner.hear(exchangeRoles + 10_000, { request_time: first });
  await pass(2000);
  expect(all(retry + 10_000)).toHaveLength(1);
});

test("an agreement that came before hers undoes what she has agreed to", async () => {
  const { partner, pass, rest } = await meet();
  const time = String(Date.now());
  rest();
  partner.hear(exchangeRoles, {});
  await pass(2000);
  expect(partner.role).toBe("B");
  partner.hear(retry + 10_000, { request_time: time });
  expect(partner.role).toBe("A");
});

test("she agrees to another round, in the other role where that is wished", async () => {
  const { partner, pass, all, rest } = await meet();
  rest();
  partner.hear(exchangeRoles, {});
  await pass(2000);
  expect(partner.role).toBe("B");
  rest();
  partner.hear(challenge, { star: "4", role: "B" });
  await pass(2000);
  expect(all(challenge + 10_000)[0]?.ext).toMatchObject({ star: "4", role: "B" });
  expect(partner.role).toBe("A");
  expect(all(topicOfDialogue)).toHaveLength(3);

  partnerScript.answers(() => "ignore");
  rest();
  partner.hear(retry, {});
  await pass(2000);
  expect(all(topicOfDialogue)).toHaveLength(3);
});

test("without network nothing comes from her; nothing at all after she has left", async () => {
  const { partner, pass, said, close } = await meet();
  const before = said.length;
  partnerScript.offline(7000);
  await pass(6900);
  expect(said).toHaveLength(before);
  await pass(3000);
  expect(said.length).toBeGreaterThan(before);
  partnerScript.leave();
  expect(close).toHaveBeenCalledOnce();
  const end = said.length;
  partner.hear(retry, {});
  await pass(400_000);
  expect(said).toHaveLength(end);
});
