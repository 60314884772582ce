import { QZToast } from "@/common/component/toast";
import { hosts } from "@/common/constant/hosts";
import { hasPushPermission } from "@/common/manager/push_config_manager";
import { SettingManager } from "@/common/manager/setting_manager";
import { onQZEvent } from "@/common/util/applog";
import { QZClipboard } from "@/common/util/clipboard_utils";
import { NotificationCenter } from "@/common/util/notification_center";
import { Alog } from "@/packages/zr_alog/alog";
import { Completer } from "@/toolkit/completer";
import { Preferences } from "@/toolkit/preferences";
import { Timer } from "@/toolkit/timer";
import { HeroSchedule } from "@/word/manager/hero_schedule";
import type { EventWarmUp } from "@/word/model/hero_event";
import type { ResurrectionCardInfo } from "@/word/model/hero_question";
import { textOfFailure } from "@/word/model/hero_service";
import {
  getEventWarmUp,
  getHeroEvents,
  getHeroPushText,
  heroMock,
  heroService,
} from "@/word/util/hero_http_utils";

const tag = "WordHeroManager";
const infoLog = (message: string) => void Alog.info(tag, message);
const errorLog = (message: string) => void Alog.error(tag, message);

/** Opens the app, or the page from which to install it. */
const invitationLink = `${hosts.web}/s/vuva`;

const notifications = NotificationCenter.instance;

/** What the pages of the live quiz share. */
export class WordHeroManager extends HeroSchedule {
  static readonly instance = new WordHeroManager();

  /** From where the learner came to the lobby. */
  enterFrom: string | undefined;
  /** Settled once the schedule has been asked for, whatever came of it. */
  readonly eventsReadyCompleter = new Completer();
  /** The prize or the end of a game is being shown. */
  resultDialogShowing = false;
  pushPermissionGranted = false;
  /** These two ask the learner to allow notifications. */
  pushTitle: string | undefined;
  pushContent: string | undefined;
  /** What the lobby plays. */
  replayInfo: EventWarmUp | undefined;
  private nextReplayInfo: Promise<EventWarmUp | undefined> | undefined;
  private cardInfo: ResurrectionCardInfo | undefined;
  private eventEndTimer: Timer | undefined;
  /** On the phone's clock; there from the report on coming to that on leaving. */
  private enterTime: number | undefined;
  private enterRound: number | undefined;
  private accountChanges = 0;

  private constructor() {
    super();
    notifications.addObserverWithName(this, "loginStatusChange", () => {
      this.accountChanges++;
      this.cardInfo = undefined;
    });
  }

  async fetchWordHeroEvents(): Promise<void> {
    const answer = await getHeroEvents().catch(textOfFailure);
    if (SettingManager.instance.reviewModeEnabled) {
      this.eventsReadyCompleter.complete();
      return;
    }
    if (typeof answer === "string") {
      errorLog(`fetch events data failed: ${answer}`);
    } else {
      this.heroEvents = answer.events;
      this.refreshPushInfo();
    }
    this.heroEventsFetched();
    this.replayInfo ??= await this.fetchReplayInfo("getHeroReplayInfo");
  }

  /** Asks for the schedule and the learner's cards anew. What cannot be had stays as it was. */
  async refreshData(): Promise<void> {
    const answer = getHeroEvents().catch(textOfFailure);
    this.refreshPushInfo();
    const schedule = await answer;
    if (typeof schedule !== "string") this.heroEvents = schedule.events;
    this.heroEventsFetched();
    await this.refreshInfo().catch(() => {});
  }

  /** The learner's revival cards. */
  get info(): ResurrectionCardInfo | undefined {
    return this.cardInfo;
  }

  set info(info: ResurrectionCardInfo | undefined) {
    this.cardInfo = info;
    if (info?.invitationCode) void this.keepInvitationCode();
  }

