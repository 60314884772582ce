/*
 * Keeps the learner waiting for the next event of the live quiz and opens its game in time. Timers
 * post a notice shortly before the start, and startCountDown answers it; as a second way,
 * refreshes on network, resume, return and the end of a game look the running event up and open it
 * if the notice did not. `phase` is the state that these paths consult so as not to open a game
 * twice. The timers are dropped while the lobby is covered or in the background and set again by
 * `show`. When no event is left, the lobby closes itself.
 */
import type { ReactNode } from "react";
import type { OffsetTween } from "@/common/component/common_route";
import { PageRouteAware } from "@/common/component/route_aware";
import { SafeState } from "@/common/component/safe_state";
import { QZToast } from "@/common/component/toast";
import { onQZEvent } from "@/common/util/applog";
import { allAnswered } from "@/common/util/dialog_queue";
import { NotificationCenter } from "@/common/util/notification_center";
import { openPage } from "@/common/util/push_page_route";
import { serviceClock } from "@/common/util/service_clock";
import { Alog } from "@/packages/zr_alog/alog";
import { pages } from "@/pages";
import { platform } from "@/toolkit/platform";
import type { LifecycleState } from "@/toolkit/platform_channel";
import { Timer, wait } from "@/toolkit/timer";
import { countDownSeconds, HeroStartScene } from "@/word/component/hero_start_scene";
import { WordHeroManager } from "@/word/manager/word_hero_manager";
import { heroService } from "@/word/util/hero_http_utils";

/**
 * startCountDown alone sets "countDownStart". lookForEvent sets the other two by what the manager
 * says is running, and so also ends a count-down state.
 */
type HeroState =
  | "waiting"
  /** The next event starts, and its game is being opened. */
  | "countDownStart"
  /** An event runs. */
  | "started";

const manager = WordHeroManager.instance;
const notifications = NotificationCenter.instance;
const log = (text: string) => void Alog.info("HeroStart", text);

const fromRight: OffsetTween = { begin: [1, 0], end: [0, 0] };
const fromBottom: OffsetTween = { begin: [0, 1], end: [0, 0] };

/** The game is asked for so long after the notice of its count-down. */
const noticeTime = 3000;

/** The lobby of the live quiz. It opens the game when an event starts. */
export class WordHeroEntrancePage extends PageRouteAware(SafeState<{ enterFrom: string }>) {
  private reached: HeroState = "waiting";
  /** The running event that `reached` was set for. */
  private runningId = -1;
  // Not the page's own timers, which rest under the game.
  private timers: Timer[] = [];

  /** An event that is over is not "started" any more. */
  private get phase(): HeroState {
    // `reached` is not reset when an event ends. If it was set for event 7 and the manager now
    // gives 8 or -1, the phase reads "waiting" although `reached` still says "started".
    const isOver = this.reached === "started" && manager.getCurrentEventId() !== this.runningId;
    return isOver ? "waiting" : this.reached;
  }

  private get isOnTop(): boolean {
    const { navigator, route } = this.context;
    // Only routes of the kind "page" are compared, so a dialog over the lobby does not count as
    // covering it.
    return navigator.routes.findLast(({ kind }) => kind === "page") === route;
  }

  protected override initState(): void {
    super.initState();
    manager.enterWordHeroPage(this.props);
    notifications.addObserverWithName(this, "hero_countdown", () => void this.startCountDown());
    notifications.addObserverWithName(this, "hero_finish", () => void this.refresh("hero_finish"));
    this.whenNetworkConnected(() => void this.refresh("whenNetworkConnected"));
    this.own(platform.lifecycleChanges.listen((state) => this.followLifecycle(state)));
    // Looked up before the service is asked, so a running event opens without waiting for a reply.
    // As the phase is then "started", the catchUp in refreshFirst does not open it once more.
    this.lookForEvent("initState");
    if (this.phase === "started") void this.openGame(this.runningId, fromBottom);
    void this.refreshFirst();
    this.resetTimers();
  }

