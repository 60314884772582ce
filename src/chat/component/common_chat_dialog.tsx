/*
 * Builds the popup that tells of a message or a request, and shows it through the common dialog
 * queue from the home context. An answer follows one of three paths: the first two buttons, the
 * close button, or the third, plain button. The first two paths mark certain messages as read and
 * report an event, and all three close the route before the caller's handler runs. The back
 * gesture is led into one of these paths, so it cannot skip them.
 */
import { MessageType } from "@/channels/service/messages";
import { reportPopupWindowEvent } from "@/chat/util/call_api";
import { ChatDialogEventUtils } from "@/chat/util/chat_dialog_event_utils";
import { turnAway } from "@/chat/util/turned_away";
import { CustomizedButton } from "@/common/component/customized_button";
import { QZCircleAvatar } from "@/common/component/qz_circle_avatar";
import { dark, yellow } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { defaultAvatarUrl } from "@/common/model/user";
import { showCommonDialog } from "@/common/util/dialog_queue";
import { homeKey } from "@/common/util/home_key";
import type { ShowOwner } from "@/common/util/show_owner";
import { ConversationListManager } from "@/im/manager/conversation_list_manager";
import { Alog } from "@/packages/zr_alog/alog";
import type { Message } from "@/packages/zr_im/model/im_message";
import { withOpacity } from "@/toolkit/color";
import { Image } from "@/toolkit/image";
import { Box, Column, Row, Stack } from "@/toolkit/layout";
import { PopScope } from "@/toolkit/route_view";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { useViewContext } from "@/toolkit/view_context";

interface CommonChatDialogProps {
  avatar?: string | undefined;
  name?: string | undefined;
  info?: string | undefined;
  /** Up to three. */
  buttonsText?: readonly string[] | undefined;
  /** Run after the popup has closed, each for the button at its place. */
  onButtonsClick?: readonly ((() => void) | undefined)[];
  onCloseButtonClick?: (() => void) | undefined;
  /** What the popup stands for, or at least its type. */
  message?: Message | undefined;
  msgType?: number | undefined;
  closeButtonVisible?: boolean;
}

const buttonGrey = 0xffeaeaea;
const lineGrey = 0xffd1d1d1;
/**
 * Each ring is centred in the 154 square by an offset of (154 - size) / 2, which gives 0, 12 and
 * 21. The avatar, 106 wide, sits at 24 for the same reason. A new outer size must be changed in
 * Avatar too.
 */
const rings = [
  { size: 154, opacity: 0.2, width: 1 },
  { size: 130, opacity: 0.4, width: 1 },
  { size: 112, opacity: 0.6, width: 4 },
];

/**
 * Messages of these types count as read once the learner answers or closes the popup; other types
 * keep their unread state here. The set accepts undefined so that a missing type can be looked up,
 * which gives false.
 */
const readByAnswer = new Set<number | undefined>([
  MessageType.chatInvitation,
  MessageType.friendRequest,
  MessageType.mutualLike,
  MessageType.friendAccepted,
]);

/** Settled once it has closed. `forceShow` shows it over whatever is up. */
export async function showChatPopup(
  props: CommonChatDialogProps,
  options: { forceShow?: boolean; owner?: ShowOwner | undefined } = {},
): Promise<void> {
  const child = <CommonChatDialog {...props} />;
  // The home context spares callers from passing one of their own. Options are spread after these
  // values below, so forceShow and owner travel along unchanged.
  const dialog = { context: homeKey.context, child, barrierDismissible: false };
  await showCommonDialog({ ...dialog, ...options });
}

