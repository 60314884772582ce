import type { ReactNode } from "react";
import { ReportTagList } from "@/chat/component/report_tag_list";
import { currentCall } from "@/chat/manager/current_call";
import { forgetAnswer } from "@/chat/util/awaited_answers";
import { report } from "@/chat/util/study_api";
import { AttachedImages } from "@/common/component/attached_images";
import { CustomizedAppBar } from "@/common/component/customized_app_bar";
import { SimpleButton } from "@/common/component/customized_button";
import { SafeState } from "@/common/component/safe_state";
import { QZToast } from "@/common/component/toast";
import { grey, white } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { ConfigManager } from "@/common/manager/config_manager";
import { isNetworkAvailable } from "@/common/plugin/reachability_plugin";
import { Draft } from "@/common/util/draft";
import { uploadImage } from "@/common/util/image_uploader";
import { watchLearner } from "@/common/util/learner";
import { sendUntilAnswered } from "@/common/util/send_until_answered";
import { FriendManager } from "@/im/manager/friend_manager";
import { IMEventUtils } from "@/im/util/im_event_utils";
import { Box, Column, Stack } from "@/toolkit/layout";
import { ScrollView } from "@/toolkit/scroll_view";
import { ViewKey } from "@/toolkit/state";
import { Text } from "@/toolkit/text";
import { TextField } from "@/toolkit/text_field";
import { Timer } from "@/toolkit/timer";

interface ReportPageProps {
  uid: string;
  /** Of the call in which somebody is reported. */
  roomId?: string | undefined;
  enterFrom: string;
}

const inset = 15;
const maxLength = 200;
/** What the service refuses looks like what got lost. */
const mostBlocks = 10;
const blockingReasons = new Set(["色情低俗", "辱骂谩骂", "政治敏感", "诈骗欺诈"]);

/** Reports somebody to the service. */
export class ReportPage extends SafeState<ReportPageProps> {
  private readonly field = new ViewKey<TextField>();
  private readonly draft = new Draft(`report_draft/${this.props.uid}`);
  private readonly reasons = ConfigManager.instance.reportReasons();
  private reason = this.reasons[0] ?? "";
  private images: readonly string[] = [];
  private length = 0;
  private isSubmitting = false;
  /** Sent again as it was, it is known by its id: only its answer may have been lost. */
  private last = { content: "", id: "" };

  protected override initState(): void {
    super.initState();
    void this.draft.restore(this.field);
  }

  private readonly submit = async (): Promise<void> => {
    if (this.isSubmitting) return;
    this.isSubmitting = true;
    this.field.state?.blur();
    const dismissHud = QZToast.showProgressHud("提交中");
    const isHere = watchLearner();
    const failure = await this.send(isHere);
    dismissHud();
    if (!isHere()) return;
    if (failure !== undefined) {
      this.isSubmitting = false;
      return QZToast.showToast(failure);
    }
    this.draft.keep("");
    const { uid, enterFrom } = this.props;
    forgetAnswer(uid);
    const { value: call } = currentCall;
    if (call?.askedFriend === uid) call.askedFriend = undefined;
    QZToast.showToast("举报成功");
    IMEventUtils.onMoreActionEvent({ enterFrom, type: "tip_off", action: "delete" });
    this.own(Timer.once(QZToast.middleShowDuration, () => this.context.route?.close()));
    if (!blockingReasons.has(this.reason)) return;
    const block = async () => ((await FriendManager.instance.blockFriend(uid)) ? { code: 0 } : "");
    let tries = 1;
    void sendUntilAnswered(
      block,
      () => isHere() && (!isNetworkAvailable() || tries++ < mostBlocks),
    );
  };

  /** Answers why it failed. Nothing is sent in the name of another learner. */
  private async send(isHere: () => boolean): Promise<string | undefined> {
    const urls: string[] = [];
    for (const path of this.images) {
      const { url, msg } = await uploadImage(path, { isLarge: true });
      if (msg || !url || !isHere()) return "图片上传失败，请重试";
      urls.push(url);
    }
    const { uid: userId, roomId, enterFrom } = this.props;
    const description = (this.field.state?.text ?? "").trim();
    const content = JSON.stringify([this.reason, description, this.images]);
    if (content !== this.last.content) this.last = { content, id: crypto.randomUUID() };
    const reported = {
      id: this.last.id,
      userId,
      roomId,
      reasons: [this.reason],
      description,
      urls,
      reportType: enterFrom === "video_chat" ? 1 : 0,
    };
    return (await report(reported)) === null ? undefined : "网络错误，请重试";
  }

  private readonly change = (text: string): void => {
    this.draft.keep(text);
    this.setState(() => (this.length = text.length));
  };

  protected build(): ReactNode {
    const { width, keyboardHeight } = this.context.screen;
    const submit = (
      <SimpleButton minWidth={64} onPressed={() => void this.submit()}>
        <Text size={15}>提交</Text>
      </SimpleButton>
    );
    return (
      <Column height="100%" cross="stretch" color={white} padding={{ bottom: keyboardHeight }}>
        <CustomizedAppBar context={this.context} title="举报" actions={submit} />
        <div style={{ flex: 1, minHeight: 0 }} onClick={() => this.field.state?.blur()}>
          <ScrollView height="100%">
            <Column cross="start" padding={{ horizontal: inset, top: 20, bottom: 20 }}>
              <ReportTagList
                width={width - 2 * inset}
                tags={this.reasons}
                callback={(reason) => (this.reason = reason)}
              />
              <Box height={32} />
              <Text size={24} weight={QZFonts.medium}>
                举报理由
              </Text>
              <Box height={12} />
              {this.buildTextArea()}
              <AttachedImages
                images={this.images}
                onChanged={(images) => this.setState(() => (this.images = images))}
              />
              <Box height={8} />
              <Text size={14} color={grey}>
                上传违规截图，最多可上传3张
              </Text>
            </Column>
          </ScrollView>
        </div>
      </Column>
    );
  }

  private buildTextArea(): ReactNode {
    return (
      <div
        style={{ width: "100%" }}
        onClick={(event) => {
          event.stopPropagation();
          this.field.state?.focus();
        }}
      >
        <Stack height={160} padding={inset} radius={4} color={0xfff7f7f7}>
          <TextField
            viewKey={this.field}
            label="举报理由"
            placeholder="请描述你要举报的问题"
            size={17}
            maxLines={5}
            maxLength={maxLength}
            onChanged={this.change}
          />
          <Box right={12} bottom={12}>
            <Text size={14} color={grey}>
              {this.length}/{maxLength}
            </Text>
          </Box>
        </Stack>
      </div>
    );
  }
}
