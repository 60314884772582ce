/*
 * Shows the service's notices, holding back those already read until the learner wants them.
 * Opening the page fetches the newest page of notices; after that a tap on the button, a scroll
 * near the end and the filling of a short list all go through loadMore. That first reveals what is
 * held back and only then requests older notices, one request at a time. A notice with a button
 * opens its link once the app's version is known to suffice or cannot be learnt.
 */
import type { ReactNode } from "react";
import { CustomTooltip } from "@/common/component/custom_tooltip";
import { CustomizedButton } from "@/common/component/customized_button";
import { showCustomizedDialog } from "@/common/component/customized_dialog";
import { LoadMoreWidget } from "@/common/component/load_more_widget";
import { QZCircleAvatar } from "@/common/component/qz_circle_avatar";
import { SafeState } from "@/common/component/safe_state";
import { dark, grey } from "@/common/constant/colors";
import { storePageUrl } from "@/common/constant/store_pages";
import { DevicePlugin } from "@/common/plugin/device_plugin";
import { URLLauncherPlugin } from "@/common/plugin/url_launcher_plugin";
import { QZClipboard } from "@/common/util/clipboard_utils";
import { openPageByUrl } from "@/common/util/upper_services";
import { serviceListHeight, ServicePageFrame } from "@/im/component/service_page_frame";
import { formatDateTimeForConversation } from "@/im/util/date_format_utils";
import {
  messageExtButtonsValue,
  messageExtNoIMDisplay,
  messageExtSchemaValue,
  messageExtUpdateVersionCode,
  parseMessageContent,
} from "@/im/util/im_utils";
import { ServiceMessages } from "@/im/util/service_messages";
import { Alog } from "@/packages/zr_alog/alog";
import type { Conversation } from "@/packages/zr_im/model/im_conversation";
import type { Message } from "@/packages/zr_im/model/im_message";
import { afterFrame } from "@/toolkit/frame";
import { Box, Column, Row } from "@/toolkit/layout";
import { ListRows } from "@/toolkit/list_view";
import { platform } from "@/toolkit/platform";
import { ScrollView } from "@/toolkit/scroll_view";
import { ViewKey } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { wait } from "@/toolkit/timer";

interface IMSystemNotificationPageProps {
  /** As it was when it was tapped, with what was unread then. */
  conversation: Conversation;
}

const tag = "SystemNotiPage";
const upgrade = "升级";
/**
 * In milliseconds, the longest a notice waits for the app's version.
 */
const versionPatience = 5000;
const loadDistance = 100;

/** The service's notices. At first only the new ones show. */
export class IMSystemNotificationPage extends SafeState<IMSystemNotificationPageProps> {
  /**
   * These fields read this.props as they are initialised, which works because the base constructor
   * has run by then.
   */
  private readonly source = new ServiceMessages(this.props.conversation.conversationId, {
    tag,
    // A function, so that mounted is read at the time of asking and not once at creation.
    mayGoOn: () => this.mounted,
  });
  private readonly list = new ViewKey<ScrollView>();
  /**
   * Asked once per page and kept as a promise: the wait starts with the page and not with a tap,
   * and later taps reuse the answer.
   */
  private readonly appVersion = askAppVersion();
  private notices: Message[] = [];
  private isStarting = true;
  /**
   * With 3 unread only the first 3 notices show. With 0 there is nothing to set apart, so Infinity
   * shows all of them.
   */
  private shownCount = this.props.conversation.unreadCount || Infinity;
  private hasMore = false;
  /** The learner has asked for more. */
  private isWaiting = false;
  /**
   * The request under way, if any; loadMore joins it.
   */
  private loading: Promise<void> | undefined;

  protected override initState(): void {
    super.initState();
    void this.start();
  }

  private async start(): Promise<void> {
    const page = await this.source.newest();
    this.setState(() => {
      this.isStarting = false;
      this.notices = page.filter(isVisible);
      // With an unread count there may be held-back or older notices, so the button shows without
      // asking. With Infinity it stays off until the request below has found something.
      this.hasMore = this.notices.length > 0 && this.shownCount < Infinity;
    });
    log(`获取到${this.notices.length}条数据`);
    // Everything fetched is already on screen here, so only a request can tell whether there is
    // more.
    if (this.notices.length > 0 && !this.hasMore) await this.loadMore({ isAsked: false });
    this.fill();
  }

  private async loadMore({ isAsked = true } = {}): Promise<void> {
    // Notices already held come first: with 11 held and 10 shown, this shows the eleventh without
    // a request. hasMore stays true, so the next call goes on to older ones.
    if (this.shownCount < this.notices.length) {
      this.setState(() => (this.shownCount = Infinity));
      return;
    }
    // Set even when a request is already running, so that a tap during a silent load still shows
    // the waiting state.
    if (isAsked) this.setState(() => (this.isWaiting = true));
    // Scrolling, filling and tapping can overlap. Without sharing the request, older notices could
    // be fetched twice.
    this.loading ??= this.loadOlder();
    await this.loading;
  }

