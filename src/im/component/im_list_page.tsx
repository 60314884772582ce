import type { ReactNode } from "react";
import { tallSheetRatio } from "@/common/component/common_bottom_sheet";
import { showGeneralDialog } from "@/common/component/common_dialog";
import { EmptyDataSetWidget } from "@/common/component/empty_data_set_widget";
import { StatusView } from "@/common/component/loaded_view";
import { TopDraggableScrollView } from "@/common/component/top_draggable_scroll_view";
import { white } from "@/common/constant/colors";
import { ConfigManager } from "@/common/manager/config_manager";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { isNetworkNotAvailable } from "@/common/plugin/reachability_plugin";
import { checkUserIsMinorWithDialog } from "@/common/util/login_guards";
import { NotificationCenter } from "@/common/util/notification_center";
import type { PageStatus } from "@/common/util/page_status";
import { doAfterLogin, openPage } from "@/common/util/push_page_route";
import { ConversationCell, conversationHeight } from "@/im/component/conversation_cell";
import { FriendSharePanel } from "@/im/component/friend_share_panel";
import { RestingState } from "@/im/component/resting_state";
import { closeMessagesSheet } from "@/im/component/service_page_frame";
import { ConversationListManager, ManagerStatus } from "@/im/manager/conversation_list_manager";
import { IMManager } from "@/im/manager/im_manager";
import { UserInfoManager } from "@/im/manager/user_info_manager";
import { IMEventUtils } from "@/im/util/im_event_utils";
import { imServices } from "@/im/util/im_services";
import {
  conversationFunctionType,
  FunctionType,
  getSenderIdFromConversation,
} from "@/im/util/im_utils";
import { imListViewIsScrolling } from "@/im/util/list_scrolling";
import { openChat } from "@/im/util/open_chat";
import { targetUserOf } from "@/im/util/target_user";
import { Alog } from "@/packages/zr_alog/alog";
import { IMClient } from "@/packages/zr_im/im_client";
import type { Conversation } from "@/packages/zr_im/model/im_conversation";
import { pages } from "@/pages";
import { cubic } from "@/toolkit/animation";
import { Box, Column } from "@/toolkit/layout";
import { ListRows } from "@/toolkit/list_view";
import { Live } from "@/toolkit/live";
import type { PageView } from "@/toolkit/page";
import { platform } from "@/toolkit/platform";
import { ScrollView } from "@/toolkit/scroll_view";
import { ViewKey } from "@/toolkit/state";
import { SwipeRow } from "@/toolkit/swipe_row";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { textOf } from "@/toolkit/text_of";
import { Timer } from "@/toolkit/timer";

interface IMListPageProps {
  /** Whether the list is the tab's; else it stands in a sheet. */
  inTab: boolean;
  /** Shows only friends, to invite them to a call. */
  forInvite: boolean;
}

const confirm = "确定";
const signInPatience = 15_000;
const defaultStateValidity = 30_000;
const scrollEndPause = 200;
const easeIn = cubic(0.42, 0, 1, 1);

const log = (message: string) => void Alog.info("CONVListState", message);
const conversations = ConversationListManager.instance;

/** The conversations, each with what can be done with it. */
export class IMListPage extends RestingState<IMListPageProps> {
  private readonly list = new ViewKey<ScrollView>();
  private readonly openRow = new Live<SwipeRow | undefined>(undefined);
  /** Tells the rows that the time and what is known of users may be outdated. */
  private readonly refresh = new Live<void>(undefined);
  private scrollEnd: Timer | undefined;
  private hasFailed = false;
  private isInviting = false;
  private signInEnd: Timer | undefined;

  protected override initState(): void {
    super.initState();
    const { allConversationList, status } = conversations;
    for (const live of [allConversationList, status]) {
      this.own(live.listen(() => this.onDataChanged()));
    }
    this.observeLoginStatusChange(() => void this.load());
    this.whenNetworkConnected(() => void this.load());
    NotificationCenter.instance.addObserverWithName(this, "tabBarItemDoubleTap", () => {
      if (this.isFront) this.scrollToUnread();
    });
    const validity = ConfigManager.instance.config?.userStatusValidInterval;
    this.own(Timer.periodic(validity ?? defaultStateValidity, () => this.refresh.changed()));
    void this.load();
  }

