/*
 * Leads the learner through a row of steps in a locked pager and sends the answers together at the
 * end. decideSteps chooses the steps and fills in what is known from drafts and from the account.
 * From then on changes pass through answer, which updates the state and the draft together. goOn
 * checks a step and then moves on or submits, while goBack moves the other way and asks before the
 * page is given up. While isSending is set, neither a second submission nor going back is
 * possible.
 */
import type { ReactNode } from "react";
import { CustomTimePicker } from "@/chat/component/custom_time_picker";
import { CustomizedAppBar } from "@/common/component/customized_app_bar";
import { CustomizedButton } from "@/common/component/customized_button";
import { CustomizedDialog, type CustomizedDialogProps } from "@/common/component/customized_dialog";
import { CustomProgressSegment } from "@/common/component/progress_bar";
import { SafeState } from "@/common/component/safe_state";
import { QZToast } from "@/common/component/toast";
import { notSignedIn, type ProfileChanges } from "@/common/manager/account_profile";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { Gender, genderString } from "@/common/model/user";
import { onQZEvent } from "@/common/util/applog";
import { showCommonDialog, showPopup } from "@/common/util/dialog_queue";
import { pickerImage } from "@/common/util/image_picker_util";
import { uploadImage } from "@/common/util/image_uploader";
import { watchLearner } from "@/common/util/learner";
import { isInvalidNickname } from "@/common/util/tools";
import { PhotoStep } from "@/mine/component/supplement_photo_step";
import {
  BirthdayStep,
  GenderStep,
  NicknameStep,
  shortNickname,
} from "@/mine/component/supplement_steps";
import { lacks, type SupplementStep } from "@/mine/model/profile_supplement_config";
import {
  supplementConfigFactory,
  type SupplementOccasion,
} from "@/mine/util/profile_supplement_util";
import { type SupplementAnswers, SupplementDrafts } from "@/mine/util/supplement_drafts";
import { fileUrl } from "@/packages/zr_image/advanced_image_provider";
import { afterFrame } from "@/toolkit/frame";
import { Box, Column } from "@/toolkit/layout";
import { Pager } from "@/toolkit/pager";
import { PopScope } from "@/toolkit/route_view";
import { ScrollView } from "@/toolkit/scroll_view";
import { ViewKey } from "@/toolkit/state";
import type { TextField } from "@/toolkit/text_field";
import { Timer } from "@/toolkit/timer";

/**
 * Entries outside this list are reported as "others", so a new entry has to be added here to show
 * up under its own name.
 */
const reportedEntries = ["video_chat", "video_chat_invite_link", "spoken_English"];

const requests: Record<SupplementStep, string> = {
  birthday: "请先填写生日",
  nickname: "请先填写昵称",
  gender: "请先选择性别",
  photo: "请选择头像",
};

/** Asks step by step for what the learner's profile lacks. Closed with true once it is sent. */
export class ProfileSupplementPage extends SafeState<SupplementOccasion> {
  /**
   * The user as of the creation of the page. Both the choice of steps and the comparison in
   * changes refer to this same object.
   */
  private readonly user = UserAccountManager.instance.user;
  private readonly pager = new ViewKey<Pager>();
  private readonly nicknameField = new ViewKey<TextField>();
  /**
   * Empty until decideSteps has finished. Until then the pager has no pages and the app bar shows
   * neither title nor progress.
   */
  private steps: readonly SupplementStep[] = [];
  private current = 0;
  private answers: SupplementAnswers = {};
  private drafts: SupplementDrafts | undefined;
  private isGenderConfirmed = false;
  private isSending = false;

  protected override initState(): void {
    super.initState();
    this.report("add_profile");
    void this.decideSteps();
  }

  private report(event: string, details: object = {}): void {
    const { enterFrom } = this.props;
    const source = reportedEntries.includes(enterFrom) ? enterFrom : "others";
    onQZEvent(event, { extMap: { enter_from: source, ...details } });
  }

  private reportResult(result: "success" | "fail"): void {
    this.report("add_profile_result", { result });
  }

  private async decideSteps(): Promise<void> {
    const { user } = this;
    const config = await supplementConfigFactory(this.props);
    // The default avatar counts as a missing photo, even if lacks does not report the step.
    const steps = config.steps.filter(
      (step) => lacks(user, step) || (step === "photo" && user?.isDefaultAvatar),
    );
    const drafts = await SupplementDrafts.open();
    const saved = await drafts.read(steps);
    const nickname = user?.nickname ?? "";
    this.setState(() => {
      this.steps = steps;
      this.drafts = drafts;
      // A draft wins over the account. An emptied draft nickname stays empty, because ?? replaces
      // only null and undefined. Without a draft an invalid nickname becomes an empty field, and a
      // valid one is shortened.
      this.answers = {
        ...saved,
        nickname: saved.nickname ?? (isInvalidNickname(nickname) ? "" : shortNickname(nickname)),
        preferGender: saved.preferGender ?? Gender.uncertain,
      };
    });
    if (!steps.includes("birthday")) return;
    // The picker opens unasked as soon as a birthday is among the steps, but only after the frame
    // in which setState has brought the steps onto the screen.
    afterFrame(() => this.own(Timer.once(0, () => void this.selectBirthday())));
  }

