/*
 * Presents somebody who matched: photos to page through, a title that comes after a pause, buttons
 * to write or to call, and a text panel that moves with the keyboard. Flags on the class carry the
 * whole flow: a timer shows the title and the bottom controls together, moving a photo or opening
 * the panel hides the title, and a hidden keyboard or a tap on the photos closes the panel. A
 * submitted text closes the page first and is then sent by a function outside the class, which
 * needs nothing of the page but the user id and the text.
 */
import { createRef, type ReactNode } from "react";
import { PhotoBrowseIndicator } from "@/chat/component/partner/photo_browse_indicator";
import { PhotoPager } from "@/chat/component/partner/photo_pager";
import { startVideoChatByCalling } from "@/chat/util/chat_tools";
import { CustomizedButton } from "@/common/component/customized_button";
import { getKeyboardDuration, KeyboardObserver } from "@/common/component/keyboard_observer";
import { SafeState } from "@/common/component/safe_state";
import { QZToast } from "@/common/component/toast";
import { dark, grey, white, yellow } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { UserType } from "@/common/model/user";
import { DevicePlugin } from "@/common/plugin/device_plugin";
import { OnlineStatusWidget } from "@/im/component/online_status_widget";
import { SendMsgPanel } from "@/im/component/send_msg_panel";
import { ConversationListManager } from "@/im/manager/conversation_list_manager";
import { IMManager } from "@/im/manager/im_manager";
import type { FriendInfo } from "@/im/model/friend_info";
import { IMEventUtils } from "@/im/util/im_event_utils";
import { Alog } from "@/packages/zr_alog/alog";
import { IMClient } from "@/packages/zr_im/im_client";
import { afterFrame } from "@/toolkit/frame";
import { Image } from "@/toolkit/image";
import { Box, Column, Row, Stack } from "@/toolkit/layout";
import { platform } from "@/toolkit/platform";
import { ViewKey } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { textOf } from "@/toolkit/text_of";
import { Timer } from "@/toolkit/timer";
import "@/chat/container/async_match_success.css";

interface AsyncMatchSuccessProps {
  friendInfo: FriendInfo;
}

/**
 * Milliseconds before the title and the bottom controls appear.
 */
const titlePause = 500;
/**
 * Used for the first build, when the panel has no element to measure yet.
 */
const usualPanelHeight = 60;

/** The learner and somebody like each other. */
export class AsyncMatchSuccess extends KeyboardObserver(SafeState)<AsyncMatchSuccessProps> {
  /**
   * Reaches the panel to focus and unfocus it. The panel stays in the tree while closed, merely
   * inert, so its state can be reached before it is shown.
   */
  private readonly sendPanel = new ViewKey<SendMsgPanel>();
  private readonly panelPlace = createRef<HTMLDivElement>();
  /**
   * Also reveals the bottom controls, and does not go back to false: hiding the title has a flag
   * of its own, so the controls stay.
   */
  private isTitleShown = false;
  private isTitleHidden = false;
  private isPanelOpen = false;
  /**
   * Set before the page closes, so that a second submit during the closing sends nothing.
   */
  private isSent = false;

  protected override initState(): void {
    super.initState();
    void DevicePlugin.instance.vibrate();
    this.darkenNavigationBar();
    // One flag serves two class names in the build, so title and controls come in with the same
    // rebuild.
    this.own(Timer.once(titlePause, () => this.setState(() => (this.isTitleShown = true))));
  }

  protected override frontChanged(isFront: boolean): void {
    // The page that has gone from above leaves a white one.
    if (isFront) afterFrame(() => this.darkenNavigationBar());
  }

  private darkenNavigationBar(): void {
    if (platform.isAndroid) void platform.setSystemBars({ navigationBarColor: 0xff000000 });
  }

  override onKeyboardVisibilityChange(visible: boolean): void {
    // Covers a keyboard that was put away without a tap on the page.
    if (!visible) this.closePanel();
  }

  private readonly closePanel = (): void => {
    // Unfocusing below can hide the keyboard, which leads back here through
    // onKeyboardVisibilityChange; with the flag already cleared, that second call ends at once.
    if (!this.isPanelOpen) return;
    this.setState(() => (this.isPanelOpen = false));
    this.sendPanel.state?.unfocus();
  };

  /** Nothing shows it again. */
  private readonly hideTitle = (): void => {
    // Moving a photo within the first 500 ms does not use up the title: it is still to come. Later
    // moves return here without another rebuild.
    if (!this.isTitleShown || this.isTitleHidden) return;
    this.setState(() => (this.isTitleHidden = true));
  };

  private readonly openPanel = (): void => {
    this.hideTitle();
    this.setState(() => (this.isPanelOpen = true));
    // Until it is built again, the field takes no focus; later an iPhone keeps its keyboard down.
    queueMicrotask(() => this.sendPanel.state?.focus());
    IMEventUtils.onTextMessageEvent("click");
  };

  /**
   * Serves both the yellow button and the chat button inside the text panel.
   */
  private readonly call = (): void => {
    void startVideoChatByCalling({ friendInfo: this.props.friendInfo, enterFrom: "match" });
  };