/** Somebody wants something, or tells something. */
export function CommonChatDialog(props: CommonChatDialogProps) {
  const { avatar = defaultAvatarUrl, name, info, buttonsText = [], onButtonsClick = [] } = props;
  const { onCloseButtonClick, message, closeButtonVisible = true } = props;
  const { route } = useViewContext();
  // A message decides the type by itself; msgType counts only when there is no message.
  const type = message ? message.msgType : props.msgType;

  // Reached with index 0 or 1 only, because the third text has its own handler. A single button
  // therefore reports as the first one.
  const choose = (index: number) => {
    markAsRead(message);
    if (index === 0) ChatDialogEventUtils.onFirstButtonClick(type);
    else ChatDialogEventUtils.onSecondButtonClick(type);
    // The route closes before the handler runs, so a page or popup opened by the handler comes
    // after this one. A button without a handler just closes.
    route?.close();
    onButtonsClick[index]?.();
  };
  const close = () => {
    markAsRead(message);
    ChatDialogEventUtils.onClose(type);
    // Needs the message itself, whereas the report below goes by type and is also sent when only
    // msgType was given.
    if (message) turnAway(message);
    if (type === MessageType.chatInvitation) reportPopupWindowEvent(false);
    route?.close();
    onCloseButtonClick?.();
  };

  // Leaves out the read mark and the events: it closes the popup and runs the third handler, if
  // there is one.
  const refuse = () => {
    route?.close();
    onButtonsClick[2]?.();
  };

  /** The service must hear of that as well. */
  const goBack = () => {
    // With a close button, back means the same as that button. Without one, it stands for the
    // third button, and merely closes when no third handler was given.
    if (closeButtonVisible) close();
    else refuse();
    // The route has been closed above already; true would let PopScope go on with the same pop.
    return false;
  };

  return (
    <div className="place-center">
      <PopScope onPop={goBack} />
      <Column
        width={300}
        maxHeight="85%"
        radius={12}
        color={0xffffffff}
        padding={{ top: 14, horizontal: 20, bottom: buttonsText.length === 3 ? 8 : 24 }}
      >
        <Avatar url={avatar} />
        <Box height={32} />
        <Text size={18} weight={QZFonts.medium} color={dark} align="center" maxLines={2}>
          {name}
        </Text>
        <Box height={16} />
        <div className="scroll-view" style={{ flexShrink: 1 }}>
          <Text size={16} weight={400} color={dark} align="center">
            {info}
          </Text>
        </div>
        <Box height={36} />
        <Buttons texts={buttonsText} onTap={choose} onPlainTap={refuse} />
        {closeButtonVisible && (
          <Box top={0} right={0}>
            <Tap width={38} height={38} label="关闭" onTap={close}>
              <Box height={38} align="center" opacity={0.8}>
                <Image
                  name="images/ic_title_bar_close.png"
                  width={12}
                  height={12}
                  tint={0xff939393}
                />
              </Box>
            </Tap>
          </Box>
        )}
      </Column>
    </div>
  );
}

function markAsRead(message: Message | undefined): void {
  // Popups without a message, and types outside the set, end here without touching the
  // conversation list.
  if (!message || !readByAnswer.has(message.msgType)) return;
  ConversationListManager.instance.markMessageAsRead(message);
  void Alog.info("chat dialog", `标记已读，弹窗类型：${message.msgType}, id:${message.msgId}`);
}

function Avatar({ url }: { url: string }) {
  return (
    <Stack width={154} height={154}>
      {rings.map(({ size, opacity, width }) => (
        <Box
          key={size}
          left={(154 - size) / 2}
          top={(154 - size) / 2}
          width={size}
          height={size}
          radius={size / 2}
          border={{ width, color: withOpacity(lineGrey, opacity) }}
        />
      ))}
      <Box left={24} top={24}>
        <QZCircleAvatar radius={53} avatarUrl={url} />
      </Box>
    </Stack>
  );
}

interface ButtonsProps {
  texts: readonly string[];
  onTap: (index: number) => void;
  /** Of the plain text below two buttons. */
  onPlainTap: () => void;
}

/**
 * The yellow button changes place with the count: it is the first of one or three, but the second
 * of two. Indexes follow the order of the texts, so callers must line up their handlers with that
 * order and not with the colour.
 */
function Buttons({ texts, onTap, onPlainTap }: ButtonsProps) {
  const build = (index: number, buttonColor: number) => (
    <CustomizedButton
      height={48}
      borderRadius={24}
      buttonColor={buttonColor}
      title={texts[index]}
      titleStyle={{ color: dark, size: 16, weight: QZFonts.medium }}
      onTap={() => onTap(index)}
    />
  );
  if (texts.length === 1) return build(0, yellow);
  if (texts.length === 2) {
    return (
      <Row width="100%" gap={12}>
        <Box flex={1}>{build(0, buttonGrey)}</Box>
        <Box flex={1}>{build(1, yellow)}</Box>
      </Row>
    );
  }
  // No texts, or more than three, give no buttons at all.
  if (texts.length !== 3) return null;
  return (
    <Column width="100%">
      {build(0, yellow)}
      <Box height={12} />
      {build(1, buttonGrey)}
      <Box height={8} />
      <Tap width="100%" onTap={onPlainTap}>
        <Box height={38} align="center">
          <Text size={16} color={dark}>
            {texts[2]}
          </Text>
        </Box>
      </Tap>
    </Column>
  );
}