  protected override dispose(): void {
    this.cancelTimers();
    this.reportLeave();
    super.dispose();
  }

  private lookForEvent(asker: string): void {
    // The manager answers -1 when no event is running.
    this.runningId = manager.getCurrentEventId();
    this.reached = this.runningId === -1 ? "waiting" : "started";
    log(`${asker} set ${this.reached}.`);
  }

  /** Answers whether there is still something to wait for. */
  private async refresh(asker: string): Promise<boolean> {
    await manager.refreshData();
    // The page may have gone during the request, or may close itself now. Both answer false, which
    // keeps refreshUncovered from reporting a lobby that is no longer there.
    if (!this.mounted || this.leaveIfOver()) return false;
    this.catchUp(asker);
    return true;
  }

  /** The notice of an event may have failed to come, on a busy phone or one that has slept. */
  private catchUp(asker: string): void {
    // Read before lookForEvent overwrites it. Only the step from "waiting" to "started" opens the
    // game; from "countDownStart" startCountDown has already asked for it.
    const before = this.phase;
    this.lookForEvent(asker);
    this.show();
    if (before === "waiting" && this.phase === "started") {
      void this.openGame(this.runningId, fromBottom);
    }
  }

  private async refreshFirst(): Promise<void> {
    await manager.refreshData();
    // A visit that is over must not be opened again.
    if (!this.mounted) return;
    if (this.leaveIfOver()) return manager.reportEnterEvent("round_end");
    this.catchUp("refreshFirst");
    if (this.phase !== "started") manager.reportEnterEvent("warm_up");
    // Its reply sets the clock to the millisecond.
    const next = manager.getNextStartEventId();
    if (next === undefined) return;
    // The questions themselves are not used here. With the clock set, an event may turn out to be
    // running already, hence the second catchUp.
    await heroService.questions(next);
    this.catchUp("refreshFirst");
  }

  /**
   * Redraws and plans the next redraw in one step. The timers call this again, so the chain goes
   * on until it is cancelled or no event is left.
   */
  private show(): void {
    if (!this.mounted) return;
    this.setState();
    this.resetTimers();
  }

  private cancelTimers(): void {
    for (const timer of this.timers) timer.cancel();
    this.timers = [];
  }

  private resetTimers(): void {
    this.cancelTimers();
    if (!manager.getCurrentEvent()) return;
    const seconds = manager.getCurrentCountDownSeconds();
    const showAgain = () => this.show();
    if (seconds > countDownSeconds) {
      // The extra second puts the redraw past the limit. If `countDownSeconds` were 60 and 100
      // seconds were left, it would come after 41 seconds, with 59 to go.
      const delay = seconds - countDownSeconds + 1;
      log(`delay seconds:${delay}`);
      this.timers.push(Timer.once(1000 * delay, showAgain));
    }
    if (manager.isNowOnGoing()) {
      this.timers.push(Timer.once(manager.getRefreshOnGoingDelay(), showAgain));
    }
    log(`set count donw start delay seconds:${seconds}`);
    const announce = () => notifications.postNotificationWithName("hero_countdown");
    // With 10 seconds left the notice goes out after 7, and startCountDown waits the other 3. With
    // 2 left the difference is negative and becomes 0; the game is then asked for 3 seconds from
    // now, when the event is already running.
    this.timers.push(Timer.once(Math.max(1000 * seconds - noticeTime, 0), announce));
  }

  private async startCountDown(): Promise<void> {
    // Taken before the wait, since after it the event may have started and the manager may name a
    // later one as next.
    const nextId = manager.getNextStartEventId();
    await wait(noticeTime);
    log(`startCountDown mounted:${this.mounted},_state:${this.phase}`);
    // During the wait a refresh may have found the event and opened its game. Any phase but
    // "waiting" means that nothing is left to do.
    if (!this.mounted || this.phase !== "waiting") return;
    log("startCountDown set countDownStart.");
    this.reached = "countDownStart";
    // A late notice finds the event running.
    const runningId = manager.getCurrentEventId();
    void this.openGame(runningId === -1 ? nextId : runningId, fromRight);
    this.setState();
  }

