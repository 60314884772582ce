/*
 * Holds the five tabs and answers what happens around them: taps, pushes, account changes, the
 * back key and the app leaving and returning. A chosen tab goes through changeSelectedIndex, which
 * reports the leave and the enter and then moves the live tab value that the build reads. Stays
 * are measured from enterTime, which starts anew on entering a tab, on return from a page above
 * and on resuming. The launch checks are loaded after the first frame and wait until home is
 * shown.
 */
import type { ReactNode } from "react";
import type { ChallengeCardsPage } from "@/chat/container/challenge_cards_page";
import { PageRouteAware } from "@/common/component/route_aware";
import { SafeState } from "@/common/component/safe_state";
import { QZToast } from "@/common/component/toast";
import { dark } from "@/common/constant/colors";
import { SettingManager } from "@/common/manager/setting_manager";
import { StayTimeManager } from "@/common/manager/stay_time_manager";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { AudioFocusPlugin } from "@/common/plugin/audio_focus_plugin";
import { DevicePlugin } from "@/common/plugin/device_plugin";
import { onAppActive, onAppInactive } from "@/common/util/active_time_counter";
import { ChatStatus, postOnlineStatus } from "@/common/util/chat_http_util";
import { onCurrentPageChanged, setStatusBarColor } from "@/common/util/common_page_observer";
import { allAnswered } from "@/common/util/dialog_queue";
import { homeShown } from "@/common/util/home_key";
import { trackerLaunchDuration } from "@/common/util/launch_duration";
import { phoneStore } from "@/common/util/learner";
import { NotificationCenter } from "@/common/util/notification_center";
import { tryLogin } from "@/common/util/push_page_route";
import { byPause } from "@/common/util/tools";
import { shouldFeedTabBarTransparent } from "@/common/util/ui_utils";
import { endRecording } from "@/common/util/upper_services";
import type { HomePage } from "@/home/container/home_page";
import { ConversationListManager } from "@/im/manager/conversation_list_manager";
import { CustomizedTabBar } from "@/main/component/customized_tab_bar";
import { MainEventUtils } from "@/main/util/main_event_utils";
import type { MyTabPage } from "@/mine/container/my_tab_page";
import { updatePhoneInfo } from "@/mine/manager/one_key_login";
import { Alog } from "@/packages/zr_alog/alog";
import { pages } from "@/pages";
import { Completer } from "@/toolkit/completer";
import { afterFrame } from "@/toolkit/frame";
import { IndexedStack } from "@/toolkit/indexed_stack";
import { Box, Stack } from "@/toolkit/layout";
import { Live } from "@/toolkit/live";
import { Part } from "@/toolkit/part";
import { platform } from "@/toolkit/platform";
import type { LifecycleState } from "@/toolkit/platform_channel";
import { PopScope } from "@/toolkit/route_view";
import { State, ViewKey } from "@/toolkit/state";
import type { Subscription } from "@/toolkit/stream";
import { Timer, elapsedSince } from "@/toolkit/timer";

const names = ["课程", "背单词", "练口语", "消息", "我的"];
/**
 * In the same order as names and Tab. One index reads all three, so a tab that is added or moved
 * must change in each.
 */
const eventNames = ["home", "feed", "spoken_English", "message", "mine"] as const;
const tabBarHeight = 49;
const exitTime = 2000;
const shortAbsence = 60_000;

enum Tab {
  course,
  words,
  speaking,
  messages,
  mine,
}

/** What brings dialogs along comes after the first frame. */
const loadLaunchChecks = () => import("@/main/launch_checks");

/** Settled when the app, or the main page, is in front again; unset while it is. */
export const appWaits: { lifeCycle?: Completer | undefined; mainShow?: Completer | undefined } = {};

