/*
 * Passes a string that may be undefined on to a text view with its style.
 */
import { Text, type TextStyle } from "@/toolkit/text";

interface AsyncTextProps {
  data: string | undefined;
  style: TextStyle;
  maxLines?: number;
}

export function AsyncText({ data, style, maxLines }: AsyncTextProps) {
  return (
    <Text {...style} maxLines={maxLines}>
      {data}
    </Text>
  );
}
