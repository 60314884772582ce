import { WordPracticePanel } from "@/chat/component/word_practice_panel";
import { getWordScore, wordAudioPath } from "@/chat/util/dialogue_follow_audio_cache";
import { getWordInfo } from "@/chat/util/study_api";
import { showCommonModalBottomSheet } from "@/common/component/common_bottom_sheet";
import { QZToast } from "@/common/component/toast";
import { homeKey } from "@/common/util/home_key";
import { recorderState } from "@/common/util/upper_services";

let isLookingUp = false;

/** Looks a word of a sentence up, and lets the learner practise it. */
export function showWordPracticePanel(word: string): void {
  const { context } = homeKey;
  if (isLookingUp || !context) return;
  isLookingUp = true;
  const { top } = context.navigator;
  getWordInfo(word, {
    onSuccess: async (card) => {
      card.score = await getWordScore(card.eng ?? "");
      card.localAudio = wordAudioPath(word);
      isLookingUp = false;
      // The learner has gone on by now.
      if (context.navigator.top !== top || recorderState.isRecordingNow) return;
      void showCommonModalBottomSheet({
        context,
        name: "WordPracticePanel",
        borderRadius: 16,
        isScrollControlled: true,
        builder: () => <WordPracticePanel word={card} />,
      });
    },
    onFailure: () => {
      isLookingUp = false;
      QZToast.showToast("获取单词信息失败");
    },
  });
}
