/*
 * Holds the building pieces of a profile form: a title, a warning and a text field with a counter.
 * None keeps state of its own here. Typed text goes out through onChanged, and the caller must
 * pass it back in as text for the counter to move.
 */
import type { ReactNode } from "react";
import { dark, light, pale } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { blacklistingTextInputFormatter } from "@/common/util/input_util";
import { Image } from "@/toolkit/image";
import { Box, Row } from "@/toolkit/layout";
import type { ViewKey } from "@/toolkit/state";
import { Text } from "@/toolkit/text";
import { TextField } from "@/toolkit/text_field";

/** Signs that names of other learners have been misused for. */
const withoutSymbols = blacklistingTextInputFormatter(
  /\u00a9|\u00ae|[\u2000-\u3300]|\ud83c[\ud000-\udfff]|\ud83d[\ud000-\udfff]|\ud83e[\ud000-\udfff]/g,
);

export function FormTitle({ children }: { children: ReactNode }) {
  return (
    <Text size={16} weight={QZFonts.medium} color={dark}>
      {children}
    </Text>
  );
}

/** Says what the service has not let pass. */
export function AuditWarning({ children }: { children: ReactNode }) {
  return (
    <Row gap={4} padding={{ top: 8 }}>
      <Image name="images/chat/ic_warning.png" width={20} height={20} />
      <Text size={16} color={0xffe82424}>
        {children}
      </Text>
    </Row>
  );
}

interface ProfileFieldProps {
  /**
   * Gives the caller a handle on the field's state from outside.
   */
  fieldKey: ViewKey<TextField>;
  label: string;
  hint: string;
  text: string;
  /**
   * The counter goes by code points, so a character such as 𠮷, two UTF-16 units long, adds one:
   * "𠮷a" with a limit of 10 reads 2/10.
   */
  maxLength: number;
  maxLines?: number;
  onChanged: (text: string) => void;
}

/** A line to type in, with a count of what is there. */
export function ProfileField(props: ProfileFieldProps) {
  // The formatter's pattern takes in U+2000 to U+3300 whole, which includes kana and the full stop
  // 。 (U+3002). Common Chinese characters start at U+4E00 and are not matched.
  const { fieldKey, label, hint, text, maxLength, maxLines, onChanged } = props;
  // Clicks end at this wrapper, so typing here does not set off a click handler around the form.
  return (
    <div onClick={(event) => event.stopPropagation()}>
      <Row gap={8} padding={{ vertical: 14 }} cross="end">
        <Box flex={1}>
          <TextField
            viewKey={fieldKey}
            initialText={text}
            label={label}
            placeholder={hint}
            placeholderColor={light}
            maxLength={maxLength}
            maxLines={maxLines}
            size={17}
            color={dark}
            formatter={withoutSymbols}
            onChanged={onChanged}
          />
        </Box>
        <Text size={12} color={light}>{`${[...text].length}/${maxLength}`}</Text>
      </Row>
      <Box height={1} color={pale} />
    </div>
  );
}
