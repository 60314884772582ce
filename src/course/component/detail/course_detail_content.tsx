/*
 * Lays out the body of a course page from top to bottom: a yellow header with the teacher's card,
 * the strip of lessons, the challenge progress when asked for, the goal, the description and the
 * notes on buying. Data runs one way, from the detail passed in down to plain function components
 * that keep no state between renders. The detail may still be undefined; the parts read it with
 * optional chaining and defaults, so the page draws without it. A tap beside the lesson count
 * leaves through onAllLessons, while taps on lessons are handled inside the strip.
 */
import { Fragment, type ReactNode } from "react";
import type { DescriptionBlock } from "@/channels/service/course";
import { ProgressBar } from "@/common/component/progress_bar";
import { QZCircleAvatar } from "@/common/component/qz_circle_avatar";
import { dark, grey, pale, yellow } from "@/common/constant/colors";
import { asset, Images } from "@/common/constant/images";
import { ConfigManager } from "@/common/manager/config_manager";
import type { CourseDetail } from "@/common/model/course_detail";
import type { Teacher } from "@/common/model/teacher";
import {
  LessonHorizontalList,
  stripHeight,
} from "@/course/component/detail/lesson_horizontal_list";
import { AdvancedImage } from "@/packages/zr_image/advanced_image";
import { Image } from "@/toolkit/image";
import { isMap } from "@/toolkit/json";
import { Box, Column, Row, Stack } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { useViewContext } from "@/toolkit/view_context";

const textBlock = 1;
const imageBlock = 2;

interface CourseDetailContentProps {
  detail: CourseDetail | undefined;
  /**
   * Handed on to the strip unchanged; undefined makes the strip ask for the current lesson itself.
   */
  studyLessonId: string | undefined;
  /** The pictures of the lessons come after the page has moved in. */
  isReady: boolean;
  showRedPacketInfo: boolean;
  onAllLessons: () => void;
}

/** All about a course, from its teacher to the notes on buying it. */
export function CourseDetailContent(props: CourseDetailContentProps) {
  // The strip is mounted only once isReady is true, so its first scroll or progress request waits
  // for that too. Until then an empty box of the same stripHeight holds the place, and the
  // sections below do not jump when the strip comes.
  const { detail, studyLessonId, isReady, showRedPacketInfo, onAllLessons } = props;
  // The space under the last notes grows with the screen: 15% of its height, so 120 on a screen
  // 800 high.
  const { screen } = useViewContext();
  return (
    <>
      <Header detail={detail} />
      <Row cross="end">
        <Box flex={1} padding={{ left: 15, top: 35, bottom: 5 }}>
          <Title>课程内容</Title>
        </Box>
        <Tap padding={{ left: 5, top: 2, right: 15, bottom: 5 }} onTap={onAllLessons}>
          <Row gap={6}>
            <Text size={14} color={grey}>
              {lessonCount(detail)}
            </Text>
            {asset(Images.arrowNextIcon)}
          </Row>
        </Tap>
      </Row>
      <Box height={10} />
      {isReady ? (
        <LessonHorizontalList courseDetail={detail} studyLessonId={studyLessonId} />
      ) : (
        <Box height={stripHeight} />
      )}
      {showRedPacketInfo && <Challenges detail={detail} />}
      <Target detail={detail} />
      <Description blocks={detail?.course?.description ?? []} />
      <Box padding={{ horizontal: 15, top: 30, bottom: 0.15 * screen.height }}>
        <Title>温馨提示</Title>
        <Box height={12} />
        <Text size={16} color={grey}>
          本课程为付费产品，购买成功后可永久学习课程内容
          <br />
          本课程为虚拟内容服务，购买成功后概不退款，请您理解
        </Text>
      </Box>
    </>
  );
}

/**
 * Missing counts read as 0, and the second part appears only for a count above 0. With 12 lessons
 * and 3 pure video lessons it gives "12节课+3节福利课", with none of the latter just "12节课".
 */
export function lessonCount(detail: CourseDetail | undefined): string {
  const { lessons = 0, pureVideoLessons = 0 } = detail?.countInfo ?? {};
  return `${lessons}节课${pureVideoLessons > 0 ? `+${pureVideoLessons}节福利课` : ""}`;
}

function Title({ children }: { children: ReactNode }) {
  return (
    <Text size={20} weight={600} color={dark}>
      {children}
    </Text>
  );
}

/**
 * The card hangs over the lower edge of the yellow block. The 46 below is half the card's height
 * of 92, so half of it lies on yellow and half under it, and the 67 at the foot of the yellow
 * column leaves 21 between the text and the card. Change these three numbers together. The inset
 * at the top is added to the 55 so that the name stays clear of the system's bar.
 */
function Header({ detail }: { detail: CourseDetail | undefined }) {
  const { top } = useViewContext().screen.padding;
  return (
    <Stack padding={{ bottom: 46 }}>
      <Column
        cross="start"
        gap={6}
        color={yellow}
        padding={{ horizontal: 15, top: 55 + top, bottom: 67 }}
      >
        <Text size={24} weight={600} color={dark}>
          {detail?.course?.name}
        </Text>
        <Text size={15} color={0xff000000}>
          {`${detail?.purchasedNumber ?? 0} 人已购`}
        </Text>
      </Column>
      <TeacherCard teacher={detail?.teacher} />
    </Stack>
  );
}

