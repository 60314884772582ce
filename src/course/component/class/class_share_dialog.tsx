/*
 * Offers sharing, the neighbouring lessons and a list of all lessons in one dialog. A single flag
 * chooses between the share view and the list, and both are drawn into the same box, so changing
 * between them does not close the dialog. The dialog does not open a lesson itself: it hands the
 * id to onLesson together with a word on where the choice was made. The current lesson comes from
 * the props and is looked up anew for each use.
 */
import type { ReactNode } from "react";
import { CourseShareDialog } from "@/common/component/share_dialog";
import { QZToast } from "@/common/component/toast";
import { dark, grey, pale } from "@/common/constant/colors";
import { ShareContentType } from "@/common/manager/share_manager";
import type { CourseDetail } from "@/common/model/course_detail";
import { ActionSheetCloseButton } from "@/common/util/ui_components";
import { inProduction } from "@/course/util/tools";
import { Image } from "@/toolkit/image";
import { Box, Column, Row } from "@/toolkit/layout";
import { ScrollView } from "@/toolkit/scroll_view";
import { State } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";

interface ClassShareDialogProps {
  courseDetail: CourseDetail;
  lessonId: string;
  onLesson: (lessonId: string, enterFrom: string) => void;
}

const ground = 0xfff6f6f6;

/** What else can be done from a lesson: another one, or a word to friends. */
export class ClassShareDialog extends State<ClassShareDialogProps> {
  private showsList = false;

  private get lessons() {
    // A course without lessons counts as an empty list, so the lookups below need no check of
    // their own.
    return this.props.courseDetail.lessons ?? [];
  }

  private get index(): number {
    // A lessonId that is not in the list gives -1, which becomes 0. The dialog then behaves as if
    // the first lesson were open.
    return Math.max(
      this.lessons.findIndex(({ id }) => id === this.props.lessonId),
      0,
    );
  }

  /**
   * Takes any index, also one just outside the list, and answers with a toast where there is no
   * lesson to go to.
   */
  private goTo(index: number): void {
    const lesson = this.lessons[index];
    // Has to come first: at -1 there is no lesson either, and the next check would speak of the
    // last lesson instead of the first.
    if (index < 0) QZToast.showToast("当前已是第一节课");
    else if (!lesson?.id) QZToast.showToast("当前已是最后一节");
    else if (lesson.isInProduction) QZToast.showToast(inProduction);
    else this.props.onLesson(lesson.id, "share_page_nexelesson");
  }

  protected build(): ReactNode {
    return (
      <Box width={this.context.screen.width} color={ground} radius={[9, 9, 0, 0]} clip>
        {this.showsList ? this.buildList() : this.buildShare()}
      </Box>
    );
  }

  /**
   * The steps to the neighbours are worked out at the tap. At the ends the buttons stay in place,
   * and goTo explains why nothing opens.
   */
  private buildShare(): ReactNode {
    const { courseDetail, lessonId } = this.props;
    const { course } = courseDetail;
    return (
      <>
        <Column cross="start" gap={4} padding={{ horizontal: 15, vertical: 17 }}>
          <Text size={15} weight={600} color={dark}>
            {course?.name}
          </Text>
          <Text size={12} color={grey}>
            {this.lessons[this.index]?.name}
          </Text>
        </Column>
        <Box height={1} color={pale} />
        <Row gap={30} padding={{ horizontal: 15, top: 20, bottom: 18 }}>
          <Control
            icon="list"
            label="课程列表"
            onTap={() => this.setState(() => (this.showsList = true))}
          />
          <Control icon="previous" label="上节课" onTap={() => this.goTo(this.index - 1)} />
          <Control icon="next" label="下节课" onTap={() => this.goTo(this.index + 1)} />
        </Row>
        <Box height={1} color={pale} />
        <CourseShareDialog
          imageUrl={course?.coverImage}
          shareContentType={ShareContentType.classing}
          lessonID={lessonId}
          courseDetail={courseDetail}
        />
      </>
    );
  }

  /**
   * A tap on the current lesson, which is drawn in blue, does nothing, and neither does one on an
   * entry without an id. Such an entry takes its index as the key. The list scrolls within a fixed
   * height, so a long course does not push the close button off the screen.
   */
  private buildList(): ReactNode {
    const { courseDetail, lessonId, onLesson } = this.props;
    return (
      <>
        <Row>
          <Tap
            label="返回"
            padding={{ left: 15, vertical: 17, right: 9 }}
            onTap={() => this.setState(() => (this.showsList = false))}
          >
            <Image name="images/ic_back_black.png" width={9} height={15} />
          </Tap>
          <Text size={15} weight={600} color={dark}>
            {courseDetail.course?.name}
          </Text>
        </Row>
        <Box height={1} color={pale} />
        <ScrollView height={236}>
          {this.lessons.map(({ id, name }, index) => (
            <Box key={id ?? index}>
              <Tap
                padding={15}
                onTap={() => id && id !== lessonId && onLesson(id, "share_page_lessonlist")}
              >
                <Text size={15} color={id === lessonId ? 0xff2a4dff : dark}>
                  {name}
                </Text>
              </Tap>
              <Box height={1} color={pale} />
            </Box>
          ))}
        </ScrollView>
        <Box color={0xffffffff} padding={{ bottom: this.context.screen.padding.bottom }}>
          <ActionSheetCloseButton />
        </Box>
      </>
    );
  }
}

/**
 * The icon is the middle part of the picture's name: "list" loads images/ic_class_list.png.
 */
function Control({ icon, label, onTap }: { icon: string; label: string; onTap: () => void }) {
  return (
    <Tap onTap={onTap}>
      <Column gap={12}>
        <Image name={`images/ic_class_${icon}.png`} width={45} height={45} />
        <Text size={11} color={dark}>
          {label}
        </Text>
      </Column>
    </Tap>
  );
}
