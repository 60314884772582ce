/*
 * Shows the learner's course cards as a list and keeps it right while account, purchases and
 * network change. Loads go through CourseInfoManager, whose replies fill `all`; showCourses then
 * filters them by balance and payment into `shown`, which is what gets drawn. A change of the
 * account filters `all` again without waiting for a request, so cards may come before it is known
 * who is there. A reply counts only while its load is the latest, and a purchase outdates those on
 * the way. Cards in full view are reported once, and wait for that while another tab is in front.
 */
import { createRef, type ReactNode } from "react";
import { CustomizedListTile } from "@/common/component/customized_list_tile";
import { WriteFeedbackActionButton } from "@/common/component/feedback_button";
import { StatusView } from "@/common/component/loaded_view";
import { SafeState } from "@/common/component/safe_state";
import { SettingManager } from "@/common/manager/setting_manager";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import type { CourseInfo } from "@/common/model/course_info";
import type { User } from "@/common/model/user";
import { onQZEvent } from "@/common/util/applog";
import { homeKey, messagesTab } from "@/common/util/home_key";
import { OfLearner } from "@/common/util/learner";
import { NotificationCenter } from "@/common/util/notification_center";
import type { PageStatus } from "@/common/util/page_status";
import { openPage, tryLogin } from "@/common/util/push_page_route";
import { ReplyOrder } from "@/common/util/reply_order";
import { courseCardHeight, CourseInfoWidget } from "@/home/component/course_info_widget";
import { CourseInfoManager } from "@/home/manager/course_info_manager";
import { Alog } from "@/packages/zr_alog/alog";
import { pages } from "@/pages";
import { afterFrame } from "@/toolkit/frame";
import { Box, Column } from "@/toolkit/layout";
import { ListRows } from "@/toolkit/list_view";
import { ScrollView } from "@/toolkit/scroll_view";

const tag = "HomePage";

interface Courses {
  /** Of all courses; the account decides which of them the learner sees. */
  all: readonly CourseInfo[];
  /**
   * Undefined until there was a card to show. An empty result leaves the old list here and changes
   * only the status.
   */
  shown: readonly CourseInfo[] | undefined;
  status: PageStatus;
}

/** The tab of the courses. */
export class HomePage extends SafeState {
  private readonly list = createRef<HTMLDivElement>();
  private user: User | null = UserAccountManager.instance.user;
  /** The cards say what she has bought. */
  private readonly courses = new OfLearner<Courses>(() => ({
    all: [],
    shown: undefined,
    status: "loading",
  }));
  private readonly order = new ReplyOrder();
  private readonly reported = new Set<number>();
  /** Cards came while another tab was in front. */
  private mustReport = false;

  protected override initState(): void {
    super.initState();
    const center = NotificationCenter.instance;
    void this.followAccount();
    center.addObserverWithName(this, "buyOrRedeemCourse", ({ data }) => this.markBought(data));
    center.addObserverWithName(this, "refreshHomePage", () => this.loadData());
    this.whenNetworkConnected(() => {
      this.loadData();
      void SettingManager.instance.fetchSetting();
    });
    // Only this load asks for the kept cards; they bridge the time until the service answers.
    this.loadData({ needCache: true });
  }

  private async followAccount(): Promise<void> {
    const account = UserAccountManager.instance;
    await account.loginStatusReady.promise;
    if (!this.mounted) return;
    this.changeUser(account.user);
    if (!account.isLogin) this.setMessagesBadge(1);
    const center = NotificationCenter.instance;
    center.addObserverWithName(this, "accountInfoChange", () => this.changeUser(account.user));
    center.addObserverWithName(this, "balanceChangeWhenNotLogin", () => this.loadData());
    this.observeLoginStatusChange((isLogin) => {
      this.setState(() => (this.user = account.user));
      this.loadData();
      this.setMessagesBadge(isLogin ? 0 : 1);
    });
  }

  /** Who is not signed in is led to the messages. */
  private setMessagesBadge(badgeCount: number): void {
    homeKey.state?.setBadge({ tabIndex: messagesTab, badgeCount });
  }

  /** The tab has been chosen again. */
  willAppear(): void {
    if (this.mustReport) this.reportVisibleCards();
  }

  private loadData(options: { needCache?: boolean } = {}): void {
    // Taken once per load, so a late reply writes to the courses it was asked for, even if another
    // learner has come since.
    const { value: courses } = this.courses;
    const isLatest = this.order.next();
    // Loading replaces an error or an empty view, but not cards in view. onFailure reads the same
    // status: a failed reload behind cards leaves them there, while a failed retry after an empty
    // answer shows the error.
    if (courses.status !== "success") this.setState(() => (courses.status = "loading"));
    void CourseInfoManager.instance.getCourseInfoList(
      {
        onCards: (cards) => {
          void Alog.info(tag, "获取首页数据成功");
          // Kept cards and the service's answers come through the same callback, so one load may
          // pass here several times.
          if (!isLatest()) return;
          courses.all = cards;
          this.showCourses(courses);
        },
        onFailure: (message) => {
          void Alog.error(tag, `获取首页数据失败: ${message}`);
          // Courses in view stay there.
          if (!courses.shown || courses.status === "loading") {
            this.setState(() => (courses.status = "error"));
          }
        },
      },
      options,
    );
  }