/** The root page: five tabs that stay alive, over one bar. */
export class MainPage extends PageRouteAware(SafeState) {
  private readonly tab = new Live<number>(Tab.speaking);
  private readonly stackKey = new ViewKey<IndexedStack>();
  private enterTime = performance.now();
  private pauseDate = Date.now();
  /**
   * A whole exit time before zero, so that even a press at 0 counts as the first: 0 - (-2000) is
   * not below 2000.
   */
  private lastBackPressTime = -exitTime;
  /**
   * No tab has this index, so the first build prepares its tab.
   */
  private lastBuiltIndex = -1;
  /**
   * Set when the messages are chosen and cleared once the login is settled or another tab is
   * chosen; a call that waits for the login reads it to learn whether it still counts.
   */
  private wantsMessages = false;
  private readonly seenTabs = new Set<Tab>();
  private readonly showRecentlyLearnCourse = new Live(true);
  private readonly bottomTabsKey = new ViewKey<BottomTabs>();
  private readonly homeTabKey = new ViewKey<HomePage>();
  private readonly speakingTabKey = new ViewKey<ChallengeCardsPage>();
  private readonly myTabKey = new ViewKey<MyTabPage>();
  /**
   * Made once for the page, so that the stack gets the same functions at each build.
   */
  private readonly tabBuilders = names.map((_, tab) => () => this.buildTab(tab));
  private lifecycle: Subscription | undefined;
  private pushGuide: Timer | undefined;

  private buildTab(tab: Tab): ReactNode {
    if (tab === Tab.course) return pages.HomePage({ viewKey: this.homeTabKey }).view;
    if (tab === Tab.words) return pages.WordTagsPage({}).view;
    if (tab === Tab.messages) return pages.IMTabPage({}).view;
    if (tab === Tab.mine) return pages.MyTabPage({ viewKey: this.myTabKey }).view;
    return pages.ChallengeCardsPage({ viewKey: this.speakingTabKey }).view;
  }

  get selectedIndex(): number {
    return this.tab.value;
  }

  /** Whether nothing is open above the main page. */
  get atFirstHierarchy(): boolean {
    return !this.context.navigator.canPop;
  }

  protected override initState(): void {
    void AudioFocusPlugin.instance.requestAudioFocus();
    void DevicePlugin.instance.getChannelName();
    super.initState();
    void onAppActive();
    postOnlineStatus(ChatStatus.launch);
    afterFrame(() => this.onFirstFrame());
    // The setting comes later than the first build, so the speaking tab may be seen first. The
    // move to the words then goes the usual way, with its reports.
    void SettingManager.instance.launchInWordTab().then((inWordTab) => {
      if (inWordTab) void this.changeSelectedIndex(Tab.words);
    });
    void updatePhoneInfo();
    this.observeAccount();
  }

  private onFirstFrame(): void {
    void trackerLaunchDuration();
    DevicePlugin.instance.listenEventChannel();
    // Lifecycle changes in the first second go unheard. The subscription begins inside the timer,
    // so dispose cancels it separately.
    this.own(
      Timer.once(1000, () => {
        this.lifecycle = platform.lifecycleChanges.listen((state) =>
          this.didChangeAppLifecycleState(state),
        );
      }),
    );
    void this.runLaunchChecks();
  }

  private async runLaunchChecks(): Promise<void> {
    const launch = await loadLaunchChecks();
    await homeShown.promise;
    // The page may have gone during either wait, and what follows uses its context.
    if (!this.mounted) return;
    this.stackKey.state?.buildRest();
    void launch.showPushGuideFirstInstallIfNeeded(this.context);
    void this.showPushGuideDialogIfNeeded();
    void launch.LaunchManager.instance.launchDialogCheck();
  }

  /** Only in the words tab, and not at once. */
  private async showPushGuideDialogIfNeeded(): Promise<void> {
    // Asked again when the timer fires, since the loading, the check and the second of delay leave
    // time to go to another tab.
    if (this.selectedIndex !== Tab.words) return;
    const launch = await loadLaunchChecks();
    if (!(await launch.needShowPushGuideDialog())) return;
    // Who came back to the tab quickly is asked once.
    this.pushGuide?.cancel();
    this.pushGuide = this.own(
      Timer.once(1000, () => {
        if (this.selectedIndex === Tab.words) void launch.showPushGuideDialog(this.context);
      }),
    );
  }

  /** What lies over the tabs belongs to the learner who has gone, but for what she must answer. */
  private async closePages(): Promise<void> {
    // The progress display goes at once, but the pages wait for allAnswered: popping earlier would
    // take away a question together with its answer.
    QZToast.dismissHud();
    await allAnswered();
    this.context.navigator.popUntil((route) => route.isFirst);
  }

