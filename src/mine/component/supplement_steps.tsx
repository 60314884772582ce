/*
 * Holds the steps of a form about the learner: birthday, nickname and gender, with the title and
 * the line they share. The steps keep no state of their own: they show the values they are given
 * and report taps and changes through callbacks. The limit of the nickname lives here too, so that
 * the field, its counter and `shortNickname` agree on it.
 */
import type { ReactNode } from "react";
import { CustomRadioGroupWidget } from "@/common/component/custom_radio_group_widget";
import { SelectGenderWidget } from "@/common/component/select_gender_widget";
import { dark, grey, light, pale } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { Gender } from "@/common/model/user";
import { twoDigits } from "@/common/util/number_text";
import { Box, Row } from "@/toolkit/layout";
import type { ViewKey } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { TextField } from "@/toolkit/text_field";

export const longestNickname = 15;

export function SectionTitle({ children }: { children: ReactNode }) {
  return (
    <Box padding={{ top: 24 }}>
      <Text size={24} weight={QZFonts.medium} color={dark}>
        {children}
      </Text>
    </Box>
  );
}

function Line() {
  return <Box height={1} color={pale} />;
}

interface BirthdayStepProps {
  birthday: Date | undefined;
  onTap: () => void;
}

export function BirthdayStep({ birthday, onTap }: BirthdayStepProps) {
  return (
    <>
      <SectionTitle>填写生日</SectionTitle>
      <Box padding={{ top: 8, bottom: 16 }}>
        <Text size={16} color={grey} maxLines={1}>
          未满16周岁不可使用此功能
        </Text>
      </Box>
      <Tap onTap={onTap}>
        <Row height={56}>
          <Text size={17} color={birthday ? dark : light}>
            {birthday ? textOfDay(birthday) : "输入你的生日"}
          </Text>
        </Row>
        <Line />
      </Tap>
    </>
  );
}

/**
 * Takes the day in the phone's time zone. `getMonth` counts from 0, so for March it gives 2 and
 * the 1 added makes it 3.
 */
export function textOfDay(date: Date): string {
  return `${date.getFullYear()}/${twoDigits(date.getMonth() + 1)}/${twoDigits(date.getDate())}`;
}

interface NicknameStepProps {
  /**
   * Lets the owner reach the text field itself, which otherwise gets only its first text from
   * `nickname`.
   */
  fieldKey: ViewKey<TextField>;
  nickname: string;
  onChanged: (nickname: string) => void;
}

export function NicknameStep({ fieldKey, nickname, onChanged }: NicknameStepProps) {
  // Clicks on the field and its counter stop at the wrapper, so a click handler further up does
  // not see them; those on the title still pass. The counter reads the `nickname` prop, so it
  // moves only when the owner hands the new text back. It counts code points: a letter and a
  // simple emoji make 2/15, although the string's `length` is 3.
  return (
    <>
      <SectionTitle>填写昵称</SectionTitle>
      <div onClick={(event) => event.stopPropagation()}>
        <Row height={56} margin={{ top: 16 }} gap={8}>
          <Box flex={1}>
            <TextField
              viewKey={fieldKey}
              initialText={nickname}
              placeholder="填写昵称，方便新朋友认识你"
              placeholderColor={light}
              maxLength={longestNickname}
              size={17}
              color={dark}
              autofocus
              onChanged={onChanged}
            />
          </Box>
          <Text size={12} color={light}>
            {[...nickname].length}/{longestNickname}
          </Text>
        </Row>
        <Line />
      </div>
    </>
  );
}

/** As long as the field takes it. */
export function shortNickname(nickname: string): string {
  // Spreading splits the text by code points, so the cut cannot leave half of a surrogate pair, as
  // a `slice` of the string itself could. Sixteen letters lose the last one; fifteen or fewer come
  // back unchanged.
  return [...nickname].slice(0, longestNickname).join("");
}

interface GenderStepProps {
  gender: Gender | undefined;
  /**
   * `Gender.uncertain` is a choice of its own here, shown as 不限; `undefined` matches none of the
   * three options.
   */
  preferGender: Gender | undefined;
  onGender: (gender: Gender) => void;
  onPreferGender: (gender: Gender) => void;
}

export function GenderStep(props: GenderStepProps) {
  const { gender, preferGender, onGender, onPreferGender } = props;
  // `groupValues` and `titles` belong together by position, so a change of order has to be made in
  // both.
  return (
    <>
      <SectionTitle>你的性别</SectionTitle>
      <Box padding={{ top: 24, bottom: 16 }} align="center">
        <SelectGenderWidget selectedGender={gender} onSelected={onGender} />
      </Box>
      <SectionTitle>优先和谁练口语？</SectionTitle>
      <Box padding={{ top: 24 }} align="center">
        <CustomRadioGroupWidget
          selectedValue={preferGender}
          groupValues={[Gender.uncertain, Gender.boy, Gender.girl]}
          titles={["不限", "男生", "女生"]}
          onChanged={onPreferGender}
        />
      </Box>
    </>
  );
}
