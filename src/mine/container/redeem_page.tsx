/*
 * Takes a code, redeems it and makes way for what it has given. A tap runs through tapRedeem,
 * which guards against a second one and asks for a login, then redeem, which sends the code and
 * shows the outcome, and after a success leaveFor, which opens the course or the list of courses a
 * second later. `isRedeeming` spans this whole path and is released only if the page stays.
 */
import type { ReactNode } from "react";
import { CommonPageRoute } from "@/common/component/common_route";
import { CustomizedAppBar } from "@/common/component/customized_app_bar";
import { CustomizedButton } from "@/common/component/customized_button";
import { SafeState } from "@/common/component/safe_state";
import { QZToast } from "@/common/component/toast";
import { dark, grey, yellow } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { onQZEvent } from "@/common/util/applog";
import { watchLearner } from "@/common/util/learner";
import { checkAccountIsBlocked } from "@/common/util/login_guards";
import { tryLogin } from "@/common/util/push_page_route";
import { gotoCourseDetailPage } from "@/course/util/tools";
import { masked, redeem } from "@/mine/util/redeem_http_util";
import { pages } from "@/pages";
import { Image } from "@/toolkit/image";
import { asText } from "@/toolkit/json";
import { Box, Column, Row } from "@/toolkit/layout";
import { ViewKey } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { TextField } from "@/toolkit/text_field";
import { Timer } from "@/toolkit/timer";

interface RedeemPageArgs {
  redeemCode?: string;
  /** The course of that code, for the statistics. */
  courseId?: string;
  courseName?: string;
  enterFrom: string;
}

/**
 * Four groups of four characters and three hyphens: 16 + 3 = 19.
 */
const codeLength = 19;

/** Where a code becomes a course. */
export class RedeemPage extends SafeState<RedeemPageArgs> {
  private readonly field = new ViewKey<TextField>();
  /**
   * Follows the field. A code handed over by the opener is there from the start and can be
   * redeemed without typing.
   */
  private text = this.props.redeemCode ?? "";
  private failure = "";
  /** From the tap on the button until it has failed, or the page has made way for the course. */
  private isRedeeming = false;

  private get canRedeem(): boolean {
    return this.text.length === codeLength && !this.isRedeeming;
  }

  protected override initState(): void {
    super.initState();
    const { courseId = "", courseName = "", redeemCode = "", enterFrom } = this.props;
    onQZEvent("redeem_page_show", {
      extMap: {
        course_id: courseId,
        course_name: courseName,
        redeem: masked(redeemCode),
        enter_from: enterFrom,
      },
    });
  }

  /**
   * The course in the props belongs to the code that came with it. If the learner has typed
   * another code, the course is reported as empty instead of being credited to the wrong one.
   */
  private report(code: string, result: string): void {
    const { redeemCode, courseId = "", courseName = "", enterFrom } = this.props;
    const isGiven = code === redeemCode;
    onQZEvent("redeem_result", {
      extMap: {
        course_id: isGiven ? courseId : "",
        course_name: isGiven ? courseName : "",
        enter_from: enterFrom,
        redeem: masked(code),
        result,
      },
    });
  }

  private async tapRedeem(): Promise<void> {
    if (!this.canRedeem || checkAccountIsBlocked()) return;
    // Set before the first await, so a second quick tap finds canRedeem false.
    this.setState(() => {
      this.failure = "";
      this.isRedeeming = true;
    });
    this.field.state?.blur();
    // The code is sent only after the login has succeeded. If either part gives false, the button
    // is released again.
    const isLeaving = (await tryLogin("redeem_page")) && (await this.redeem());
    if (!isLeaving) this.setState(() => (this.isRedeeming = false));
  }