  private readonly send = (text: string): void => {
    // An empty text is dropped before the flag is set, so a real one can still follow.
    if (!text || this.isSent) return;
    this.isSent = true;
    IMEventUtils.onTextMessageEvent("send");
    QZToast.showToast("消息已发送");
    // The page goes at once and does not wait for the network; the outcome reaches the user as a
    // toast.
    this.context.route?.close();
    void sendMessage(this.props.friendInfo.userId, text);
  };

  protected build(): ReactNode {
    const { friendInfo } = this.props;
    const { padding } = this.context.screen;
    return (
      <Stack height="100%" color={dark} clip>
        <PhotoPager
          friendInfo={friendInfo}
          onPageChanged={this.updateUI}
          onMoved={this.hideTitle}
          onTap={this.closePanel}
        />
        <div className="match-shade" />
        <Box left={18} right={18} top={padding.top + 16}>
          <PhotoBrowseIndicator
            photoCount={friendInfo.pictures.length}
            currentIndex={friendInfo.pictureIndex}
          />
        </Box>
        <div className={this.titleClass}>
          <Image name="images/chat/text_like_each.png" height="100%" label="互相喜欢" />
        </div>
        <div className={this.isTitleShown ? "match-bottom shown" : "match-bottom"}>
          {this.buildButtons()}
          {this.buildLabelAndPanel()}
          <Box left={0} right={0} bottom={padding.bottom + 25} align="center">
            <Tap padding={10} onTap={() => this.context.route?.close()}>
              <Text size={14} color={white}>
                返回
              </Text>
            </Tap>
          </Box>
        </div>
      </Stack>
    );
  }

  /**
   * The hidden state keeps the "shown" class too, so the three values are "match-title",
   * "match-title shown" and "match-title shown hidden".
   */
  private get titleClass(): string {
    const state = this.isTitleHidden ? " shown hidden" : this.isTitleShown ? " shown" : "";
    return `match-title${state}`;
  }

  private buildButtons(): ReactNode {
    return (
      <Box left={34} right={34} bottom={this.padding.bottom + 97}>
        <Row width="100%" height={48} radius={12} color={0xfff5f6f7} clip>
          <Tap flex={1} height="100%" onTap={this.openPanel}>
            <Box height="100%" align="left" padding={{ left: 20 }}>
              <Text size={16} color={grey}>
                发消息
              </Text>
            </Box>
          </Tap>
          <CustomizedButton
            width={88}
            height={48}
            borderRadius={0}
            buttonColor={yellow}
            title="闪聊"
            titleStyle={{ size: 16, color: dark }}
            onTap={this.call}
          />
        </Row>
      </Box>
    );
  }

  private buildLabelAndPanel(): ReactNode {
    const { userId, nickName, type } = this.props.friendInfo;
    // Reads the height from the layout before this build; a panel that has grown since counts from
    // the next build on.
    const panelHeight = this.panelPlace.current?.offsetHeight ?? usualPanelHeight;
    // The buttons end 97 + 48 = 145 above the bottom inset, and without a keyboard the top of the
    // panel is put at that same height, so the name above it stays put whatever the panel's
    // height. With an inset of 34 and a panel of 60, bottom is 34 + 145 - 60 = 119; a keyboard of
    // 300 lifts it to 300.
    const bottom = Math.max(this.padding.bottom + 145 - panelHeight, this.keyboardHeight);
    // Placed in one of two ways below: bare for a user of type fake, otherwise wrapped in the
    // widget for that user's online status.
    const label = (
      <Text size={17} weight={QZFonts.medium} color={white} maxLines={1}>
        {nickName} 也喜欢了你
      </Text>
    );
    // The move takes as long as the keyboard's own, so that the panel travels along with it.
    return (
      <div
        className="match-panel"
        style={{ bottom, transitionDuration: `${getKeyboardDuration()}ms` }}
      >
        <Column width="100%">
          <Image name="images/chat/ic_like_each.png" width={20} />
          <Box height={5} />
          <Box padding={{ horizontal: 34 }}>
            {type === UserType.fake ? (
              label
            ) : (
              <OnlineStatusWidget userId={userId} verticalOffset={2.5}>
                {label}
              </OnlineStatusWidget>
            )}
          </Box>
          <Box height={16} />
          <div
            ref={this.panelPlace}
            className={this.isPanelOpen ? "match-send shown" : "match-send"}
            inert={!this.isPanelOpen}
          >
            <SendMsgPanel
              viewKey={this.sendPanel}
              onSubmitted={this.send}
              onChatClick={this.call}
            />
          </div>
        </Column>
      </div>
    );
  }
}

/** The page has gone by then: a failure shows over whatever is there. */
async function sendMessage(userId: string, text: string): Promise<void> {
  // A missing conversation and a refused message are thrown as errors, so that they end in the
  // same catch as a failed call: the reason goes to the log, the user gets one general toast.
  try {
    // The message needs the id of a conversation, so this has to finish first.
    const conversationId = await IMClient.createSingleConversation(userId);
    if (!conversationId) throw new Error("no conversation");
    if (!(await IMManager.instance.sendMessage(conversationId, { text }))) {
      throw new Error("refused");
    }
    // Comes after the sending, so that the list is refreshed with the message already in the
    // conversation.
    await ConversationListManager.instance.updateConversationData(conversationId);
  } catch (error) {
    void Alog.info("AsyncMatchSuccess_sendMessage", `exception: ${textOf(error)}`);
    QZToast.showToast("消息发送失败");
  }
}
