import { dark, yellow } from "@/common/constant/colors";
import { Box, Row } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";

interface CustomRadioProps<T> {
  value: T;
  /** The value of the whole group. */
  selectedValue: T | undefined;
  title?: string;
  /** Also told of a tap on the selected option. */
  onChanged?: ((value: T) => void) | undefined;
}

export function CustomRadio<T>(props: CustomRadioProps<T>) {
  const { value, selectedValue, title, onChanged } = props;
  const isSelected = value === selectedValue;
  const look = isSelected
    ? { color: 0xff000000, border: { width: 5, color: yellow } }
    : { color: 0xffd8d8d8 };
  return (
    <Tap role="radio" selected={isSelected} onTap={onChanged && (() => onChanged(value))}>
      <Row gap={8}>
        <Box width={16} height={16} radius={8} {...look} />
        {title && (
          <Text size={16} weight={400} color={dark}>
            {title}
          </Text>
        )}
      </Row>
    </Tap>
  );
}
