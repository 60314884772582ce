/*
 * Draws one course as a poster with a button on it and sends the two taps different ways. A tap on
 * the poster opens the course's page; the button calls attend, which picks a lesson and hands it
 * to the shared opener. Both pass "home" as the place the learner comes from. The height comes
 * from courseCardHeight, which is exported so that a list can reckon its rows with the same
 * number.
 */
import { AsyncText } from "@/common/component/async_text";
import { CustomizedButton } from "@/common/component/customized_button";
import { dark } from "@/common/constant/colors";
import { SettingManager } from "@/common/manager/setting_manager";
import type { CourseInfo } from "@/common/model/course_info";
import { ClassProgressManager } from "@/course/manager/class_progress_manager";
import { gotoClassOrChallengePageIfNeeded, gotoCourseDetailPage } from "@/course/util/tools";
import { Alog } from "@/packages/zr_alog/alog";
import { AdvancedImage } from "@/packages/zr_image/advanced_image";
import { Image } from "@/toolkit/image";
import { Box, Row, Stack } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { useViewContext } from "@/toolkit/view_context";

const margin = 15;
const enterFrom = "home";
const log = (text: string) => void Alog.info("HomePage", text);

/**
 * Keeps the poster in the proportion of 345 to 450: on a screen 375 wide the card is 375 - 30 =
 * 345 wide and 450 high.
 */
export const courseCardHeight = (screenWidth: number) => ((screenWidth - 2 * margin) * 450) / 345;

/** The poster of a course: it leads to the course, its button to the next lesson. */
export function CourseInfoWidget({ courseInfo }: { courseInfo: CourseInfo }) {
  const { course, hasBought } = courseInfo;
  const { screen } = useViewContext();
  const width = screen.width - 2 * margin;
  const height = courseCardHeight(screen.width);
  const openCourse = () => {
    log(`前往课程详情页(${course?.id} ${course?.name}`);
    if (course?.id) void gotoCourseDetailPage(course.id, { enterFrom });
  };
  return (
    <Stack margin={margin} width={width} height={height}>
      <Tap
        label={course?.name}
        feedback={false}
        height="100%"
        radius={16}
        color={0xffffffff}
        shadow={{ color: 0x1f000000, y: 4, blur: 16 }}
        clip
        onTap={openCourse}
      >
        <AdvancedImage
          url={course?.coverImage}
          width={width}
          height={height}
          fit="cover"
          useNativeDecode={SettingManager.instance.useNativeImageDecoder}
        />
      </Tap>
      <Box left={15} bottom={30}>
        <CustomizedButton.whiteStyle
          width={132}
          height={40}
          onTap={() => void attend(courseInfo)}
          titleWidget={
            <Row gap={5}>
              <AsyncText
                data={hasBought ? "立即上课" : "免费试听"}
                style={{ size: 14, weight: 600, color: dark }}
              />
              <Image name="images/ic_arrow_right.png" width={10} height={15} />
            </Row>
          }
        />
      </Box>
      {hasBought && (
        <Box left={10} top={-10}>
          <Image name="images/has_bought.png" width={64} height={36} />
        </Box>
      )}
    </Stack>
  );
}

/**
 * Without a purchase the first lesson opens; progress is asked for just when the course is bought.
 */
async function attend(card: CourseInfo): Promise<void> {
  const { course, firstLesson, latestTakenLesson, hasBought } = card;
  log(`前往上课页面(${course?.id} ${course?.name}`);
  let lessonId = firstLesson;
  if (hasBought) {
    const progress = await ClassProgressManager.instance.getCourseProgress(course?.id);
    // A progress of "0" counts as none, like an empty one. With progress "0" and no latest lesson
    // a bought course starts at its first lesson; with progress "7" it goes on at "7".
    lessonId = progress && progress !== "0" ? progress : latestTakenLesson || firstLesson;
  }
  if (lessonId) void gotoClassOrChallengePageIfNeeded(lessonId, enterFrom, { isFree: true });
}
