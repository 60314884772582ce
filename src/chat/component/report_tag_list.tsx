/*
 * Lays out a list of strings as a grid of tiles that act as radio buttons, and reports each tap.
 * The columns are worked out anew from the width at every build, while the place of the chosen
 * tile is kept here. The callback runs on taps only, so the owner has to assume the first tag
 * until one comes.
 */
import type { ReactNode } from "react";
import { CustomizedCollectionWidget } from "@/common/component/customized_collection_widget";
import { dark, yellow } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { Box } from "@/toolkit/layout";
import { State } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";

interface ReportTagListProps {
  width: number;
  tags: readonly string[];
  callback: (tag: string) => void;
}

const gap = 8;
const minWidth = 80;
const tagHeight = 32;

/** Reasons to choose one from; the first is chosen already. */
export class ReportTagList extends State<ReportTagListProps> {
  private selected = 0;

  protected build(): ReactNode {
    const { width, tags } = this.props;
    // A row of n tags takes n * 80 + (n - 1) * 8, hence the gap on both sides of the division: 344
    // gives 352 / 88 = 4 tags of 80, and 343 gives 3 of 109. Below 80 there is still one tag, as
    // wide as the list.
    const perRow = Math.max(Math.floor((width + gap) / (minWidth + gap)), 1);
    const tagWidth = (width - (perRow - 1) * gap) / perRow;
    return (
      <Box width={width}>
        <CustomizedCollectionWidget
          itemCount={tags.length}
          crossAxisCount={perRow}
          childAspectRatio={tagWidth / tagHeight}
          mainAxisSpacing={gap}
          crossAxisSpacing={gap}
          itemBuilder={(index) => this.buildTag(tags[index] ?? "", index)}
        />
      </Box>
    );
  }

  private buildTag(tag: string, index: number): ReactNode {
    const isSelected = index === this.selected;
    const select = () => {
      this.setState(() => (this.selected = index));
      this.props.callback(tag);
    };
    return (
      <Tap
        radius={4}
        color={isSelected ? yellow : 0xfff7f7f7}
        role="radio"
        selected={isSelected}
        onTap={select}
      >
        <Box height="100%" align="center">
          <Text size={14} color={dark} weight={isSelected ? QZFonts.medium : 400} maxLines={1}>
            {tag}
          </Text>
        </Box>
      </Tap>
    );
  }
}
