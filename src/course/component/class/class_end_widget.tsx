/*
 * Draws a white sheet at the bottom edge that congratulates the learner and offers to go on or to
 * take the lesson again. It keeps no state: Entrance brings the sheet in, and the two buttons hand
 * their taps to onNext and onAgain.
 */
import { CustomizedButton } from "@/common/component/customized_button";
import { blue, dark } from "@/common/constant/colors";
import { commonSlideBottom } from "@/common/util/ui_utils";
import { Entrance } from "@/course/component/class/entrance";
import { Image } from "@/toolkit/image";
import { Box, Column } from "@/toolkit/layout";
import { Text } from "@/toolkit/text";
import { useViewContext } from "@/toolkit/view_context";

interface ClassEndWidgetProps {
  onNext: () => void;
  onAgain: () => void;
}

/** Rises when a lesson is finished. */
export function ClassEndWidget({ onNext, onAgain }: ClassEndWidgetProps) {
  // The screen's bottom inset is added to the sheet's own padding of 15, so an inset of 34 gives
  // 49. The white reaches the edge while the buttons stay above the inset.
  const { bottom } = useViewContext().screen.padding;
  return (
    <Box left={0} right={0} bottom={0}>
      <Entrance duration={500} style={commonSlideBottom}>
        <Column
          cross="stretch"
          gap={15}
          color={0xffffffff}
          radius={[9, 9, 0, 0]}
          padding={{ top: 30, horizontal: 15, bottom: 15 + bottom }}
        >
          <Column gap={21} padding={{ bottom: 6 }}>
            <Image name="images/ic_good_score.png" width={30} height={22.5} />
            <Text size={15} color={dark}>
              恭喜你完成了课程学习
            </Text>
          </Column>
          <CustomizedButton
            title="继续学习"
            titleStyle={{ size: 15, color: 0xffffffff }}
            buttonColor={blue}
            onTap={onNext}
          />
          <CustomizedButton
            title="重新上课"
            titleStyle={{ size: 15, color: dark }}
            buttonColor={0xffffffff}
            borderWidth={1}
            borderColor={0xffdedede}
            onTap={onAgain}
          />
        </Column>
      </Entrance>
    </Box>
  );
}
