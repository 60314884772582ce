/*
 * Checks that a word list still grows when its reader jumps to the end right after the first page
 * has come. It shows WordRows over a real manager and scrolls a single time.
 */
import { expect, test } from "vitest";
import { Box } from "@/toolkit/layout";
import { showApp } from "@/toolkit/testing";
import { WordRows } from "@/word/component/word_list_parts";
import { WordRecordListManager } from "@/word/manager/word_record_list_manager";
import { startWords, wordOf } from "@/word/testing_word_feed";
import { WordListType } from "@/word/util/word_record_http_utils";
import { startPhone } from "../../../demo/phone/phone";

test("who is at the end of a list at once gets more words without another swipe", async () => {
  await startWords(await startPhone({ frame: false }));
  const words = new WordRecordListManager(WordListType.unlearnt, 12);
  const { screen } = await showApp(
    <WordRows
      words={words}
      keyOf={({ key }) => key}
      buildRow={(row) => <Box height={76}>{wordOf(row)}</Box>}
      retry={() => {}}
    />,
  );
  await expect.poll(() => words.items.length).toBe(15);
  const list = () => screen.querySelector(".scroll-view");
  // Fifteen rows of 76 make 1140, so passing 1000 means they are laid out and there is something
  // to scroll.
  await expect.poll(() => list()?.scrollHeight).toBeGreaterThan(1000);
  // Far beyond the end, so the browser stops at the last row.
  list()?.scrollTo(0, 10_000);
  await expect.poll(() => words.items.length).toBe(30);
});
