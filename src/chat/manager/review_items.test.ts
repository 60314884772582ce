import { expect, test } from "vitest";
import { ReviewItems, type ReviewPage } from "@/chat/manager/review_items";
import { setLearner } from "@/common/util/learner";
import { WordSentence } from "@/word/model/review_item";

const wordOf = (eng: string) => Object.assign(new WordSentence(), { eng });
const textOf = (items: readonly (WordSentence | undefined)[]) =>
  items.map((item) => item?.eng ?? "-").join(" ");

/** A service with so many words, whose replies come when `answer` is called, in any order. */
function serve(length: number) {
  const words = Array.from({ length }, (_, index) => `w${index}`);
  const requests: { asked: string; answer: (error?: string) => Promise<void> }[] = [];
  const items = new ReviewItems({
    size: 15,
    fetch: ({ count, offset = 0 }) => {
      const next = offset + Math.max(count, 0);
      const page: ReviewPage = {
        items: words.slice(offset, next).map(wordOf),
        hasMore: next < words.length,
        offset: next,
        total: words.length,
      };
      return new Promise((resolve) => {
        const answer = async (error?: string) => {
          requests.splice(requests.indexOf(request), 1);
          resolve(error ?? page);
          await new Promise((done) => setTimeout(done));
        };
        const request = { asked: `${count} at ${offset}`, answer };
        requests.push(request);
      });
    },
  });
  const answerAll = async () => {
    while (requests[0]) await requests[0].answer();
  };
  /** The learner reads the card so well that the service drops it. */
  const master = (item: WordSentence | undefined) => {
    if (!item) throw new Error("There is no card");
    words.splice(words.indexOf(item.eng ?? ""), 1);
    items.onOffline(item);
  };
  return { items, words, requests, answerAll, master };
}

test("a deck fills from both ends, with each card once and in its place", async () => {
  const { items, words, requests, answerAll, master } = serve(50);
  const all = words.join(" ");
  void items.load();
  await answerAll();
  const slots = items.open();
  expect(textOf(slots)).toBe(
    [...words.slice(0, 15), ...Array.from({ length: 20 }, () => "-"), ...words.slice(35)].join(" "),
  );
  master(slots[2]);
  master(slots[49]);
  items.onOffline(slots[49]!);
  items.onLoadTail();
  items.onLoadTail();
  expect(requests.map(({ asked }) => asked)).toEqual(["15 at 19"]);
  await answerAll();
  master(slots[21]);
  items.onLoadHead();
  expect(requests.map(({ asked }) => asked)).toEqual(["5 at 14"]);
  await answerAll();
  expect(textOf(slots)).toBe(all);
  expect(items.total).toBe(47);
});

test("the last cards come into a deck that was opened before them", async () => {
  const { items, requests, answerAll } = serve(20);
  void items.load();
  await requests[0]?.answer();
  const slots = items.open();
  let fills = 0;
  items.onFilled = () => fills++;
  await answerAll();
  expect([slots[19]?.eng, fills]).toEqual(["w19", 1]);
});

test("a review that begins before the list has come anew counts right", async () => {
  const { items, words, requests, answerAll, master } = serve(40);
  const all = words.slice(1).join(" ");
  void items.load();
  await answerAll();
  master(items.open()[0]);
  void items.load({ reload: true });
  items.close();
  expect(items.head).toHaveLength(14);
  const slots = items.open();
  await answerAll();
  master(slots[3]);
  items.onLoadHead();
  expect(requests[0]?.asked).toBe("9 at 14");
  await answerAll();
  expect(textOf(slots)).toBe(all);
});

test("a reply that a reload has overtaken changes nothing, nor does its failure", async () => {
  for (const error of [undefined, "timeout"]) {
    const { items, requests, answerAll } = serve(40);
    void items.load();
    await answerAll();
    const more = items.load();
    const [late] = requests;
    void items.load({ reload: true });
    await requests[1]?.answer();
    await late?.answer(error);
    expect(await more).toBeUndefined();
    await answerAll();
    expect(items.head).toHaveLength(15);
  }
});

test("another learner begins with a list of her own", async () => {
  setLearner("6");
  const { items, requests, answerAll } = serve(40);
  void items.load();
  await answerAll();
  void items.load();
  await answerAll();
  setLearner("7");
  void items.load({ reload: true });
  expect([items.head, requests[0]?.asked]).toEqual([[], "15 at 0"]);
});