  private showCourses(courses: Courses): void {
    const shown = shownTo(courses.all);
    const isKnown = UserAccountManager.instance.loginStatusReady.isCompleted;
    // While the account is unknown an empty result proves nothing. The cards wait in `all`, and
    // changeUser shows them once the login status is ready.
    if (shown.length === 0 && !isKnown) return;
    this.setState(() => {
      courses.status = shown.length > 0 ? "success" : "emptyData";
      if (shown.length > 0) courses.shown = shown;
    });
    // The cards have to be laid out before their places can be measured.
    if (shown.length > 0) afterFrame(() => this.reportNewCards());
  }

  private reportNewCards(): void {
    const isInFront = homeKey.state?.selectedIndex === 0;
    // Without loaded settings the report waits too, for the next willAppear or scroll.
    if (isInFront && SettingManager.instance.isLoaded) this.reportVisibleCards();
    else this.mustReport = true;
  }

  /** Tells once of every card that has been in full view. */
  private reportVisibleCards(): void {
    this.mustReport = false;
    const view = this.list.current?.getBoundingClientRect();
    if (!view) return;
    for (const card of this.list.current?.querySelectorAll<HTMLElement>("[data-card]") ?? []) {
      const index = Number(card.dataset.card);
      const { top, bottom } = card.getBoundingClientRect();
      // A card that sticks out waits for a later scroll. In a view from 100 to 700 a card from 220
      // to 670 counts, one from 300 to 750 does not.
      if (this.reported.has(index) || top < view.top || bottom > view.bottom) continue;
      this.reported.add(index);
      reportCard(this.courses.value.shown?.[index]);
    }
  }

  private changeUser(user: User | null): void {
    const [before, now] = [this.user?.balance, user?.balance];
    this.setState(() => (this.user = user));
    const { value: courses } = this.courses;
    // Filters the cards at hand by the new account at once, before any reply.
    if (courses.all.length > 0) this.showCourses(courses);
    // Who has no money sees other courses.
    if (before !== now && (before === 0 || now === 0)) this.loadData();
  }

  private markBought(data: unknown): void {
    // A single id and a list are treated alike, and 13 becomes "13" to match the card's id.
    const ids = (Array.isArray(data) ? data : [data]).map(String);
    for (const id of ids) {
      void Alog.info(tag, `用户购买了课程: ${id}`);
      const card = this.courses.value.shown?.find((each) => each.id === id);
      if (!card) {
        void Alog.error(tag, `查找上课数据失败 courseId = ${id}`);
        continue;
      }
      // `shown` holds the same objects as `all`, so the mark survives a later filtering.
      this.setState(() => (card.hasBought = true));
      void CourseInfoManager.instance.update(card);
    }
    // Replies asked for before the purchase still call the course unbought and would undo the
    // mark.
    this.order.outdate();
    this.loadData();
  }

  private openProfile(): void {
    void Alog.info(tag, "点击用户信息区域");
    if (UserAccountManager.instance.isLogin) {
      void openPage(pages.ProfilePage({ enterFrom: "course" }));
    } else {
      void tryLogin("home");
    }
  }

  protected build(): ReactNode {
    const { top } = this.padding;
    const { status, shown } = this.courses.value;
    return (
      <Column height="100%" cross="stretch" color={0xffffffff} padding={{ top }}>
        <CustomizedListTile
          height={44}
          title={UserAccountManager.instance.isLogin ? this.user?.nickname : "登录"}
          accessoryView={<WriteFeedbackActionButton />}
          onTap={() => this.openProfile()}
        />
        <Box ref={this.list} flex={1}>
          <StatusView
            status={status}
            load={() => this.loadData()}
            build={() => this.buildCourses(shown)}
          />
        </Box>
      </Column>
    );
  }

  private buildCourses(courses: readonly CourseInfo[] = []): ReactNode {
    // The 30 are the card's margins of 15 above and below, which makes 480 on a screen 375 wide.
    // The row's flow-root keeps them inside it.
    const height = courseCardHeight(this.context.screen.width) + 30;
    return (
      <ScrollView height="100%" onScroll={() => this.reportVisibleCards()}>
        <ListRows
          items={courses}
          keyOf={(_, index) => index}
          itemExtent={height}
          itemBuilder={(course) => (
            <div data-card={courses.indexOf(course)} style={{ height, display: "flow-root" }}>
              <CourseInfoWidget courseInfo={course} />
            </div>
          )}
        />
        <Box height={75} />
      </ScrollView>
    );
  }
}

/** Without a balance one sees only what one has bought. */
function shownTo(cards: readonly CourseInfo[]): readonly CourseInfo[] {
  // A balance of 100 shows every card; 0 with an earlier payment shows the bought ones, 0 without
  // it none. A missing record or balance counts like 0.
  const account = UserAccountManager.instance;
  const balance = account.isLogin ? account.user?.balance : account.balance;
  if (balance) return cards;
  const hasPaid = account.isLogin ? account.user?.paidUser : account.paidUser;
  return hasPaid ? cards.filter(({ hasBought }) => hasBought) : [];
}

function reportCard(card: CourseInfo | undefined): void {
  onQZEvent("course_card_impr", {
    extMap: {
      course_id: card?.course?.id,
      course_name: card?.course?.name,
      teacher_id: card?.teacher?.id,
      teacher_name: card?.teacher?.name,
      status: card?.hasBought ? "paid" : "forsale",
    },
  });
}
