import { dark } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { ActionSheetCloseButton } from "@/common/util/ui_components";
import type { Subtitle } from "@/course/model/subtitle";
import { css } from "@/toolkit/color";
import { Image } from "@/toolkit/image";
import { Box, Column, Row } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { useViewContext } from "@/toolkit/view_context";

interface SelectSentenceWidgetProps {
  sentences: readonly Subtitle[];
  currentIndex: number;
}

const ground = 0xfff7f7f7;

/** All sentences of a lesson. Closed with the place of the one that was tapped. */
export function SelectSentenceWidget({ sentences, currentIndex }: SelectSentenceWidgetProps) {
  const { screen, route } = useViewContext();
  const share = screen.height > 667 ? 0.7 : 0.8;
  return (
    <Column
      width={screen.width}
      maxHeight={share * screen.height}
      cross="stretch"
      color={0xffffffff}
      radius={[9, 9, 0, 0]}
      padding={{ bottom: screen.padding.bottom }}
      clip
    >
      <Row main="between" color={ground} padding={{ horizontal: 15, top: 16, bottom: 28 }}>
        <Text size={15} color={dark}>
          句子选择
        </Text>
        <Text size={15} color={dark}>
          {`${currentIndex + 1}/${sentences.length}`}
        </Text>
      </Row>
      {/* Only as high as its sentences, if they are few. */}
      <div className="scroll-view" style={{ flexShrink: 1, background: css(ground) }}>
        {sentences.map(({ english, chinese }, index) => {
          const color = index === currentIndex ? 0xff2a4dff : dark;
          return (
            <Tap key={index} onTap={() => route?.close(index)}>
              <Row
                padding={{ horizontal: 15, bottom: index < sentences.length - 1 ? 30 : 20 }}
                gap={7}
              >
                <Column flex={1} cross="start" gap={4}>
                  <Text size={16} family={QZFonts.Avenir_Heavy} color={color}>
                    {english}
                  </Text>
                  <Text size={12} color={color}>
                    {chinese}
                  </Text>
                </Column>
                <Image name="images/ic_class_sentence_play.png" width={11} height={13} />
              </Row>
            </Tap>
          );
        })}
      </div>
      <Box>
        <ActionSheetCloseButton />
      </Box>
    </Column>
  );
}
