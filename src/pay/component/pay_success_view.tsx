import { dark } from "@/common/constant/colors";
import { Image } from "@/toolkit/image";
import { Column, Stack } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { useViewContext } from "@/toolkit/view_context";

export function PaySuccessView() {
  const { screen, route } = useViewContext();
  return (
    <Stack
      width={screen.width}
      height={254 + screen.padding.bottom}
      color={0xffffffff}
      radius={[16, 16, 0, 0]}
      padding={{ bottom: screen.padding.bottom }}
    >
      <Column height="100%" main="center" gap={30}>
        <Image name="images/ic_class_success.png" width={113} height={78} />
        <Text size={16} weight={500} color={dark}>
          支付完成！
        </Text>
      </Column>
      <PayCloseButton onTap={() => route?.close()} />
    </Stack>
  );
}

/** In the upper right corner of a payment. */
export function PayCloseButton({ onTap }: { onTap: () => void }) {
  return (
    <Tap label="关闭" right={8} top={7} padding={8} onTap={onTap}>
      <Image name="images/ic_close.png" width={10} height={10} />
    </Tap>
  );
}