  private observeAccount(): void {
    const center = NotificationCenter.instance;
    center.addObserverWithName(this, "loginStatusChange", ({ data }) => {
      if (!data) void this.closePages();
      // Only true itself counts as signed in here.
      this.reportOnline(data === true);
      this.applyCourseTabRule();
    });
    for (const name of [
      "balanceChangeWhenNotLogin",
      "accountInfoChange",
      "buyOrRedeemCourse",
    ] as const) {
      // Each of these may change what hasCourseTab says without any change of login.
      center.addObserverWithName(this, name, () => this.applyCourseTabRule());
    }
  }

  /** The course tab is there only for those who paid or have a balance. */
  private applyCourseTabRule(): void {
    // Runs even when the selected tab stays, because the build asks hasCourseTab and the bar must
    // gain or lose its item. A learner who is in the course tab when it goes is moved to the words
    // directly, without a leave or an enter being reported.
    this.setState(() => {
      if (this.selectedIndex === Tab.course && !UserAccountManager.instance.hasCourseTab) {
        this.tab.value = Tab.words;
      }
    });
  }

  private reportOnline(isActive: boolean): void {
    // Being in front isn't enough: without a login the status is offline.
    const isOnline = isActive && UserAccountManager.instance.isLogin;
    postOnlineStatus(isOnline ? ChatStatus.online : ChatStatus.offline);
  }

  /**
   * Goes to a tab, or to the words if the course tab is wanted but hidden. It does nothing when
   * that tab is already selected. The messages need a login, so that choice may end in a toast
   * with the old tab still in front.
   */
  async changeSelectedIndex(wanted: number): Promise<void> {
    const isHidden = wanted === Tab.course && !UserAccountManager.instance.hasCourseTab;
    const index = isHidden ? Tab.words : wanted;
    // A second tap on the messages while the login is open must not ask for it again.
    const isOnTheWay = this.wantsMessages && index === Tab.messages;
    // Set before the early return below, so that even a tap on the tab still in front calls off
    // the waiting messages.
    this.wantsMessages = index === Tab.messages;
    if (isOnTheWay || index === this.selectedIndex) return;
    if (index === Tab.messages) {
      const isLogin = await tryLogin("message");
      // The learner may have chosen another tab meanwhile.
      if (!this.wantsMessages) return;
      this.wantsMessages = false;
      if (!isLogin) return QZToast.showToast("请登录后使用");
    }
    // Told before the tab moves. A tab that hasn't been built has no state yet, and the call is
    // skipped.
    if (index === Tab.course) this.homeTabKey.state?.willAppear();
    if (index === Tab.mine) this.myTabKey.state?.widgetWillAppear();
    // Must come before the tab value changes, since it takes the name from selectedIndex. It must
    // also come before reportEnter, which restarts the clock: the other way round each stay would
    // be about 0.
    this.reportLeave();
    this.reportEnter(index);
    this.tab.value = index;
    void this.showPushGuideDialogIfNeeded();
    // Posted after the move, so that a listener who asks for selectedIndex gets the new tab.
    const center = NotificationCenter.instance;
    if (index === Tab.words) center.postNotificationWithName("enterWordTab");
    if (index === Tab.speaking) this.speakingTabKey.state?.reportSpokenEnglishChannel();
    if (index === Tab.mine) center.postNotificationWithName("updateLearningRecord");
  }

  /** Closes everything above the main page first, once what must be answered has been. */
  async changeSelectedIndexByPush(index: number): Promise<void> {
    await allAnswered();
    this.context.navigator.popUntil((route) => route.isFirst);
    await this.changeSelectedIndex(index);
  }

  setBadge(badge: { tabIndex: number; badgeCount?: number }): void {
    // The bar keeps the counts, so that a new badge rebuilds the bar and not the whole page.
    // Without a mounted bar the call does nothing.
    this.bottomTabsKey.state?.setBadge(badge);
  }

  /** The back key: its second press in a row closes the app. */
  showExitTip(): boolean {
    const now = performance.now();
    // True lets the app close, false keeps it open. Presses at 0 and 1999 close it; at 0 and 2000
    // the second one shows the tip again and becomes the new first press.
    if (now - this.lastBackPressTime < exitTime) return true;
    this.lastBackPressTime = now;
    QZToast.showToast("再次返回退出App", { duration: 1500 });
    return false;
  }

