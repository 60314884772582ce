import type { ReactNode } from "react";
import { AlbumLayout } from "@/chat/component/album_layout";
import { CustomTimePicker } from "@/chat/component/custom_time_picker";
import { CustomRadioGroupWidget } from "@/common/component/custom_radio_group_widget";
import { CustomizedAppBar } from "@/common/component/customized_app_bar";
import { SimpleButton } from "@/common/component/customized_button";
import { CustomizedDialog } from "@/common/component/customized_dialog";
import { QZBottomSheet } from "@/common/component/qz_bottom_sheet";
import { SafeState } from "@/common/component/safe_state";
import { QZToast } from "@/common/component/toast";
import { dark, grey, light, pale } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { notSignedIn, type ProfileChanges } from "@/common/manager/account_profile";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { Gender, genderString, type User } from "@/common/model/user";
import { onQZEvent } from "@/common/util/applog";
import { showCommonDialog, showPopup } from "@/common/util/dialog_queue";
import { pickerImage } from "@/common/util/image_picker_util";
import { watchLearner } from "@/common/util/learner";
import { NotificationCenter } from "@/common/util/notification_center";
import { AuditWarning, FormTitle, ProfileField } from "@/mine/component/profile_form";
import { longestNickname, shortNickname, textOfDay } from "@/mine/component/supplement_steps";
import { ProfileAlbum } from "@/mine/util/profile_album";
import { Box, Column, Row } from "@/toolkit/layout";
import { PopScope } from "@/toolkit/route_view";
import { ScrollView } from "@/toolkit/scroll_view";
import { ViewKey } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import type { TextField } from "@/toolkit/text_field";
import { Timer } from "@/toolkit/timer";

interface ProfilePageArgs {
  enterFrom: string;
}

const edge = 16;
const titleOffset = 33;
const leave = "离开";
const confirm = "确定";

/** What others see of the learner, to be edited and then sent as a whole. */
export class ProfilePage extends SafeState<ProfilePageArgs> {
  private readonly nicknameField = new ViewKey<TextField>();
  private readonly signatureField = new ViewKey<TextField>();
  private readonly album = new ProfileAlbum();
  private user: User | null = UserAccountManager.instance.user;
  private nickname = shortNickname(this.user?.nickname ?? "");
  private signature = this.user?.signature ?? "";
  // Unset while the learner has not changed them.
  private gender: Gender | undefined;
  private preferGender: Gender | undefined;
  private birthday: Date | undefined;
  private isGenderConfirmed = false;
  private isTitleShown = false;
  private isSaving = false;
  private isSaved = false;

  private get hasGender(): boolean {
    return Boolean(this.user?.gender);
  }

  private get isNicknameChanged(): boolean {
    return this.nickname !== (this.user?.nickname ?? "");
  }

  private get isSignatureChanged(): boolean {
    return this.signature !== (this.user?.signature ?? "");
  }

  private get isChanged(): boolean {
    const changes = { ...this.textChanges(), ...this.choiceChanges() };
    return this.album.isChanged || Object.keys(changes).length > 0;
  }

  protected override initState(): void {
    super.initState();
    onQZEvent("enter_edit_profile", { extMap: { enter_from: this.props.enterFrom } });
    this.album.refresh(this.user);
    NotificationCenter.instance.addObserverWithName(this, "accountInfoChange", () =>
      this.refresh(UserAccountManager.instance.user),
    );
    void UserAccountManager.instance.getUserProfile();
  }

  /** What the learner has typed meanwhile stays. */
  private refresh(user: User | null): void {
    const isNicknameTyped = this.nickname !== shortNickname(this.user?.nickname ?? "");
    const { isSignatureChanged } = this;
    this.user = user;
    this.album.refresh(user);
    const nickname = shortNickname(user?.nickname ?? "");
    if (!isNicknameTyped && this.nicknameField.state) this.nicknameField.state.text = nickname;
    if (!isSignatureChanged && this.signatureField.state) {
      this.signatureField.state.text = user?.signature ?? "";
    }
    this.updateUI();
  }

  private blur(): void {
    this.nicknameField.state?.blur();
    this.signatureField.state?.blur();
  }

  private async mayLeave(): Promise<boolean> {
    this.blur();
    if (this.isSaving) return false;
    if (this.isSaved || !this.isChanged) return true;
    const { context } = this;
    const child = <CustomizedDialog subtext="是否放弃修改" left={leave} right="继续修改" />;
    return (await showCommonDialog<string>({ context, child })) === leave;
  }