  private async openGame(eventId: number | undefined, enterAnimation: OffsetTween): Promise<void> {
    const event = manager.getEventById(eventId);
    if (!event) return log("null event found!!");
    // Lets the caller finish first, as this is also called from within initState. After that, open
    // dialogs have to be answered before the game may cover them.
    await wait(0);
    await allAnswered();
    // Checked only after the waits, which have no fixed length: by now the page may be gone or
    // covered, or the event over.
    const canOpen = this.mounted && this.isOnTop && serviceClock.now() < event.endTime;
    if (canOpen) void openPage(pages.WordHeroPage({ event }), { enterAnimation });
  }

  /**
   * Asks the manager for the event at the time of the tap instead of trusting `runningId`. An
   * arrow function, because it is handed to the scene and still needs `this`.
   */
  private readonly enterRunningGame = (): void => {
    const eventId = manager.getCurrentEventId();
    const event = manager.getEventById(eventId);
    if (!event) return void Alog.error("HeroStart", "OngoingButton null event");
    onQZEvent("dizirerir_ongoing", { extMap: { type: "click" } });
    void openPage(pages.WordHeroPage({ event }));
  };

  /** Under another page the lobby waits until that has gone. */
  private leaveIfOver(): boolean {
    // While the result of a game is showing, the lobby is kept even if that was the last event.
    // WordHeroPage sets and clears the flag.
    const isOver = !manager.getCurrentEvent() && !manager.resultDialogShowing;
    if (!isOver || !this.isOnTop) return false;
    const { navigator, route } = this.context;
    // Clears away what lies above the lobby, such as a dialog, which `isOnTop` lets pass. Only
    // then is the lobby's own route closed.
    navigator.popUntil((each) => each === route);
    route?.close();
    QZToast.showToast("活动已结束");
    log("no event found, pop.");
    return true;
  }

  override didPushNext(): void {
    this.cancelTimers();
  }

  override didPopNext(): void {
    // The service may take its time.
    this.lookForEvent("didPopNext");
    // Brings back the timers that didPushNext cancelled, without waiting for the refresh.
    this.show();
    void this.refreshUncovered();
  }

  private async refreshUncovered(): Promise<void> {
    const isOpen = await this.refresh("didPopNext");
    if (isOpen && this.phase === "started") {
      onQZEvent("dizirerir_ongoing", { extMap: { type: "show" } });
    }
  }

  private followLifecycle(state: LifecycleState): void {
    // Outside "resumed" no timer is left running. The catchUp below sets them again and makes up
    // for a start that was slept through.
    if (state !== "resumed") return this.cancelTimers();
    const asker = "didChangeAppLifecycleState";
    // The service may take its time.
    this.catchUp(asker);
    void this.refresh(asker);
  }

  /** The learner comes in once more while the lobby is there. */
  updateData({ enterFrom }: { enterFrom: string }): void {
    // With a game running or about to open, the visit is not begun anew; the learner is only told
    // so.
    if (this.phase !== "waiting") {
      const when = this.phase === "started" ? "已经" : "即将";
      const duration = QZToast.shortShowDuration;
      return QZToast.showToast(`活动${when}开始,请稍后再领取复活卡`, { duration });
    }
    // The earlier visit is reported as left before the new one is entered, so the two do not
    // overlap in the manager.
    this.reportLeave();
    manager.enterWordHeroPage({ enterFrom });
    manager.reportEnterEvent(this.leaveIfOver() ? "round_end" : "warm_up");
    this.setState();
  }

  private reportLeave(): void {
    // A lobby left during a running event sends no leave event of its own, but the manager is told
    // in either case that the visit has ended.
    if (this.phase !== "started") {
      manager.reportLeaveEvent(manager.getCurrentEvent() ? "warm_up" : "round_end");
    }
    manager.leaveWordHeroPage();
  }

  protected build(): ReactNode {
    return <HeroStartScene onEnterGame={this.enterRunningGame} />;
  }
}