  protected override frontChanged(isFront: boolean): void {
    super.frontChanged(isFront);
    if (isFront) this.refresh.changed();
  }

  protected override dispose(): void {
    this.signInEnd?.cancel();
    super.dispose();
  }

  private get shown(): readonly Conversation[] {
    const all = conversations.allConversationList.value;
    return this.props.forInvite ? all.filter((each) => kindOf(each) === FunctionType.chat) : all;
  }

  private get status(): PageStatus {
    if (this.hasFailed) return "error";
    if (this.shown.length > 0) return "success";
    if (conversations.status.value !== ManagerStatus.finished) return "loading";
    return conversations.isLoaded ? "emptyData" : "error";
  }

  private onDataChanged(): void {
    this.setState(() => (this.hasFailed = false));
    log(`data changed, PageStatus.${this.status}`);
  }

  /** What is loaded shows by itself; this knows why nothing comes. */
  private async load(load = conversations.loadConversationList()): Promise<void> {
    this.setState(() => (this.hasFailed = false));
    // It also runs while the list is hidden.
    this.signInEnd?.cancel();
    this.signInEnd = Timer.once(signInPatience, () => {
      if (!IMManager.instance.isLogin) this.fail();
    });
    await load.catch(logFailure);
    if (isNetworkNotAvailable()) this.fail();
    log(`load data, PageStatus.${this.status}`);
  }

  private readonly reload = async (): Promise<void> => {
    await this.load(conversations.reload());
    if (!IMManager.instance.isLogin) this.fail();
  };

  private fail(): void {
    this.setState(() => (this.hasFailed = true));
  }

  scrollToTop(): void {
    this.scrollTo(0);
  }

  private scrollToUnread(): void {
    const index = this.shown.findIndex(({ unreadCount = 0 }) => unreadCount > 0);
    if (index >= 0) this.scrollTo(index * conversationHeight);
  }

  private scrollTo(offset: number): void {
    this.list.state?.glideTo(offset, { duration: 100, curve: easeIn });
  }

  private readonly followScroll = (): void => {
    imListViewIsScrolling.value = true;
    this.scrollEnd?.cancel();
    // Not the list's own, which may go meanwhile.
    this.scrollEnd = Timer.once(scrollEndPause, () => (imListViewIsScrolling.value = false));
  };

  private openConversation(conversation: Conversation): void {
    const kind = kindOf(conversation);
    if (kind !== FunctionType.systemNotice && checkUserIsMinorWithDialog()) return;
    if (kind === FunctionType.friendRequest) {
      this.openServicePage(pages.IMNewFriendPage({ conversation }));
    } else if (kind === FunctionType.videoChatRequest) {
      this.openServicePage(pages.IMInviteHistoryPage({ conversation }));
    } else if (kind === FunctionType.systemNotice) {
      this.openServicePage(pages.IMSystemNotificationPage({ conversation }));
    } else {
      void openChat(conversation);
    }
    IMEventUtils.onEnterMessageItem({ conversation });
    const { conversationId = "" } = conversation;
    log(`会话已读: ${conversationId}`);
    conversations.markConversationAsRead(conversationId).catch(logFailure);
  }

  /** Over a sheet it takes the sheet's place, and a tap above it closes both. */
  private openServicePage(page: PageView): void {
    if (this.props.inTab) {
      void openPage(page);
      return;
    }
    const view = (
      <Box height="100%" radius={[16, 16, 0, 0]} clip>
        {page.view}
      </Box>
    );
    const onClose = () => closeMessagesSheet(this.context, { disableDismissAnimation: true });
    void openPage({ ...page, view }, { pageHeightRatio: tallSheetRatio, onClose });
  }