  private tapPhoto(index: number): void {
    if (index === 0) return this.choosePhoto(0);
    const items = [
      { text: "更换照片", onTap: () => this.choosePhoto(index) },
      { text: "删除", onTap: () => this.setState(() => this.album.remove(index)) },
    ];
    void showPopup({ context: this.context, builder: () => <QZBottomSheet items={items} /> });
  }

  private choosePhoto(index?: number): void {
    pickerImage((path) => {
      if (path) this.setState(() => this.album.put(path, index));
    });
  }

  private async chooseBirthday(): Promise<void> {
    const { context, birthday } = this;
    const builder = () => <CustomTimePicker initialDateTime={birthday} />;
    const chosen = await showPopup<Date>({ context, builder });
    if (chosen) this.setState(() => (this.birthday = chosen));
  }

  private async save(): Promise<void> {
    this.blur();
    if (this.isSaving || this.isSaved) return;
    if (this.isNicknameChanged && !this.nickname.trim()) return this.askForNickname();
    if (!this.hasGender && !this.gender) {
      QZToast.showToast("请选择您的性别");
      return;
    }
    if (!(await this.confirmGender())) return;
    this.isSaving = true;
    const isHere = watchLearner();
    const hideHud = QZToast.showProgressHud("更新用户信息");
    const failure = await this.send(isHere);
    this.isSaving = false;
    if (!isHere()) return hideHud();
    if (failure === undefined) this.onSaved();
    else QZToast.showToast(failure);
  }

  /** Answers why it failed, if it did. */
  private async send(isHere: () => boolean): Promise<string | undefined> {
    const album = await this.album.changes();
    if (!album) return "上传失败";
    if (!isHere()) return notSignedIn;
    const changes = { ...album, ...this.textChanges(), ...this.choiceChanges(), forChange: true };
    const saved = await UserAccountManager.instance.updateUserProfile(changes);
    return typeof saved === "string" ? saved : undefined;
  }

  private askForNickname(): void {
    const duration = QZToast.middleShowDuration;
    QZToast.showHud("昵称不能为空，请填写昵称", { duration });
    this.own(Timer.once(duration, () => this.nicknameField.state?.focus()));
  }

  private async confirmGender(): Promise<boolean> {
    if (this.gender === undefined || this.gender === this.user?.gender) return true;
    if (this.isGenderConfirmed) return true;
    const answer = await showCommonDialog<string>({
      context: this.context,
      child: (
        <CustomizedDialog
          text="性别选定后不支持修改"
          subtext={`已选性别: ${genderString(this.gender)}`}
          left="返回修改"
          right={confirm}
          modal
        />
      ),
    });
    this.isGenderConfirmed = true;
    return answer === confirm;
  }

  private textChanges(): ProfileChanges {
    return {
      ...(this.isNicknameChanged && { nickname: this.nickname.trim() }),
      ...(this.isSignatureChanged && { signature: this.signature }),
    };
  }

  private choiceChanges(): ProfileChanges {
    const { user, gender, preferGender, birthday } = this;
    const isNewDay = birthday && birthday.getTime() !== user?.birthday?.getTime();
    return {
      ...(gender !== undefined && gender !== user?.gender && { gender }),
      ...(preferGender !== undefined && preferGender !== user?.preferGender && { preferGender }),
      ...(isNewDay && { birthday }),
    };
  }

  private onSaved(): void {
    this.isSaved = true;
    QZToast.showHud("修改成功", { duration: QZToast.shortShowDuration });
    this.own(Timer.once(QZToast.shortShowDuration, () => this.context.route?.close()));
  }

  protected build(): ReactNode {
    const { keyboardHeight, padding } = this.context.screen;
    const submit = (
      <SimpleButton minWidth={64} onPressed={() => void this.save()}>
        <Text size={15}>提交</Text>
      </SimpleButton>
    );
    return (
      <PopScope onPop={() => this.mayLeave()}>
        <Column height="100%" cross="stretch" color={0xffffffff}>
          <CustomizedAppBar
            context={this.context}
            title={this.isTitleShown ? "编辑信息" : ""}
            actions={submit}
          />
          <ScrollView flex={1} onScroll={(offset) => this.onScroll(offset)}>
            <div onClick={() => this.blur()}>
              <Box
                padding={{
                  horizontal: edge,
                  bottom: edge + Math.max(keyboardHeight, padding.bottom),
                }}
              >
                {this.buildAlbum()}
                {this.buildTexts()}
                {this.buildBirthday()}
                {this.buildGenders()}
              </Box>
            </div>
          </ScrollView>
        </Column>
      </PopScope>
    );
  }