  override didPushNext(): void {
    NotificationCenter.instance.postNotificationWithName("leaveFirstHierarchy");
    // Lets others wait until the page is in front again. The leave is reported here as well, so
    // the time under the other page counts for no tab.
    appWaits.mainShow = new Completer();
    this.reportLeave();
  }

  override didPopNext(): void {
    NotificationCenter.instance.postNotificationWithName("enterFirstHierarchy");
    this.reportEnter(this.selectedIndex);
    // Completed before it is unset: those who wait hold the promise already, and those who ask
    // later must find nothing to wait for.
    appWaits.mainShow?.complete();
    appWaits.mainShow = undefined;
    void this.showPushGuideDialogIfNeeded();
  }

  didChangeAppLifecycleState(state: LifecycleState): void {
    if (state !== "detached") void Alog.info("app_state", state);
    if (state === "inactive") this.onInactive();
    if (state === "paused") this.onPaused();
    if (state === "resumed") this.onResumed();
  }

  /**
   * Milder than a pause: the learner goes offline and a recording ends, but the stay in the tab
   * goes on and appWaits stays as it is.
   */
  private onInactive(): void {
    this.reportOnline(false);
    void onAppInactive();
    ConversationListManager.instance.enterBackground();
    void endRecording();
  }

  private onPaused(): void {
    this.reportOnline(false);
    // Those who must not act in the background wait for this; onResumed completes and unsets it.
    appWaits.lifeCycle = new Completer();
    this.pauseDate = Date.now();
    StayTimeManager.instance.onPause();
    // Counts the pauses that no resume has answered yet. Each reported a leave, and onResumed
    // reports an enter only against one of them, so inactive followed directly by resumed adds no
    // enter.
    byPause.count++;
    this.reportLeave();
    void endRecording();
  }

  private onResumed(): void {
    this.reportOnline(true);
    void updatePhoneInfo();
    appWaits.lifeCycle?.complete();
    appWaits.lifeCycle = undefined;
    void AudioFocusPlugin.instance.requestAudioFocus();
    void onAppActive();
    StayTimeManager.instance.onResume();
    // The time in the background isn't part of the next stay.
    this.enterTime = performance.now();
    // Only a date counts on while the phone sleeps, but somebody may have set it back.
    if (Math.abs(Date.now() - this.pauseDate) > shortAbsence) {
      // An absence of exactly 60 seconds posts nothing, a longer one does. The absolute difference
      // also catches a clock that was set back: paused at 10:00 and resumed at 9:00 counts as an
      // hour.
      NotificationCenter.instance.postNotificationWithName("appReturned");
    }
    if (byPause.count > 0) {
      byPause.count--;
      MainEventUtils.onEnterTabEvent({ tabName: this.eventName(this.selectedIndex) });
    }
    void loadLaunchChecks().then((launch) => {
      void launch.LaunchManager.instance.clipboardDialogCheck();
      void launch.backToAppFromNotificationSetting();
    });
  }

  private reportLeave(): void {
    const stayTime = elapsedSince(this.enterTime);
    MainEventUtils.onLeaveTabEvent({ tabName: this.eventName(this.selectedIndex), stayTime });
  }

  private reportEnter(index: number): void {
    MainEventUtils.onEnterTabEvent({ tabName: this.eventName(index) });
    this.enterTime = performance.now();
  }

  private eventName(index: number): string {
    // An index that has no tab gives an empty name.
    return eventNames[index] ?? "";
  }

  protected build(): ReactNode {
    // Comes first, because it adds the selected tab to seenTabs, which buildOver reads further
    // down. The other way round a panel would be missing when its tab is first shown.
    this.prepareTab();
    const inset = this.padding.bottom;
    const isDark = isDarkTab(this.selectedIndex);
    // On a dark tab the content may reach down behind the bar. Otherwise it ends above it: an
    // inset of 34 leaves 49 + 34 = 83 free.
    const runsOn = isDark && shouldFeedTabBarTransparent(inset);
    return (
      <PopScope onPop={() => this.showExitTip()}>
        <Stack height="100%" color={isDark ? dark : 0xffffffff}>
          <Box left={0} top={0} right={0} bottom={runsOn ? 0 : tabBarHeight + inset}>
            <IndexedStack viewKey={this.stackKey} index={this.tab} builders={this.tabBuilders} />
          </Box>
          {this.buildOver([Tab.course, Tab.mine], this.buildRecentCourse)}
          {this.buildOver([Tab.messages], buildChatEntrance)}
          <Box left={0} right={0} bottom={0}>
            <BottomTabs
              viewKey={this.bottomTabsKey}
              selectedTab={this.selectedIndex}
              courseItemHidden={!UserAccountManager.instance.hasCourseTab}
              onTap={(index) => void this.changeSelectedIndex(index)}
            />
          </Box>
        </Stack>
      </PopScope>
    );
  }

