/*
 * Lets the learner write a message, add pictures and send both. Each change of the text goes into
 * the draft, which fills the field again when the page is next opened; the pictures live just as
 * long as the page. A submission locks the page and hands everything to FeedbackManager, which
 * answers null or a text to show. Success empties the draft and puts the conversation in this
 * page's place, while a failure leaves text and pictures as they are.
 */
import type { MouseEvent, ReactNode } from "react";
import { AttachedImages } from "@/common/component/attached_images";
import { CommonPageRoute } from "@/common/component/common_route";
import { CustomizedAppBar } from "@/common/component/customized_app_bar";
import { SimpleButton } from "@/common/component/customized_button";
import { SafeState } from "@/common/component/safe_state";
import { QZToast } from "@/common/component/toast";
import { grey } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { asset, Images } from "@/common/constant/images";
import { onQZEvent } from "@/common/util/applog";
import { Draft } from "@/common/util/draft";
import { watchLearner } from "@/common/util/learner";
import {
  feedbackErrorLog,
  feedbackInfoLog,
  FeedbackManager,
} from "@/mine/manager/feedback_manager";
import { uploadLogOfDay } from "@/mine/util/upload_log";
import { pages } from "@/pages";
import { Box, Column, Row } from "@/toolkit/layout";
import { PopScope } from "@/toolkit/route_view";
import { ScrollView } from "@/toolkit/scroll_view";
import { ViewKey } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { TextField } from "@/toolkit/text_field";
import { wait } from "@/toolkit/timer";

const inset = 15;
const pale = 0xfff6f6f6;

/** Where the learner tells the makers something. */
export class WriteFeedbackPage extends SafeState {
  private readonly field = new ViewKey<TextField>();
  private readonly draft = new Draft("feedback_draft");
  /**
   * Replaced as a whole by AttachedImages' onChanged, never changed in place, so a submission
   * under way keeps the list it was given.
   */
  private images: readonly string[] = [];
  /**
   * Stops a second submission and, through the PopScope in build, keeps the page from being popped
   * meanwhile.
   */
  private isSubmitting = false;

  protected override initState(): void {
    super.initState();
    onQZEvent("feedback");
    // Not awaited: the page shows at once, and the kept text follows.
    void this.draft.restore(this.field);
  }

  private async submit(): Promise<void> {
    if (this.isSubmitting) return;
    const text = this.field.state?.text ?? "";
    if (text.length < 2) {
      QZToast.showToast("反馈内容不少于两个字");
      return;
    }
    this.setState(() => (this.isSubmitting = true));
    feedbackInfoLog("提交反馈");
    this.field.state?.blur();
    const dismissHud = QZToast.showProgressHud("提交中");
    // Runs beside the message, which neither waits for the log nor learns how its upload ended.
    void uploadLogOfDay("反馈日志上传");
    // Taken before the pause, so that a change of learner during it counts as well. The manager
    // asks the same watch before the uploads and again before the message.
    const isHere = watchLearner();
    await wait(1000);
    const content = text.trim();
    const failure = await FeedbackManager.postFeedbackMessage(content, "", this.images, isHere);
    // Comes before the check of the learner, so that the page is released whichever way this ends.
    this.setState(() => (this.isSubmitting = false));
    // For another learner just the progress sign goes away: she gets no toast, and the draft is
    // not emptied.
    if (!isHere()) return dismissHud();
    // A failed message stays in the draft, so it survives even if the page is closed before the
    // next try.
    if (failure === null) this.draft.keep("");
    const message = failure ?? "提交成功";
    QZToast.showToast(message);
    feedbackInfoLog(`提交反馈: ${message}`);
    if (failure === null && this.mounted) this.showHistory();
  }

  /** The field is only as high as its text, but its whole box takes taps. */
  private focus(event: MouseEvent): void {
    // The area around the box blurs the field on a tap. Without this the same click would go on to
    // it and undo the focus.
    event.stopPropagation();
    this.field.state?.focus();
  }

  private showHistory(): void {
    const { navigator, route } = this.context;
    // A link may have opened another page over this one.
    if (!route?.isCurrent) return route?.close();
    const page = pages.FeedbackHistoryPage({});
    // Replacing instead of pushing means that going back from the conversation does not lead to a
    // form already sent.
    void navigator.replace(new CommonPageRoute({ page }));
  }

  protected build(): ReactNode {
    // Used as bottom padding, so that the content ends above the keyboard.
    const { keyboardHeight } = this.context.screen;
    const submit = (
      <SimpleButton minWidth={64} onPressed={() => void this.submit()}>
        <Text size={15}>提交</Text>
      </SimpleButton>
    );
    // The draft's keep is handed over without its object, so it must work when called on its own.
    return (
      <Column height="100%" cross="stretch" color={0xffffffff} padding={{ bottom: keyboardHeight }}>
        {/* A message that fails is still there to be sent again. */}
        {this.isSubmitting && <PopScope onPop={() => false} />}
        <CustomizedAppBar context={this.context} title="反馈" actions={submit} />
        <div style={{ flex: 1, minHeight: 0 }} onClick={() => this.field.state?.blur()}>
          <ScrollView height="100%">
            <Box padding={{ horizontal: inset, vertical: 16 }}>
              <Text size={24} weight={QZFonts.medium}>
                意见反馈
              </Text>
            </Box>
            <div onClick={(event) => this.focus(event)}>
              <Box height={160} margin={{ horizontal: inset }} padding={12} radius={4} color={pale}>
                <TextField
                  viewKey={this.field}
                  label="反馈内容"
                  placeholder="您提供的问题截图将有助于解决问题"
                  size={15}
                  maxLines={6}
                  autofocus
                  onChanged={this.draft.keep}
                />
              </Box>
            </div>
            <Box padding={{ left: inset }}>
              <AttachedImages
                images={this.images}
                onChanged={(images) => this.setState(() => (this.images = images))}
                log={feedbackInfoLog}
                logError={feedbackErrorLog}
              />
            </Box>
            <Row main="between" padding={{ horizontal: inset, vertical: 16 }}>
              <Text size={13} color={grey}>
                最多可上传3张图片
              </Text>
              <Tap onTap={() => this.openHistory()}>
                <Row gap={6}>
                  <Text size={13} color={grey}>
                    查看反馈历史
                  </Text>
                  {asset(Images.arrowNextIcon)}
                </Row>
              </Tap>
            </Row>
          </ScrollView>
        </div>
      </Column>
    );
  }

  /**
   * Pushes the conversation on top, so that the text and pictures of an unsent message are still
   * here on return; showHistory replaces the page instead.
   */
  private openHistory(): void {
    const page = pages.FeedbackHistoryPage({ feedbackEditing: true });
    void this.context.navigator.push(new CommonPageRoute({ page }));
  }
}