  private onScroll(offset: number): void {
    const isTitleShown = offset > titleOffset;
    if (isTitleShown !== this.isTitleShown) {
      this.setState(() => (this.isTitleShown = isTitleShown));
    }
  }

  private buildAlbum(): ReactNode {
    return (
      <>
        <Text size={24} weight={QZFonts.medium} color={dark}>
          编辑个人信息
        </Text>
        <Box padding={{ top: 24 }}>
          <FormTitle>上传真实照片</FormTitle>
        </Box>
        <Box padding={{ top: 4, bottom: 12 }}>
          <Text size={16} color={grey}>
            按住、拖动可重新排列图片
          </Text>
          {this.user?.albumAuditPassed === false && (
            <AuditWarning>部分图片审核未通过，请重新上传</AuditWarning>
          )}
        </Box>
        <AlbumLayout
          width={this.context.screen.width - 2 * edge}
          imagePaths={this.album.items}
          auditFailedPath={this.album.refused}
          onTap={(index) => this.tapPhoto(index)}
          onAddImageTap={() => this.choosePhoto()}
          onOrderChanged={(paths) => this.setState(() => (this.album.items = paths))}
        />
      </>
    );
  }

  private buildTexts(): ReactNode {
    return (
      <>
        <Box padding={{ top: 32 }}>
          <FormTitle>昵称</FormTitle>
          {this.user?.nicknameAuditPassed === false && (
            <AuditWarning>昵称审核未通过，已重置</AuditWarning>
          )}
          <ProfileField
            fieldKey={this.nicknameField}
            label="昵称"
            hint="填写昵称，方便新朋友认识你"
            text={this.nickname}
            maxLength={longestNickname}
            onChanged={(text) => this.setState(() => (this.nickname = text))}
          />
        </Box>
        <Box padding={{ top: 24 }}>
          <FormTitle>个性签名</FormTitle>
          {this.user?.signatureAuditPassed === false && (
            <AuditWarning>审核未通过，已重置</AuditWarning>
          )}
          <ProfileField
            fieldKey={this.signatureField}
            label="个性签名"
            hint="朋友能更好的了解你"
            text={this.signature}
            maxLength={100}
            maxLines={100}
            onChanged={(text) => this.setState(() => (this.signature = text))}
          />
        </Box>
      </>
    );
  }

  private buildBirthday(): ReactNode {
    const birthday = this.birthday ?? this.user?.birthday;
    return (
      <Box padding={{ top: 24 }}>
        <FormTitle>生日</FormTitle>
        <Tap label="生日" onTap={() => void this.chooseBirthday()}>
          <Row height={52}>
            <Text size={17} color={birthday ? dark : light}>
              {birthday ? textOfDay(birthday) : "输入你的生日"}
            </Text>
          </Row>
        </Tap>
        <Box height={1} color={pale} />
      </Box>
    );
  }

  private buildGenders(): ReactNode {
    const { boy, girl, uncertain } = Gender;
    return (
      <>
        <Row gap={12} padding={{ top: 24 }}>
          <FormTitle>性别</FormTitle>
          {this.hasGender && (
            <Text size={16} color={grey}>
              {genderString(this.user?.gender)}
            </Text>
          )}
        </Row>
        {!this.hasGender && (
          <Box padding={{ top: 16 }}>
            <CustomRadioGroupWidget
              selectedValue={this.gender}
              groupValues={[boy, girl]}
              titles={["男生", "女生"]}
              onChanged={(gender) =>
                this.setState(() => {
                  this.gender = gender;
                  this.preferGender = gender === boy ? girl : boy;
                })
              }
            />
          </Box>
        )}
        <Box padding={{ top: 24, bottom: 16 }}>
          <FormTitle>优先和谁练口语？</FormTitle>
        </Box>
        <CustomRadioGroupWidget
          selectedValue={this.preferGender ?? this.user?.preferGender ?? uncertain}
          groupValues={[uncertain, boy, girl]}
          titles={["不限", "男生", "女生"]}
          onChanged={(gender) => this.setState(() => (this.preferGender = gender))}
        />
      </>
    );
  }
}
