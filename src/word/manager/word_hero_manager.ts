import { QZToast } from "@/common/component/toast";
import { hosts } from "@/common/constant/hosts";
import { hasPushPermission } from "@/common/manager/push_config_manager";
import { SettingManager } from "@/common/manager/setting_manager";
import { onQZEvent } from "@/common/util/applog";
import { QZClipboard } from "@/common/util/clipboard_utils";
import { learnerStore, OfLearner } from "@/common/util/learner";
import { NotificationCenter } from "@/common/util/notification_center";
import { Retries } from "@/common/util/retries";
import { Alog } from "@/packages/zr_alog/alog";
import { Completer } from "@/toolkit/completer";
import { Live } from "@/toolkit/live";
import { Timer, elapsedSince } from "@/toolkit/timer";
import { HeroSchedule } from "@/word/manager/hero_schedule";
import type { EventWarmUp } from "@/word/model/hero_event";
import type { ResurrectionCardInfo } from "@/word/model/hero_question";
import {
  getEventWarmUp,
  getHeroEvents,
  getHeroPushText,
  heroMock,
  heroService,
} from "@/word/util/hero_http_utils";
import { keepInvitationCode } from "@/word/util/resurrection_card_token";

const infoLog = (message: string) => void Alog.info("WordHeroManager", message);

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
  private readonly cards = new OfLearner(
    () => new Live<ResurrectionCardInfo | undefined>(undefined),
  );
  /** The event that the learner was in last. */
  private readonly entered = new OfLearner<{ eventId?: number }>(() => ({}));
  /** How often the schedule has been asked for. */
  private requests = 0;
  private readonly retries = new Retries();
  private eventEndTimer: Timer | undefined;
  /** As `performance.now()` counts; there from the report on coming to that on leaving. */
  private enterTime: number | undefined;
  private enterRound: number | undefined;

  private constructor() {
    super();
    notifications.addObserverWithName(this, "appReturned", () => void this.fetchWordHeroEvents());
  }

  async fetchWordHeroEvents(): Promise<void> {
    await this.refreshSchedule();
    await this.findReplay();
  }

  /** For the lobby: the learner's cards as well. */
  async refreshData(): Promise<void> {
    await this.refreshSchedule();
    await Promise.all([this.refreshInfo(), this.findReplay()]);
  }

  /** When the schedule cannot be had, it stays as it was, and a text to show is answered. */
  async refreshSchedule(): Promise<string | undefined> {
    this.refreshPushInfo();
    const request = ++this.requests;
    const schedule = await getHeroEvents();
    const isMissing = typeof schedule === "string";
    if (isMissing) void this.fetchLater(request);
    else this.retries.reset();
    if (!SettingManager.instance.reviewModeEnabled) {
      if (!isMissing) this.heroEvents = schedule.events;
      this.tellEvents();
    }
    this.eventsReadyCompleter.complete();
    return isMissing ? schedule : undefined;
  }

  /** Unless somebody else asks before that. */
  private async fetchLater(request: number): Promise<void> {
    await this.retries.next();
    if (request === this.requests) void this.fetchWordHeroEvents();
  }

  /** The learner's revival cards. */
  get info(): ResurrectionCardInfo | undefined {
    return this.cards.value.value;
  }

  /** Whether this was the last event that was asked about. */
  isEventEntered(eventId: number): boolean {
    const { value: entered } = this.entered;
    const isEntered = eventId === entered.eventId;
    entered.eventId = eventId;
    return isEntered;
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
    this.enterTime = performance.now();
    this.enterRound = this.getCurrentEvent()?.id;
    const extMap = { enter_from: this.enterFrom, type, round: this.enterRound };
    onQZEvent("enter_dizirerir", { extMap });
  }

  reportLeaveEvent(type: string): void {
    if (this.enterTime === undefined) return;
    const round = this.getCurrentEvent()?.id ?? this.enterRound;
    const stay_time = elapsedSince(this.enterTime);
    const extMap = { enter_from: this.enterFrom, type, round, stay_time };
    onQZEvent("leave_dizirerir", { extMap });
    this.enterTime = undefined;
  }

  private tellEvents(): void {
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
    const { value: cards } = this.cards;
    const owner = learnerStore();
    const info = await heroService.cardInfo();
    if (typeof info === "string") return;
    cards.value = info;
    if (info.invitationCode) void keepInvitationCode(info.invitationCode, owner);
  }

  private refreshPushInfo(): void {
    const isKnown = this.pushTitle !== undefined && this.pushContent !== undefined;
    if (!this.pushPermissionGranted && !isKnown) void this.fetchPushTexts();
    hasPushPermission().then(
      (isGranted) => (this.pushPermissionGranted = isGranted),
      () => {},
    );
  }

  private async fetchPushTexts(): Promise<void> {
    const texts = await getHeroPushText();
    if (typeof texts === "string") return;
    this.pushTitle = texts.title;
    this.pushContent = texts.content;
  }

  private async findReplay(): Promise<void> {
    if (this.replayInfo || !this.hasEvents) return;
    const replay = await this.fetchReplayInfo("getHeroReplayInfo");
    this.replayInfo ??= replay;
  }

  private async fetchReplayInfo(asker: string): Promise<EventWarmUp | undefined> {
    const info = await getEventWarmUp();
    if (typeof info === "string") return undefined;
    const { canReplayVideo, canReplayEvent } = info;
    infoLog(`${asker} canReplayVideo: ${canReplayVideo},canReplayEvent:${canReplayEvent}`);
    return info;
  }
}
