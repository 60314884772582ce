import { AsyncText } from "@/common/component/async_text";
import { SlideText } from "@/common/component/slide_text";
import { dark } from "@/common/constant/colors";
import { SettingManager } from "@/common/manager/setting_manager";
import type { RedPacketBroadcast } from "@/course/manager/red_package_manager";
import { AdvancedImage } from "@/packages/zr_image/advanced_image";
import { Box, Row } from "@/toolkit/layout";

const pictureSize = 24;
const maxWidth = pictureSize + 250;

/** Who has got red packets lately, one after the other. */
export function BonusSlideShow({ data }: { data: readonly RedPacketBroadcast[] }) {
  const lines = data.map((line, index) => <Line key={index} {...line} />);
  return (
    <Box flex={1} maxWidth={maxWidth}>
      <SlideText data={lines} />
    </Box>
  );
}

function Line({ text, avatar }: RedPacketBroadcast) {
  return (
    <Row height={28} gap={5}>
      <Box width={pictureSize} height={pictureSize} radius={pictureSize / 2} clip>
        <AdvancedImage
          url={avatar}
          width={pictureSize}
          height={pictureSize}
          fit="cover"
          useNativeDecode={SettingManager.instance.useNativeImageDecoder}
        />
      </Box>
      <Box flex={1}>
        <AsyncText data={text} style={{ size: 12, color: dark }} maxLines={1} />
      </Box>
    </Row>
  );
}