  /** Lies at the lower end of some tabs; built when one of them is seen first. */
  private buildOver(tabs: readonly Tab[], build: () => ReactNode): ReactNode {
    // Once one of its tabs has been seen, the panel stays in the tree and is merely hidden on the
    // others, so it keeps its state between visits.
    if (!tabs.some((tab) => this.seenTabs.has(tab))) return null;
    // 13 above the bar: with an inset of 34 that is 34 + 49 + 13 = 96 from the lower edge.
    const bottom = this.padding.bottom + tabBarHeight + 13;
    const isShown = tabs.includes(this.selectedIndex);
    return (
      <div hidden={!isShown} style={{ position: "absolute", left: 0, right: 0, bottom }}>
        <Part isFront={() => tabs.includes(this.tab.value)} build={build} />
      </div>
    );
  }

  /**
   * An arrow function, so that it keeps its page when buildOver hands it on. After onClose it
   * returns null for as long as this page lives, since nothing sets the value back to true.
   */
  private readonly buildRecentCourse = (): ReactNode => {
    if (!this.showRecentlyLearnCourse.value) return null;
    const { selectedIndex: currentTabIndex } = this;
    const onClose = () => void (this.showRecentlyLearnCourse.value = false);
    return pages.RecentlyLearnCourseWidget({ currentTabIndex, onClose }).view;
  };

  /** Sets the phone's screen up for a tab when it comes in front. */
  private prepareTab(): void {
    const { selectedIndex } = this;
    // Other rebuilds, such as those for an account change, stop here and leave the status bar
    // alone.
    if (selectedIndex === this.lastBuiltIndex) return;
    this.seenTabs.add(selectedIndex);
    this.lastBuiltIndex = selectedIndex;
    onCurrentPageChanged(selectedIndex === Tab.words);
    setStatusBarColor(isDarkTab(selectedIndex));
  }

  protected override dispose(): void {
    // Still undefined if the page goes within its first second.
    this.lifecycle?.cancel();
    super.dispose();
  }
}

const buildChatEntrance = () => pages.VideoChatEntrancePanel({}).view;

interface BottomTabsProps {
  selectedTab: number;
  courseItemHidden: boolean;
  onTap: (index: number) => void;
}

/** Keeps the badges of the tabs. */
class BottomTabs extends State<BottomTabsProps> {
  /**
   * One count for each name, at the same index, the hidden course tab included.
   */
  private badges = names.map(() => 0);

  protected override initState(): void {
    // Earlier versions kept it.
    void phoneStore().then((store) => store.remove("last_center_button_type"));
  }

  /**
   * Replaces one count and keeps the others. Without badgeCount it becomes 0, and an index that
   * has no tab changes nothing.
   */
  setBadge({ tabIndex, badgeCount = 0 }: { tabIndex: number; badgeCount?: number }): void {
    this.setState(() => {
      this.badges = this.badges.map((count, index) => (index === tabIndex ? badgeCount : count));
    });
  }

  protected build(): ReactNode {
    const { selectedTab, courseItemHidden, onTap } = this.props;
    const isDark = isDarkTab(selectedTab);
    // Fully transparent where the page runs on behind the bar, so that its content shows through.
    const darkColor = shouldFeedTabBarTransparent() ? 0x00000000 : dark;
    return (
      <CustomizedTabBar
        itemNames={names}
        badges={this.badges}
        currentIndex={selectedTab}
        hideCourseItem={courseItemHidden}
        backgroundColor={isDark ? darkColor : 0xffffffff}
        onTap={onTap}
      />
    );
  }
}

/**
 * Settles the page's background, the status bar and the bar's colour. CustomizedTabBar makes the
 * same choice by the bare indexes 1 and 2 for its texts, so the two must change together.
 */
function isDarkTab(tab: Tab): boolean {
  return tab === Tab.words || tab === Tab.speaking;
}