  /** Answers whether the page makes way for what the code has given. */
  private async redeem(): Promise<boolean> {
    const code = this.text.trim();
    // Taken before the request, to tell afterwards whether the same learner is still signed in.
    const isHere = watchLearner();
    const hideHud = QZToast.showProgressHud("兑换中");
    const outcome = await redeem(code, this.props.enterFrom);
    // Ends only the display that this request has started, not one shown by something else since.
    hideHud();
    this.report(code, outcome.failure?.errorType ?? "success");
    // The outcome is in the statistics by now, but whoever is signed in instead must not see it.
    if (!isHere()) return false;
    if (outcome.failure) {
      const { msg } = outcome.failure;
      // The message belongs under the field. If the page has been left, a toast carries it
      // instead.
      if (this.mounted) this.setState(() => (this.failure = msg));
      else QZToast.showToast(msg);
      return false;
    }
    const { success_msg: message, course_id: courseId } = outcome.data;
    // An empty or missing message from the service falls back to the fixed text.
    QZToast.showToast(asText(message) || "兑换成功", { duration: 800 });
    // Without an id or a list there is nowhere to go. The success has been shown, and the page
    // stays and can be used again.
    if (typeof courseId !== "string" && !Array.isArray(courseId)) return false;
    this.leaveFor(courseId);
    return true;
  }

  /**
   * Waits a second, a little longer than the 800 ms of the toast, and starts over while another
   * page lies on top. If the records are open at 1000 ms and closed at 2500 ms, the page makes way
   * at 3000 ms.
   */
  private leaveFor(courseId: string | unknown[]): void {
    this.own(
      Timer.once(1000, () => {
        // Who looks at the records meanwhile is taken along when she comes back.
        if (!this.context.route?.isCurrent) return this.leaveFor(courseId);
        // A single id closes this page and opens the course. A list has no single target, so the
        // page is replaced by the owned courses. In both cases going back does not lead to the
        // used code.
        if (typeof courseId === "string") {
          this.context.route.close();
          void gotoCourseDetailPage(courseId, { enterFrom: "redeem_page" });
        } else {
          const page = pages.PurchasedCoursePage({});
          void this.context.navigator.replace(new CommonPageRoute({ page }));
        }
      }),
    );
  }

  protected build(): ReactNode {
    const { canRedeem } = this;
    // A tap beside the field takes its focus away. Taps on the field are kept from reaching that
    // handler, or it would lose the focus at once.
    return (
      <Column height="100%" cross="stretch" color={0xffffffff}>
        <CustomizedAppBar context={this.context} title="兑换课程" />
        <div style={{ flex: 1 }} onClick={() => this.field.state?.blur()}>
          <Box padding={15}>
            <div onClick={(event) => event.stopPropagation()}>
              <Box radius={3} border={{ width: 0.5, color: 0xffd1d1d1 }} padding={15}>
                <TextField
                  viewKey={this.field}
                  initialText={this.text}
                  placeholder="请输入兑换码"
                  placeholderColor={grey}
                  size={15}
                  color={dark}
                  maxLength={codeLength}
                  autofocus
                  onChanged={(text) =>
                    this.setState(() => {
                      // A message about the old code no longer fits the changed text, so both
                      // change in one step.
                      this.text = text;
                      this.failure = "";
                    })
                  }
                />
              </Box>
            </div>
            <Box height={17} margin={{ top: 9, bottom: 27 }}>
              <Text size={12} color={0xffe82424}>
                {this.failure}
              </Text>
            </Box>
            <CustomizedButton
              buttonColor={yellow}
              title="立即兑换"
              titleStyle={{ size: 16, weight: QZFonts.medium, color: canRedeem ? dark : grey }}
              enable={canRedeem}
              onTap={() => void this.tapRedeem()}
            />
            <Row main="center" padding={{ top: 30 }}>
              <Tap onTap={() => this.openRecords()}>
                <Row gap={4}>
                  <Text size={12} color={grey}>
                    查看兑换记录
                  </Text>
                  <Image name="images/ic_arrow_next.png" width={6} height={11} />
                </Row>
              </Tap>
            </Row>
          </Box>
        </div>
      </Column>
    );
  }

  /**
   * Pushes the records on top and leaves this page alive beneath them, so a pending leaveFor keeps
   * running.
   */
  private openRecords(): void {
    const page = pages.RedeemRecordPage({});
    void this.context.navigator.push(new CommonPageRoute({ page }));
  }
}