  private async askToDelete(conversation: Conversation): Promise<void> {
    IMEventUtils.onDeleteMessageItem({ conversation, action: "click" });
    const answer = await showGeneralDialog({
      title: "删除对话",
      description: "删除对话后，将清空该聊天的消息记录",
      buttonsText: [confirm, "取消"],
    });
    if (answer !== confirm) return;
    IMEventUtils.onDeleteMessageItem({ conversation, action: "delete" });
    const { conversationId = "" } = conversation;
    log(`删除会话: ${conversationId}`);
    conversations.deleteConversation(conversationId).catch(logFailure);
  }

  private async invite(conversation: Conversation): Promise<void> {
    const userId = getSenderIdFromConversation(conversation, IMClient.userId);
    if (!userId || this.isInviting) return;
    this.isInviting = true;
    const targetUser = targetUserOf(userId, UserInfoManager.instance.userInfo(userId));
    const { navigator, route } = this.context;
    const closePicker = () => {
      const isOpen = route !== undefined && navigator.routes.includes(route);
      route?.close();
      return isOpen;
    };
    try {
      await imServices.inviteFriend({ targetUser, enterFrom: "message", closePicker });
    } finally {
      this.isInviting = false;
    }
  }

  protected buildContent(): ReactNode {
    const { forInvite } = this.props;
    const { shown } = this;
    const isGuest = !forInvite && !UserAccountManager.instance.isLogin;
    const signIn = () => void doAfterLogin("message", () => void this.reload());
    const buildEmpty = isGuest ? EmptyDataSetWidget.unLogin : buildNoMessage;
    return (
      <Column flex={1} cross="stretch">
        <StatusView
          status={isGuest ? "emptyData" : this.status}
          load={isGuest ? signIn : () => void this.reload()}
          empty={forInvite ? buildNoFriend : buildEmpty}
          build={() => this.buildList(shown)}
        />
        {forInvite && <FriendSharePanel />}
      </Column>
    );
  }

  private buildList(shown: readonly Conversation[]): ReactNode {
    const { inTab } = this.props;
    const list = (
      <ScrollView
        viewKey={this.list}
        height="100%"
        padding={{ bottom: this.spaceBelow }}
        onScroll={inTab ? this.followScroll : undefined}
      >
        <ListRows
          items={shown}
          keyOf={idOf}
          itemExtent={conversationHeight}
          itemBuilder={this.buildRow}
        />
      </ScrollView>
    );
    return inTab ? list : <TopDraggableScrollView>{list}</TopDraggableScrollView>;
  }

  private get spaceBelow(): number {
    const { inTab, forInvite } = this.props;
    // There the speaking tab's card lies over the list.
    if (inTab) return 98;
    return platform.isIOS && !forInvite ? this.padding.bottom : 16;
  }

  private readonly buildRow = (conversation: Conversation): ReactNode => (
    <SwipeRow open={this.openRow} width={80} actions={this.buildDeletion(conversation)}>
      <ConversationCell
        conversation={conversation}
        refresh={this.refresh}
        onTap={() => this.openConversation(conversation)}
        onInvite={this.props.forInvite ? () => void this.invite(conversation) : undefined}
      />
    </SwipeRow>
  );

  private buildDeletion(conversation: Conversation): ReactNode {
    return (
      <Tap height="100%" color={0xffff6363} onTap={() => void this.askToDelete(conversation)}>
        <Box height="100%" align="center">
          <Text size={16} color={white}>
            删除
          </Text>
        </Box>
      </Tap>
    );
  }
}

const idOf = ({ conversationId = "" }: Conversation) => conversationId;
const kindOf = (conversation: Conversation) =>
  conversationFunctionType(conversation, IMClient.userId);
const logFailure = (error: unknown) => log(textOf(error));

const buildNoFriend = () => (
  <EmptyDataSetWidget.noFriend onPressed={() => imServices.openPartnerDeck()} />
);
const buildNoMessage = ({ onPressed }: { onPressed: () => void }) => (
  <EmptyDataSetWidget.emptyDataAllTouchableWithMessage message="暂无消息" onPressed={onPressed} />
);
