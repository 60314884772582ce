import { WordPracticePanel } from "@/chat/component/word_practice_panel";
import type { FollowButtonPanelScheduler } from "@/chat/manager/follow_button_panel_scheduler";
import { getWordScore, wordAudioPath } from "@/chat/util/dialogue_follow_audio_cache";
import { getWordInfo } from "@/chat/util/study_api";
import { showCommonModalBottomSheet } from "@/common/component/common_bottom_sheet";
import { QZToast } from "@/common/component/toast";
import { homeKey } from "@/common/util/home_key";

let lookUps = 0;

/** Looks a word of a sentence up, and lets the learner practise it unless she reads the sentence. */
export async function showWordPracticePanel(
  word: string,
  sentence: FollowButtonPanelScheduler,
): Promise<void> {
  const { context } = homeKey;
  // Between two readings that belong together the microphone goes on by itself.
  const isIdle = () => sentence.currentMode === "roundButton";
  if (!context || !isIdle()) return;
  const lookUp = ++lookUps;
  const { top } = context.navigator;
  const card = await getWordInfo(word);
  if (lookUp !== lookUps) return;
  if (typeof card === "string") return QZToast.showToast("获取单词信息失败");
  card.score = await getWordScore(card.eng ?? "");
  card.localAudio = await wordAudioPath(word);
  // The learner has gone on by now.
  if (context.navigator.top !== top || !isIdle()) return;
  await showCommonModalBottomSheet({
    context,
    name: "WordPracticePanel",
    borderRadius: 16,
    isScrollControlled: true,
    builder: () => <WordPracticePanel word={card} />,
  });
}
