import { expect, test } from "vitest";
import { FollowButtonPanelScheduler } from "@/chat/manager/follow_button_panel_scheduler";
import { FollowMode } from "@/chat/util/follow_panel_event_util";
import { showWordPracticePanel } from "@/chat/util/learning_value_util";
import { nobody, setLearner } from "@/common/util/learner";
import { showHome } from "@/main/testing_home";
import { startPhone } from "../../../demo/phone/phone";

test("a word that is found late does not open over a reading that has begun", async () => {
  const phone = await startPhone({ frame: false });
  await phone.reset();
  setLearner(nobody);
  const { screen } = await showHome();
  const sentence = new FollowButtonPanelScheduler(FollowMode.singleSentence);
  const release = phone.hold("GET /qz_study/v1/dictionary");
  const opening = showWordPracticePanel("rain", sentence);
  sentence.currentMode = "scoreEffect";
  release();
  await opening;
  expect(screen.textContent).toBe("home");
  sentence.currentMode = "roundButton";
  void showWordPracticePanel("rain", sentence);
  await expect.poll(() => screen.textContent).toContain("跟读");
});
