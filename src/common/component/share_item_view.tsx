import type { ShareItem } from "@/common/model/share_model";
import { Image } from "@/toolkit/image";
import { Column } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { Text, type TextStyle } from "@/toolkit/text";

interface ShareItemViewProps {
  item: ShareItem;
  image?: string | undefined;
  size: number;
  gap: number;
  textStyle: TextStyle;
  hasText?: boolean | undefined;
  opacity?: number | undefined;
  onTap: () => void;
}

/** A share target: its sign with its name below. */
export function ShareItemView(props: ShareItemViewProps) {
  const { item, image = item.img, size, gap, textStyle, hasText = true, opacity, onTap } = props;
  return (
    <Tap onTap={onTap} label={item.name} opacity={opacity}>
      <Column gap={gap}>
        <Image name={image} width={size} height={size} fit="cover" />
        {hasText && <Text {...textStyle}>{item.name}</Text>}
      </Column>
    </Tap>
  );
}
