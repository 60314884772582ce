import { wordTab } from "@/word/manager/word_tab";
import type { WordAnswerPost, WordAnswerServices } from "@/word/util/word_answer_services";
import { getTagId } from "@/word/util/word_books";
import { saveTagLastGid } from "@/word/util/word_cache";
import * as http from "@/word/util/word_http_utils";
import { openWordBookPage } from "@/word/util/word_pages";

/** What `WordAnswer` gets beside its card and its feed. */
export const wordAnswerService: WordAnswerServices = {
  get wordTab() {
    return wordTab.current;
  },
  postWordAnswer: (answer) => void post(answer),
  getTagId,
  saveTagLastGid: (tag, gid) => void saveTagLastGid(tag, gid),
  openWordBookPage: (options) => void openWordBookPage(options),
};

async function post({ callback, errorCallback, ...answer }: WordAnswerPost): Promise<void> {
  const reply = await http.postWordAnswer(answer);
  if (typeof reply === "string") errorCallback(reply);
  else callback(reply);
}