  /**
   * Takes only the answers that have changed. They are merged over the existing ones, and just
   * these are passed on to the draft.
   */
  private answer(answers: SupplementAnswers): void {
    this.setState(() => (this.answers = { ...this.answers, ...answers }));
    this.drafts?.keep(answers);
  }

  private async selectBirthday(): Promise<void> {
    const { context, answers } = this;
    const builder = () => <CustomTimePicker initialDateTime={answers.birthday} />;
    const date = await showPopup<Date>({ context, builder });
    // No date means that the picker was cancelled, and an earlier birthday stays as it is.
    if (!date) return;
    // Drops the time of day: 8 August 1998, 14:30 becomes midnight of that day in local time.
    this.answer({ birthday: new Date(date.getFullYear(), date.getMonth(), date.getDate()) });
  }

  /**
   * Sets the preferred gender as well and thereby replaces an earlier choice of it. Boy gives
   * girl, and anything else gives boy. A different preference therefore has to be chosen after the
   * gender.
   */
  private selectGender(gender: Gender): void {
    this.answer({ gender, preferGender: gender === Gender.boy ? Gender.girl : Gender.boy });
  }

  private selectPhoto(): void {
    // Without a picked photo the previous one is kept.
    pickerImage((photo) => photo && this.answer({ photo }));
  }

  /**
   * A nickname of blanks only is no answer, since trimming leaves nothing of it. For the other
   * steps whatever is not undefined counts.
   */
  private isAnswered(step: SupplementStep): boolean {
    if (step === "nickname") return !!this.answers.nickname?.trim();
    return this.answers[step] !== undefined;
  }

  /**
   * Works with the index of the page that the button belongs to, not with `current`. Two quick
   * taps on page 0 both lead to page 1 instead of skipping a step.
   */
  private async goOn(index: number, step: SupplementStep): Promise<void> {
    if (!this.isAnswered(step)) {
      QZToast.showToast(requests[step]);
      return;
    }
    if (step === "gender" && !(await this.confirmGender())) return;
    // With three steps, index 1 still moves on to 2, while index 2 submits.
    if (index + 1 < this.steps.length) this.goTo(index + 1);
    else await this.submit();
  }

  /**
   * Takes the focus from the nickname field before its page slides away. The animation is not
   * awaited, so the progress in the app bar changes at its start.
   */
  private goTo(index: number): void {
    this.nicknameField.state?.blur();
    void this.pager.state?.animateToPage(index, { duration: 250 });
    this.setState(() => (this.current = index));
  }

  /**
   * Resolves with the label of the chosen button, or with null. Callers compare it with the one
   * label that means yes, so anything else counts as no. Label and comparison must therefore use
   * the same constant.
   */
  private ask(question: CustomizedDialogProps): Promise<string | null> {
    const child = <CustomizedDialog modal {...question} />;
    return showCommonDialog<string>({ context: this.context, child });
  }

  /** Asked only once: who comes back to the step has read it. */
  private async confirmGender(): Promise<boolean> {
    if (this.isGenderConfirmed) return true;
    // Set before the answer is known, so 返回修改 counts as having been asked too.
    this.isGenderConfirmed = true;
    const confirm = "确定";
    const answer = await this.ask({
      text: "性别选定后不支持修改",
      subtext: `已选性别: ${genderString(this.answers.gender)}`,
      left: "返回修改",
      right: confirm,
    });
    return answer === confirm;
  }

  /** Answers whether the page may close. */
  private async goBack(): Promise<boolean> {
    this.nicknameField.state?.blur();
    if (this.isSending) return false;
    // Beyond the first step going back is a move inside the page, so the route must not close.
    if (this.current > 0) {
      this.goTo(this.current - 1);
      return false;
    }
    const leave = "离开";
    const answer = await this.ask({
      text: "放弃后，需要重新填写信息",
      subtext: "确认要放弃吗？",
      left: leave,
      right: "继续",
    });
    if (answer !== leave) return false;
    this.reportResult("fail");
    return true;
  }

  private async submit(): Promise<void> {
    // Checked and set before the first await, so a second tap cannot start another request. After
    // a success it stays set, which keeps the page as it is until the timer closes it.
    if (this.isSending) return;
    this.isSending = true;
    this.nicknameField.state?.blur();
    // Has to be taken before anything is awaited, as it tells later whether the learner who
    // submitted is still the one signed in.
    const isHere = watchLearner();
    const refusal = await this.send(isHere);
    // If the learner has changed meanwhile, the result is neither shown nor reported, and the
    // draft is left alone.
    if (!isHere()) return;
    if (refusal !== undefined) {
      this.isSending = false;
      QZToast.showToast(refusal);
      return;
    }
    this.reportResult("success");
    // Drafts go only after a success. A refusal keeps them along with the answers on the screen.
    this.drafts?.discard();
    const duration = QZToast.middleShowDuration;
    QZToast.showHud("更新成功", { duration });
    // Closes when the message has been up for its time, and hands true to whoever opened the page.
    this.own(Timer.once(duration, () => this.context.route?.close(true)));
  }

