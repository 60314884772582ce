/*
 * Offers a form with three separate jobs: signing in, sending a text to a user id, and asking a
 * user to be a friend; a further button opens the list of conversations. The fields keep their own
 * text, which the handlers read through view keys at the time of a tap. Outcomes are told in
 * toasts.
 */
import type { ReactNode } from "react";
import { CommonPageRoute } from "@/common/component/common_route";
import { CustomizedAppBar } from "@/common/component/customized_app_bar";
import { CustomizedButton } from "@/common/component/customized_button";
import { QZToast } from "@/common/component/toast";
import { dark, grey, white } from "@/common/constant/colors";
import { FriendManager } from "@/im/manager/friend_manager";
import { IMManager } from "@/im/manager/im_manager";
import { IMClient } from "@/packages/zr_im/im_client";
import { pages } from "@/pages";
import { Box, Column, Row } from "@/toolkit/layout";
import { ScrollView } from "@/toolkit/scroll_view";
import { State, ViewKey } from "@/toolkit/state";
import { Text } from "@/toolkit/text";
import { TextField } from "@/toolkit/text_field";

/**
 * The fallback applies only where the variable is not set at all; one set to an empty text leaves
 * the field empty.
 */
const testUser: string = import.meta.env.VITE_IM_TEST_USER ?? "10002";

/** For testers: drives the messenger by hand. */
export class IMMockPage extends State {
  private readonly receiver = new ViewKey<TextField>();
  private readonly content = new ViewKey<TextField>();
  private readonly friend = new ViewKey<TextField>();

  private async signIn(): Promise<void> {
    // A rejected login counts as a failed one, so the toast comes in both cases.
    const isDone = await IMManager.instance.login().catch(() => false);
    QZToast.showToast(`IM登录${isDone ? "成功" : "失败"}`);
  }

  private async send(): Promise<void> {
    const receiver = textIn(this.receiver);
    // Anything but digits, an empty field included, ends here before a conversation is created.
    if (!isNumber(receiver)) return;
    // The message needs a conversation to go into, so this one comes first; without it nothing is
    // sent and no toast shows.
    const chat = await IMClient.createSingleConversation(receiver).catch(() => null);
    if (!chat) return;
    // The content is read after the wait above, so an edit made in the meantime still goes out,
    // while the receiver was fixed at the tap.
    const sending = IMManager.instance.sendMessage(chat, { text: textIn(this.content) });
    const isSent = await sending.catch(() => false);
    QZToast.showToast(`消息发送${isSent ? "成功" : "失败"}`);
  }

  private async addFriend(): Promise<void> {
    const userId = textIn(this.friend);
    if (!isNumber(userId)) return QZToast.showToast("请输入数字");
    // A text in the answer is shown as it is; an empty or missing one means the request went out.
    QZToast.showToast((await FriendManager.instance.requestToAddFriend(userId)) || "请求已发送");
  }

  protected build(): ReactNode {
    const openList = () => {
      const route = new CommonPageRoute({ page: pages.IMMockConversationList({}) });
      void this.context.navigator.push(route);
    };
    return (
      <Column height="100%" cross="stretch" color={white}>
        <CustomizedAppBar context={this.context} title="IM调试" />
        <ScrollView flex={1} padding={15}>
          <Button title="IM登录" onTap={() => void this.signIn()} />
          <Field viewKey={this.receiver} label="接收者ID: " placeholder="请输入接收者ID" />
          <Field viewKey={this.content} label="发送内容: " placeholder="请输入发送内容" />
          <Button title="发送消息" onTap={() => void this.send()} />
          <Box height={15} />
          <Button title="会话列表" onTap={openList} />
          <Field
            viewKey={this.friend}
            label="用户ID: "
            placeholder="请输入用户ID"
            keyboard="number"
            initialText={testUser}
          />
          <Button title="添加好友" onTap={() => void this.addFriend()} />
        </ScrollView>
      </Column>
    );
  }
}

/**
 * Before its field is on screen a key has no state; the empty text given then fails isNumber.
 */
const textIn = ({ state }: ViewKey<TextField>) => state?.text.trim() ?? "";
/**
 * Both ends are anchored: "10002" passes, while "", "12a", "-1" and "1.5" do not. The id stays a
 * string, so a long one loses no digits.
 */
const isNumber = (text: string) => /^\d+$/.test(text);

function Button({ title, onTap }: { title: string; onTap: () => void }) {
  const titleStyle = { size: 16, weight: 500, color: white };
  return <CustomizedButton height={50} title={title} titleStyle={titleStyle} onTap={onTap} />;
}

interface FieldProps {
  viewKey: ViewKey<TextField>;
  label: string;
  placeholder: string;
  keyboard?: "text" | "number";
  initialText?: string;
}

/**
 * What is left after viewKey and label goes to the TextField unchanged, so an optional prop added
 * to FieldProps reaches it without a change here.
 */
function Field({ viewKey, label, ...field }: FieldProps) {
  return (
    <Row>
      <Text size={14} color={dark}>
        {label}
      </Text>
      <Box flex={1} margin={15} padding={8} radius={3} border={{ width: 1, color: grey }}>
        <TextField viewKey={viewKey} placeholderColor={grey} {...field} />
      </Box>
    </Row>
  );
}
