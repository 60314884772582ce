import type { ReactNode } from "react";
import { Strip } from "@/common/component/strip";
import { white } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { Box } from "@/toolkit/layout";
import { State, ViewKey } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import type { WordQuestionType } from "@/word/model/word_question_type";

const itemWidth = 102;
const mask = "linear-gradient(90deg, black 90%, transparent)";

interface QuestionTypeSelectListProps {
  types: readonly WordQuestionType[];
  selected: number;
  onSelected: (index: number) => void;
}

/** The kinds of question that a review can be done with. */
export class QuestionTypeSelectList extends State<QuestionTypeSelectListProps> {
  private readonly strip = new ViewKey<Strip>();

  protected override didUpdateWidget(old: QuestionTypeSelectListProps): void {
    const { selected } = this.props;
    if (selected === old.selected || selected === 0) return;
    // The one before it stays in view.
    this.strip.state?.animateTo(itemWidth * (selected - 1), { duration: 0 });
  }

  protected build(): ReactNode {
    const { types, selected, onSelected } = this.props;
    return (
      <div style={{ WebkitMaskImage: mask, maskImage: mask }}>
        <Strip viewKey={this.strip} height={30}>
          {types.map(({ type, name }, index) => {
            const isSelected = index === selected;
            return (
              <Tap
                key={type}
                role="radio"
                selected={isSelected}
                width={isSelected ? itemWidth - 16 : itemWidth}
                height={30}
                margin={{ horizontal: isSelected ? 8 : 0 }}
                radius={15}
                color={isSelected ? 0x33ffffff : undefined}
                onTap={() => !isSelected && onSelected(index)}
              >
                <Box height="100%" align="center">
                  <Text size={16} weight={isSelected ? QZFonts.medium : 400} color={white}>
                    {name}
                  </Text>
                </Box>
              </Tap>
            );
          })}
        </Strip>
      </div>
    );
  }
}
