import type { LessonContent } from "@/common/model/course_detail";
import { SlidingPanel } from "@/course/component/class/sliding_panel";
import { Box, Column, Row } from "@/toolkit/layout";
import { ScrollView } from "@/toolkit/scroll_view";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";

interface LessonLandscapeListProps {
  isVisible: boolean;
  lessons: readonly LessonContent[];
  lessonId: string | undefined;
  /** Told nothing when the list is closed without a choice. */
  onChange: (lesson?: LessonContent) => void;
}

/** The lessons of a course beside a film that is watched sideways. */
export function LessonLandscapeList(props: LessonLandscapeListProps) {
  const { isVisible, lessons, lessonId, onChange } = props;
  return (
    <SlidingPanel isVisible={isVisible} onClose={() => onChange()}>
      <Column height="100%" cross="stretch">
        <Box padding={{ left: 32, vertical: 28 }}>
          <Text size={17} weight={500} color={0xffffffff}>
            课程列表
          </Text>
        </Box>
        <ScrollView flex={1}>
          {lessons.map((lesson, index) => {
            const isCurrent = lesson.id === lessonId;
            return (
              <Tap
                key={lesson.id ?? index}
                padding={{ right: 30, bottom: 24 }}
                onTap={() => !isCurrent && onChange(lesson)}
              >
                <Row cross="start" gap={6} padding={{ left: 14 }}>
                  <Box width={12} height={20} padding={{ bottom: 5 }}>
                    {isCurrent && <div className="playing-bars" />}
                  </Box>
                  <Box flex={1}>
                    <Text size={14} color={isCurrent ? 0xfffcdf28 : 0xffffffff}>
                      {lesson.name}
                    </Text>
                  </Box>
                </Row>
              </Tap>
            );
          })}
        </ScrollView>
      </Column>
    </SlidingPanel>
  );
}
