import type { ReactNode } from "react";
import { QZCircleAvatar } from "@/common/component/qz_circle_avatar";
import { white } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { buildSubtitleWithBlank } from "@/course/util/subtitle_utils";
import { Box, Column, Row } from "@/toolkit/layout";
import { State } from "@/toolkit/state";
import { Text, type TextStyle } from "@/toolkit/text";

interface DuetSubtitleMaskProps {
  /** Told whenever the English line is drawn. */
  onEnglishShow?: (() => void) | undefined;
  /** Leaves out who says the line. */
  hideUserInfo?: boolean;
  chineseTextStyle?: TextStyle;
  englishTextStyle?: TextStyle;
  /** Of the Chinese line when it stands alone. */
  chineseTextStyleWithoutEnglish?: TextStyle;
  paddingBetweenChineseAndEnglish?: number;
}

interface Speaker {
  name: string;
  avatar: string | undefined;
}

const avatarColor = 0xff9e9e9e;

/** The current line of a dialogue, on the side of the one who says it. */
export class DuetSubtitleMask extends State<DuetSubtitleMaskProps> {
  private english: string | undefined;
  private chinese: string | undefined;
  private blankWords: readonly number[] = [];
  private isTeacher = true;
  private isChineseAlone = false;
  private teacher: Speaker | undefined;
  private learner!: Speaker;

  protected override initState(): void {
    const account = UserAccountManager.instance;
    this.learner = { name: account.getUserNickName(), avatar: account.getUserAvatar() };
  }

  /** Without texts the mask is empty. */
  setText(
    english: string | undefined,
    chinese: string | undefined,
    isTeacher: boolean,
    options: { blankWords?: readonly number[] | undefined } = {},
  ): void {
    this.setState(() => {
      this.english = english;
      this.chinese = chinese;
      this.isTeacher = isTeacher;
      this.blankWords = options.blankWords ?? [];
    });
  }

  /** The first name stays; it shows with the next line. */
  initTeacherInfo(name: string, avatar: string | undefined): void {
    if (!this.teacher?.name) this.teacher = { name, avatar };
  }

  setEnglishSubtitleVisibility({ visible = true } = {}): void {
    if (this.isChineseAlone === visible) this.switchDisplayType();
  }

  switchDisplayType(): void {
    this.resetType(!this.isChineseAlone);
  }

  resetType(isChineseAlone: boolean): void {
    this.setState(() => (this.isChineseAlone = isChineseAlone));
  }

  protected build(): ReactNode {
    if (!this.english && !this.chinese) return null;
    const lines = this.isChineseAlone ? this.chineseAlone() : this.bothLines();
    if (!lines) return null;
    const { isTeacher } = this;
    return (
      // What lies below must not be tapped through the text.
      <div onClick={(event) => event.stopPropagation()}>
        <Column
          cross={isTeacher ? "start" : "end"}
          padding={{ horizontal: 15, top: 15, bottom: 24 }}
        >
          {!this.props.hideUserInfo && this.speaker()}
          {lines}
        </Column>
      </div>
    );
  }

  private chineseAlone(): ReactNode {
    if (this.chinese === undefined) return null;
    const style = { color: white, size: 18, weight: 300 };
    return this.line(this.chinese, this.props.chineseTextStyleWithoutEnglish ?? style);
  }

  private bothLines(): ReactNode {
    const { english, chinese, blankWords } = this;
    if (english === undefined || chinese === undefined) return null;
    const {
      onEnglishShow,
      englishTextStyle = { color: white, size: 20, weight: 700, family: QZFonts.Avenir_Heavy },
      chineseTextStyle = { color: white, size: 15, weight: 300 },
      paddingBetweenChineseAndEnglish = 0,
    } = this.props;
    onEnglishShow?.();
    return (
      <>
        {this.line(buildSubtitleWithBlank(english, blankWords, englishTextStyle), englishTextStyle)}
        <Box height={paddingBetweenChineseAndEnglish} />
        {this.line(chinese, chineseTextStyle)}
      </>
    );
  }

  private line(content: ReactNode, style: TextStyle): ReactNode {
    return (
      <Text align={this.isTeacher ? "left" : "right"} {...style}>
        {content}
      </Text>
    );
  }

  private speaker(): ReactNode {
    const { name, avatar } = (this.isTeacher ? this.teacher : this.learner) ?? {};
    const picture = (
      <QZCircleAvatar
        radius={12}
        avatarUrl={avatar}
        backgroundColor={avatarColor}
        borderWidth={0.5}
        borderColor={avatar ? white : avatarColor}
      />
    );
    return (
      <Row gap={8} margin={{ bottom: 10 }}>
        {this.isTeacher && picture}
        <Text color={white} size={15} weight={400}>
          {name}
        </Text>
        {!this.isTeacher && picture}
      </Row>
    );
  }
}