  private async loadOlder(): Promise<void> {
    const older = (await this.source.older()).filter(isVisible);
    // Cleared once the answer is in, or loadMore would go on awaiting this finished request and
    // fetch nothing new.
    this.loading = undefined;
    this.setState(() => {
      this.notices = [...this.notices, ...older];
      this.shownCount = Infinity;
      this.hasMore = older.length > 0;
      this.isWaiting = false;
    });
  }

  /** Until the list goes on for a screen below the first one. */
  private fill(): void {
    // The rows just set are not laid out yet; the list's extent is right only after a frame.
    afterFrame(async () => {
      // How far the list can scroll. Infinity for a list not on screen ends the filling.
      const reach = this.list.state?.maxOffset ?? Infinity;
      if (!this.hasMore || reach >= serviceListHeight(this.context)) return;
      await this.loadMore({ isAsked: false });
      // Measures again after each load: at a list height of 600, an extent of 200 loads more and
      // one of 600 stops. A load that finds nothing stops it too, through hasMore.
      this.fill();
    });
  }

  private readonly followScroll = (offset: number): void => {
    const end = this.list.state?.maxOffset ?? Infinity;
    // With an extent of 1000, loading starts from an offset of 900, before the learner reaches the
    // end.
    if (this.hasMore && offset >= end - loadDistance) void this.loadMore();
  };

  private readonly open = async (notice: Message): Promise<void> => {
    // A notice that names no version counts as 0 and so opens in any.
    const needed = messageExtUpdateVersionCode(notice) ?? 0;
    const version = await this.appVersion;
    // The wait can take seconds; if the page was left meanwhile, neither a dialog nor another page
    // may pop up.
    if (!this.mounted) return;
    // A notice for 120 on version 110 asks for the upgrade. An unknown version does not block it.
    if (version !== null && version < needed) return askToUpgrade();
    void openPageByUrl(messageExtSchemaValue(notice), { enterFrom: "message_system" });
  };

  protected build(): ReactNode {
    return (
      <ServicePageFrame
        title="系统通知"
        conversation={this.props.conversation}
        isLoading={this.isStarting}
      >
        <ScrollView viewKey={this.list} flex={1} onScroll={this.followScroll}>
          <ListRows
            items={this.notices.slice(0, this.shownCount)}
            keyOf={({ uuid, msgId }, index) => uuid ?? msgId ?? index}
            itemBuilder={this.buildNotice}
          />
          {this.hasMore && (
            <LoadMoreWidget
              isLoading={this.isWaiting}
              loadMore={() => void this.loadMore()}
              text="查看更早的通知"
            />
          )}
        </ScrollView>
      </ServicePageFrame>
    );
  }

  private readonly buildNotice = (notice: Message): ReactNode => {
    // Only the first button counts. Without one the row is not tappable either, as there is
    // nothing to open.
    const [button] = messageExtButtonsValue(notice) ?? [];
    const open = () => void this.open(notice);
    const content = (
      <Row padding={16} gap={12} cross="start">
        <QZCircleAvatar radius={28} avatarUrl="images/chat/ic_sys_notification.png" />
        <NoticeText notice={notice} />
        {button && (
          <Box padding={{ top: 12 }}>
            <CustomizedButton.mainYellowStyle
              title={button}
              titleStyle={{ size: 16, weight: 400 }}
              width={button.length <= 3 ? 74 : 96}
              height={32}
              onTap={open}
            />
          </Box>
        )}
      </Row>
    );
    return button ? (
      <Tap feedback={false} onTap={open}>
        {content}
      </Tap>
    ) : (
      content
    );
  };
}

function NoticeText({ notice }: { notice: Message }) {
  const text = parseMessageContent(notice);
  return (
    <Column flex={1} cross="start" gap={7.5}>
      <CustomTooltip message="复制" preferBelow={false} onTap={() => void QZClipboard.copy(text)}>
        <Text size={14} color={dark} maxLines={8}>
          {text}
        </Text>
      </CustomTooltip>
      <Text size={12} color={grey}>
        {formatDateTimeForConversation(notice.createdAt ?? 0)}
      </Text>
    </Column>
  );
}

/**
 * Applied to the newest and the older pages alike, so the count of shown notices is measured
 * against visible ones only.
 */
const isVisible = (message: Message) => !messageExtNoIMDisplay(message);
const log = (message: string) => void Alog.error(tag, message);

/** Null when the phone does not say it: a notice must open all the same. */
function askAppVersion(): Promise<number | null> {
  // Caught before the race, as a rejection that came first would otherwise surface in open and
  // keep the notice shut.
  const answer = DevicePlugin.instance.getUpdateVersionCode().catch(() => null);
  return Promise.race([answer, wait(versionPatience).then(() => null)]);
}

async function askToUpgrade(): Promise<void> {
  const answer = await showCustomizedDialog({
    text: "版本过低",
    subtext: "此消息在当前版本不可用，请升级到最新版本",
    left: "取消",
    right: upgrade,
  });
  // The dialog answers with the label of the button tapped, so label and comparison share one
  // constant. Cancelling ends here.
  if (answer !== upgrade) return;
  const launcher = URLLauncherPlugin.instance;
  // On iOS the store page opens only if the system says it can; elsewhere the app market is opened
  // directly.
  if (!platform.isIOS) await launcher.openAppMarket();
  else if (await launcher.canOpenURL(storePageUrl)) await launcher.openURL(storePageUrl);
}