  /** Answers why it failed, if it did. */
  private async send(isHere: () => boolean): Promise<string | undefined> {
    const { photo } = this.answers;
    const changes = this.changes();
    // The upload comes first because the update carries its URL.
    if (photo) {
      QZToast.showProgressHud("上传图片");
      const { url, msg } = await uploadImage(photo, { isAvatar: true });
      if (url === undefined) return msg;
      // The learner may have changed during the upload. Without this check the photo would end up
      // in the profile of somebody else.
      if (!isHere()) return notSignedIn;
      changes.avatarUrl = url;
    }
    QZToast.showProgressHud("更新用户资料");
    const saved = await UserAccountManager.instance.updateUserProfile(changes);
    // A string is the reason for a failure. Other results mean that the profile was saved.
    return typeof saved === "string" ? saved : undefined;
  }

  /**
   * Collects only what the steps asked for or what differs from the user at the start, so
   * untouched values are not written again.
   */
  private changes(): ProfileChanges {
    const { user, steps } = this;
    const { birthday, nickname, gender, preferGender } = this.answers;
    const changes: ProfileChanges = {};
    if (birthday) changes.birthday = birthday;
    // The answers hold a shortened nickname even when no step asks for one. Without the look at
    // the steps, a long nickname could be overwritten by its short form.
    if (steps.includes("nickname") && nickname !== user?.nickname) {
      changes.nickname = nickname?.trim();
    }
    // The same goes for the preferred gender, which is preset to uncertain and must not be sent
    // unless the learner has seen the step.
    if (steps.includes("gender")) {
      if (gender !== user?.gender) changes.gender = gender;
      if (preferGender !== user?.preferGender) changes.preferGender = preferGender;
    }
    return changes;
  }

  protected build(): ReactNode {
    const { steps, current, context } = this;
    // A single step gets a title, several get a progress bar. Its progress counts from one:
    // `current` 0 of 4 steps shows 1.
    const total = steps.length;
    return (
      <PopScope onPop={() => this.goBack()}>
        <Column height="100%" cross="stretch" color={0xffffffff}>
          <CustomizedAppBar
            context={context}
            title={total === 1 ? "补充信息" : undefined}
            titleView={
              total > 1 ? (
                <CustomProgressSegment total={total} progress={current + 1} highlightAllProgress />
              ) : undefined
            }
          />
          <div style={{ flex: 1 }} onClick={() => this.nicknameField.state?.blur()}>
            <Pager
              viewKey={this.pager}
              itemCount={total}
              itemBuilder={(index) => this.buildPage(index)}
              locked
            />
          </div>
        </Column>
      </PopScope>
    );
  }

  /**
   * An unanswered step makes the button look disabled, yet it stays touchable, so that the tap
   * reaches goOn and the learner is told what is missing.
   */
  private buildPage(index: number): ReactNode {
    const step = this.steps[index];
    if (!step) return null;
    const { left, right, bottom } = this.padding;
    return (
      <ScrollView height="100%" padding={{ left: left + 16, right: right + 16, bottom }}>
        {this.buildStep(step)}
        <Box padding={{ vertical: 32 }}>
          <CustomizedButton.mainYellowStyle
            title={index + 1 === this.steps.length ? "完成" : "下一步"}
            enabled={this.isAnswered(step)}
            alwaysTouchable
            onTap={() => void this.goOn(index, step)}
          />
        </Box>
      </ScrollView>
    );
  }

  private buildStep(step: SupplementStep): ReactNode {
    const { user } = this;
    const { birthday, nickname = "", gender, preferGender, photo } = this.answers;
    if (step === "birthday") {
      return <BirthdayStep birthday={birthday} onTap={() => void this.selectBirthday()} />;
    }
    if (step === "nickname") {
      return (
        <NicknameStep
          fieldKey={this.nicknameField}
          nickname={nickname}
          onChanged={(text) => this.answer({ nickname: text })}
        />
      );
    }
    if (step === "gender") {
      return (
        <GenderStep
          gender={gender}
          preferGender={preferGender}
          onGender={(value) => this.selectGender(value)}
          onPreferGender={(value) => this.answer({ preferGender: value })}
        />
      );
    }
    // The default avatar is not shown as the learner's own photo. A picked file comes first, then
    // her own avatar, then nothing.
    const ownAvatar = user?.isDefaultAvatar ? undefined : user?.avatar;
    return (
      <PhotoStep
        photo={photo ? fileUrl(photo) : ownAvatar}
        gender={gender ?? user?.gender}
        onTap={() => this.selectPhoto()}
      />
    );
  }
}
