/*
 * Covers the picture with a dark, blurred layer that holds a congratulation, two buttons side by
 * side and a way back in the corner. It keeps no state, and each of the three ways out is a
 * callback of the parent, which also decides when the layer appears and goes.
 */
import type { CSSProperties } from "react";
import { CustomizedButton } from "@/common/component/customized_button";
import { dark } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { asset, Images } from "@/common/constant/images";
import { Image } from "@/toolkit/image";
import { Box, Column, Row } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";

/**
 * The prefixed property is for versions of Safari that know the blur only under that name. Both
 * have to carry the same value.
 */
const blur: CSSProperties = { backdropFilter: "blur(15px)", WebkitBackdropFilter: "blur(15px)" };

interface ClassFinishedWidgetProps {
  onBack: () => void;
  onNext: () => void;
  onAgain: () => void;
}

/** Lies over the end of a film that is watched sideways. */
export function ClassFinishedWidget({ onBack, onNext, onAgain }: ClassFinishedWidgetProps) {
  return (
    <div className="fill" style={{ background: "#000000a6", ...blur }}>
      <Column height="100%" main="center">
        <Text family={QZFonts.Avenir_Heavy} size={40} color={0xffffffff}>
          Great!
        </Text>
        <Row gap={4} padding={{ top: 16, bottom: 44 }}>
          <Text size={17} weight={500} color={0xffffffff}>
            恭喜完成本课程学习
          </Text>
          <Image name="images/ic_finished_congratulation.png" width={24} height={24} />
        </Row>
        <Row gap={21}>
          <CustomizedButton.whiteStyle
            width={145}
            height={42}
            title="重新学习"
            titleStyle={{ size: 16, color: dark }}
            onTap={onAgain}
          />
          <CustomizedButton
            width={145}
            height={42}
            title="学习下一课"
            titleStyle={{ size: 16, color: 0xffffffff }}
            onTap={onNext}
          />
        </Row>
      </Column>
      <Box left={0} top={0}>
        <Tap label="返回" padding={{ left: 32, top: 20, right: 13, bottom: 16 }} onTap={onBack}>
          {asset(Images.backIcon)}
        </Tap>
      </Box>
    </div>
  );
}
