/*
 * Lays the tags out as a row of tabs in a strip that scrolls sideways. A tap only reports the tag
 * through `onSelect`; the strip moves when the `selected` value changes, so a selection made
 * elsewhere scrolls it as well. Tab widths are calculated from measured text, and the same
 * calculation serves both the layout and the scroll position.
 */
import type { ReactNode } from "react";
import { Strip } from "@/common/component/strip";
import { white } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { Curves } from "@/toolkit/animation";
import { Box } from "@/toolkit/layout";
import type { Live } from "@/toolkit/live";
import { measureText } from "@/toolkit/measure";
import { State, ViewKey } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";

interface WordTagsBarProps {
  tags: readonly string[];
  selected: Readonly<Live<string>>;
  onSelect: (tag: string) => void;
}

const size = 16;
/**
 * The scroll target adds these widths up, so the tabs must be laid out with the same function.
 * Text is measured at the unselected size, and the extra 36 leaves room for the larger selected
 * text, so a tab keeps its width when it is selected.
 */
const widthOf = (tag: string) => measureText(tag, { size, weight: QZFonts.medium }).width + 36;

/** The names of the word books; the selected one moves towards the middle. */
export class WordTagsBar extends State<WordTagsBarProps> {
  private readonly strip = new ViewKey<Strip>();

  protected override initState(): void {
    // `own` ties the subscription to this state.
    this.own(this.props.selected.listen((tag) => this.centre(tag)));
  }

  private centre(tag: string): void {
    const { tags } = this.props;
    const before = tags.slice(0, tags.indexOf(tag));
    const start = before.reduce((sum, each) => sum + widthOf(each), 0);
    // Puts the middle of the tab at the middle of the screen. With 200 of tabs before it, a width
    // of 75 and a screen of 375, the offset is 200 + (75 - 375) / 2 = 50; the tab's middle, at
    // 237.5, then shows at 187.5.
    const offset = start + (widthOf(tag) - this.context.screen.width) / 2;
    this.strip.state?.animateTo(offset, { duration: 300, curve: Curves.ease });
  }

  protected build(): ReactNode {
    const { tags, selected, onSelect } = this.props;
    return (
      <Strip viewKey={this.strip} role="tablist" width="100%" height={48}>
        {tags.map((tag) => {
          const isSelected = tag === selected.value;
          return (
            <Tap
              key={tag}
              role="tab"
              selected={isSelected}
              width={widthOf(tag)}
              height="100%"
              onTap={() => onSelect(tag)}
            >
              <Box height="100%" align="center">
                <Text
                  size={isSelected ? 18 : size}
                  weight={QZFonts.medium}
                  color={isSelected ? white : 0xffb3b3b3}
                >
                  {tag}
                </Text>
              </Box>
            </Tap>
          );
        })}
      </Strip>
    );
  }
}