function TeacherCard({ teacher }: { teacher: Teacher | undefined }) {
  const { width } = useViewContext().screen;
  return (
    <Row
      left={16}
      right={16}
      bottom={0}
      height={92}
      padding={{ horizontal: 14 }}
      gap={8}
      radius={16}
      color={0xffffffff}
      shadow={{ color: 0x99ededed, y: 8, blur: 20 }}
    >
      <QZCircleAvatar
        radius={26}
        avatarUrl={teacher?.avatar}
        borderWidth={0.5}
        borderColor={pale}
      />
      <Column flex={1} cross="stretch" gap={6}>
        <Row gap={9}>
          <Text size={16} weight={600} color={dark}>
            {teacher?.name}
          </Text>
          {shownTags(teacher, width).map((tag) => (
            <Tag key={tag}>{tag}</Tag>
          ))}
        </Row>
        <Text size={14} color={grey} maxLines={1}>
          {teacher?.intro}
        </Text>
      </Column>
    </Row>
  );
}

/** As many as the row holds, by the count of their characters. */
function shownTags(teacher: Teacher | undefined, screenWidth: number): string[] {
  // An estimate from character counts, not a measurement: 15 for each character of the name and
  // 108 for what is fixed. A name of two characters starts at 138.
  let width = 15 * (teacher?.name?.length ?? 0) + 108;
  const shown: string[] = [];
  // At most four labels are looked at, in the order given, and a teacher without labels gets an
  // empty list.
  for (const tag of teacher?.label?.slice(0, 4) ?? []) {
    // The test looks at the width used up before this tag. On a screen 320 wide, with the start of
    // 138 and tags of four characters, the sums are 138, 211 and 284, which let three tags in; 357
    // ends the loop.
    if (width >= screenWidth) break;
    shown.push(tag);
    // Each character counts 11, the font size in Tag, and each tag 29 more, of which 18 are Tag's
    // own padding of 9 on both sides.
    width += 11 * tag.length + 29;
  }
  return shown;
}

/**
 * The background picture is placed over the full size of the stack and stretched, while the box
 * with the text gives the stack its width. So the label grows with its text. The text has to come
 * after the picture, or it would be covered.
 */
function Tag({ children }: { children: string }) {
  return (
    <Stack height={20}>
      <Box left={0} top={0} width="100%" height="100%">
        <Image name="images/class/bg_label_yellow.png" width="100%" height={20} fit="fill" />
      </Box>
      <Box height={20} padding={{ horizontal: 9 }} align="center">
        <Text size={11} weight={500} color={dark}>
          {children}
        </Text>
      </Box>
    </Stack>
  );
}

function Challenges({ detail }: { detail: CourseDetail | undefined }) {
  // Without countInfo both numbers are 0, and the check on challengeLessons below keeps 0 / 0 from
  // reaching the bar as NaN. With 3 of 12 done the bar gets 0.25. The rules are keyed by their own
  // text, so they need to differ from each other.
  const { challengeComplete = 0, challengeLessons = 0 } = detail?.countInfo ?? {};
  return (
    <Box padding={{ horizontal: 15, top: 32 }}>
      <Title>挑战进度</Title>
      <Row main="between" padding={{ top: 12, bottom: 7 }}>
        <Text size={14}>{`已挑战成功 ${challengeComplete}节课`}</Text>
        <Text size={14}>{`共${challengeLessons}节课`}</Text>
      </Row>
      <ProgressBar
        progress={challengeLessons > 0 ? challengeComplete / challengeLessons : 0}
        trackColor={pale}
      />
      <Column cross="stretch" gap={7} padding={{ top: 10, bottom: 13 }}>
        {ConfigManager.instance.bonusRules().map((rule) => (
          <Row key={rule} gap={6}>
            <Image name="images/ic_blue_circle.png" width={8} height={8} />
            <Box flex={1}>
              <Text size={13} color={dark}>
                {rule}
              </Text>
            </Box>
          </Row>
        ))}
      </Column>
    </Box>
  );
}

function Target({ detail }: { detail: CourseDetail | undefined }) {
  // The short target is used only when the course has no description blocks. The title is drawn in
  // both cases, because Description follows directly and then stands under it. A missing
  // description counts as an empty one here, as it does in CourseDetailContent.
  const { target, description = [] } = detail?.course ?? {};
  return (
    <Box padding={{ horizontal: 15, top: 19 }}>
      <Title>课程目标</Title>
      {target && description.length === 0 && (
        <Text size={16} color={grey}>
          {target}
        </Text>
      )}
    </Box>
  );
}

/** Texts and pictures. Pictures that follow each other make one. */
function Description({ blocks }: { blocks: readonly unknown[] }) {
  // Starting as text gives a picture at the very top its normal gap. The variable is made anew in
  // each render and carries the type from one step of the map to the next, so the blocks must be
  // visited in order.
  let previous: unknown = textBlock;
  // The blocks are taken as unknown and entries that are not maps are dropped first, so they
  // neither get an index nor part two pictures.
  return blocks.filter(isMap<DescriptionBlock>).map(({ type, value }, index) => {
    // For text, picture, picture the first picture gets 15 and the second 0, which joins the two
    // without a seam. Texts ignore this gap and keep their own 12.
    const gap = previous === imageBlock ? 0 : 15;
    previous = type;
    return <Fragment key={index}>{describe(type, value, gap)}</Fragment>;
  });
}

/**
 * The types of the fields are not relied on: a value that is not a string draws nothing, so one
 * odd block does not break the page.
 */
function describe(type: unknown, value: unknown, gap: number): ReactNode {
  if (typeof value !== "string") return null;
  if (type === textBlock) {
    return (
      <Box margin={{ horizontal: 15, top: 12 }}>
        <Text size={16} color={grey}>
          {value}
        </Text>
      </Box>
    );
  }
  // Whatever is not text is treated as a picture, whatever its type, as long as its value begins
  // like a web address. Other values are left out.
  if (!value.startsWith("http")) return null;
  return (
    <Box margin={{ horizontal: 15, top: gap }}>
      <AdvancedImage url={value} width="100%" />
    </Box>
  );
}