  getNextInfoIfNeed(): void {
    if (this.nextReplayInfo) return;
    infoLog("start get next replay info.");
    this.nextReplayInfo = this.fetchReplayInfo("getNextInfoIfNeed");
  }

  /** Puts the next replay in the place of the one that is over. */
  async switch2NextInfo(): Promise<void> {
    const next = (await this.nextReplayInfo) ?? (await this.fetchReplayInfo("switch2NextInfo"));
    this.nextReplayInfo = undefined;
    this.replayInfo = next ?? this.replayInfo;
  }

  async copyInvitationCodeToClipboard(): Promise<void> {
    const code = this.info?.invitationCode;
    if (!code) return;
    const text = `送你一张vuva复活卡【${code}】，复制后打开Mirelo英语即可获得：${invitationLink}`;
    const isCopied = await QZClipboard.setData(text).then(
      () => true,
      () => false,
    );
    QZToast.showToast(isCopied ? "复制成功" : "复制失败");
  }

  enterWordHeroPage({ enterFrom }: { enterFrom: string | undefined }): void {
    this.enterFrom = enterFrom;
  }

  leaveWordHeroPage(): void {
    this.enterFrom = undefined;
    void this.fetchWordHeroEvents();
  }

  reportEnterEvent(type: string): void {
    if (this.enterTime !== undefined) return;
    this.enterTime = Date.now();
    this.enterRound = this.getCurrentEvent()?.id;
    const extMap = { enter_from: this.enterFrom, type, round: this.enterRound };
    onQZEvent("enter_dizirerir", { extMap });
  }

  reportLeaveEvent(type: string): void {
    if (this.enterTime === undefined) return;
    const round = this.getCurrentEvent()?.id ?? this.enterRound;
    const stay_time = Date.now() - this.enterTime;
    const extMap = { enter_from: this.enterFrom, type, round, stay_time };
    onQZEvent("leave_dizirerir", { extMap });
    this.enterTime = undefined;
  }

  private heroEventsFetched(): void {
    this.eventsReadyCompleter.complete();
    this.postHasEvent(this.hasEvents);
    if (!this.hasEvents) return;
    const { timeLeft } = this;
    this.eventEndTimer?.cancel();
    this.eventEndTimer = Timer.once(timeLeft, () => {
      infoLog("event end, send notifications");
      this.postHasEvent(false);
    });
    infoLog(`${timeLeft} millisecond to end event`);
  }

  private postHasEvent(data: boolean): void {
    notifications.postNotificationWithName("heroEventsFetched", { data });
  }

  private async refreshInfo(): Promise<void> {
    // The cards of a mock are not the learner's.
    if (heroMock.service) return;
    const { accountChanges } = this;
    const info = await heroService.cardInfo();
    if (accountChanges === this.accountChanges) this.info = info;
  }

  /** By it the learner's own invitation is known when it comes back to the phone. */
  private async keepInvitationCode(): Promise<void> {
    const preferences = await Preferences.instance();
    const code = this.info?.invitationCode;
    if (code) await preferences.setString("invitation_code", code);
  }

  private refreshPushInfo(): void {
    const isKnown = this.pushTitle !== undefined && this.pushContent !== undefined;
    if (!this.pushPermissionGranted && !isKnown) void this.fetchPushTexts().catch(() => {});
    hasPushPermission().then(
      (isGranted) => (this.pushPermissionGranted = isGranted),
      () => {},
    );
  }

  private async fetchPushTexts(): Promise<void> {
    [this.pushTitle, this.pushContent] = await getHeroPushText();
  }

  private async fetchReplayInfo(asker: string): Promise<EventWarmUp | undefined> {
    try {
      const info = await getEventWarmUp();
      const { canReplayVideo, canReplayEvent } = info;
      infoLog(`${asker} canReplayVideo: ${canReplayVideo},canReplayEvent:${canReplayEvent}`);
      return info;
    } catch (error) {
      errorLog(textOfFailure(error));
      return undefined;
    }
  }
}
