import { QZToast } from "@/common/component/toast";
import { SettingManager } from "@/common/manager/setting_manager";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { BalanceViewType } from "@/common/model/balance_view_type";
import type { RedPacket } from "@/common/model/red_packet";
import type { ShareItem, ShareModel } from "@/common/model/share_model";
import { learnerStore } from "@/common/util/learner";
import { NotificationCenter } from "@/common/util/notification_center";
import { openPage } from "@/common/util/push_page_route";
import type { ChallengeAttempt } from "@/course/manager/challenge_attempt";
import type { DuetChallengeScheduler } from "@/course/manager/duet_challenge_scheduler";
import { DuetPlaybackManager } from "@/course/manager/duet_playback_manager";
import { keptFilms, VideoUploadManager } from "@/course/manager/video_upload_manager";
import type { ChallengeResult } from "@/course/model/challenge_result";
import { type ActionType, ChallengeBottomArrow } from "@/course/model/challenge_types";
import { fetchLatestChallenge } from "@/course/util/challenge_api";
import { checkPurchaseState } from "@/course/util/purchase_state_checker";
import { shareChallenge } from "@/course/util/share_challenge";
import { pages } from "@/pages";
import { wait } from "@/toolkit/timer";

const passedKey = "ChallengeFlag";
const recorderWait = 100;

/** Whether the learner has passed a challenge on this phone. */
export async function hasPassedChallenge(): Promise<boolean> {
  return (await learnerStore()).getBool(passedKey) ?? false;
}

async function notePassedChallenge(): Promise<void> {
  await (await learnerStore()).setBool(passedKey, true);
}

/** What an ending needs of its page. */
type Stage = Pick<
  DuetChallengeScheduler,
  | "challengeAgain"
  | "courseDetail"
  | "currentState"
  | "detail"
  | "doOnClassButtonClick"
  | "lessonId"
  | "openLesson"
  | "recorder"
  | "show"
>;

/** What follows a challenge that was passed: red packets, the learner's film, and the ways on. */
export class ChallengeEnding {
  readonly replay = new DuetPlaybackManager();
  result: ChallengeResult | undefined;
  redPackets: readonly RedPacket[] = [];
  /** Whether English lines were shown. */
  isPractice = false;
  private films: readonly string[] = [];

  constructor(private readonly page: Stage) {}

  begin(result: ChallengeResult, { clips, finalScore, isPractice }: ChallengeAttempt): void {
    if (result.shareTextExtra) {
      result.resultHint = result.shareTextExtra;
      result.bottomArrow = ChallengeBottomArrow.nextLesson;
    }
    result.score = finalScore;
    this.result = result;
    this.isPractice = isPractice;
    this.films = clips;
    void notePassedChallenge();
    this.redPackets = SettingManager.instance.reviewModeEnabled ? [] : result.redPackets;
    if (this.redPackets.length === 0) return this.showFilms();
    if (!UserAccountManager.instance.isLogin) {
      NotificationCenter.instance.postNotificationWithName("balanceChangeWhenNotLogin");
    }
    this.page.show("redPacketShow");
  }

  showFilms(): void {
    this.startReplay(this.films, true);
  }

  /** Shows the learner's last challenge of the lesson, if there is one with its films. */
  async showLatest(isHere: () => boolean): Promise<boolean> {
    const { lessonId } = this.page;
    const latest = await fetchLatestChallenge(lessonId);
    if (!latest || !isHere()) return false;
    const isLocal = latest.videos.length === 0;
    if (!isLocal) VideoUploadManager.instance.noteArrived(lessonId);
    const videos = isLocal ? await keptFilms(lessonId).catch(() => []) : latest.videos;
    if (videos.length === 0 || !isHere()) return false;
    void notePassedChallenge();
    this.result = latest.result;
    if (latest.result) latest.result.isPlayback = true;
    this.isPractice = latest.usedSubtitle;
    this.startReplay(videos, isLocal);
    return true;
  }

  private startReplay(videos: readonly string[], isLocal: boolean): void {
    const { page } = this;
    const lines = page.detail?.path.map(({ line }) => line) ?? [];
    // Where films are missing, nobody knows which line is whose.
    const known = videos.length === lines.length ? lines : [];
    const replay = { lessonId: page.lessonId, videos, isLocal, lines: known };
    if (videos.length > 0) void this.replay.start(replay);
    page.show("playback");
    // The host's view of the camera has left the page by then.
    void wait(recorderWait).then(() => {
      if (page.currentState === "playback") page.recorder.putAway();
    });
  }

  /** Does what a button of the result says. */
  act(action: ActionType): void {
    switch (action) {
      case "goBackClass":
        this.page.doOnClassButtonClick();
        break;
      case "continueLearn":
        void this.openNextLesson();
        break;
      case "gotoBonusDetail": {
        const viewType = BalanceViewType.scholarship;
        void openPage(pages.BalancePage({ viewType, enterFrom: "challenge" }));
        break;
      }
      case "reChallenge":
        this.page.challengeAgain("replay_rechallenge", { tipsOn: true });
        break;
      case "challengeForHighScore":
        this.page.challengeAgain("replay_for_highscore", { tipsOn: false });
    }
  }

  share(item: ShareItem, model: ShareModel | undefined): Promise<void> {
    return shareChallenge(this.page.lessonId, this.page.courseDetail, item, model);
  }

  private async openNextLesson(): Promise<void> {
    const next = this.page.detail?.nextLesson;
    if (!next) QZToast.showToast("没有其他课啦");
    else if (await checkPurchaseState(next, "challenge")) {
      this.page.openLesson(next, "replay_nextlesson");
    }
  }
}
