/*
 * Shows countries and regions in groups, with an index of their letters at the right edge. List
 * and index drive each other: a picked letter makes the list jump, and scrolling marks the letter
 * of the group that is reached. Both directions rest on `offsetOf`, which works out places from
 * fixed heights instead of measuring them. The constants therefore have to match what `buildGroup`
 * and `buildRow` draw.
 */
import type { ReactNode } from "react";
import { CustomListScrollPhysics } from "@/common/component/custom_scroll_physics";
import { CustomizedAppBar } from "@/common/component/customized_app_bar";
import { SafeState } from "@/common/component/safe_state";
import { dark, grey, pale } from "@/common/constant/colors";
import { LetterIndex, letterIndexWidth } from "@/mine/component/letter_index";
import { type AreaCode, type AreaGroup, loadAreaCodes } from "@/mine/model/area_code";
import { Box, Column, Hairline, Stack } from "@/toolkit/layout";
import { ListRows } from "@/toolkit/list_view";
import { ScrollView } from "@/toolkit/scroll_view";
import { ViewKey } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";

const headingHeight = 32;
const lineHeight = 0.5;
const rowHeight = 48 + lineHeight;
/**
 * This close to the end, the last group counts as reached. If it is shorter than the view, its
 * heading can never get to the top.
 */
const endZone = 20;

/** Closed with the code of the chosen country or region, such as "+86". */
export class AreaSelectPage extends SafeState {
  private readonly list = new ViewKey<ScrollView>();
  private groups: AreaGroup[] = [];
  /**
   * An index into `groups`, not a letter; before the groups are loaded it points at nothing, and
   * `build` falls back to an empty letter.
   */
  private current = 0;

  protected override initState(): void {
    super.initState();
    void loadAreaCodes().then((groups) => this.setState(() => (this.groups = groups)));
  }

  private offsetOf(index: number): number {
    // Adds up the groups before `index`. One line height is taken off for each, matching the
    // negative margin in `buildGroup`. A group of two rows takes 32 + 2 × 48.5 − 0.5 = 128.5, so
    // the second group starts there; the first starts at 0.
    return this.groups
      .slice(0, index)
      .reduce((sum, { codes }) => sum + headingHeight + codes.length * rowHeight - lineHeight, 0);
  }

  private onScroll(offset: number): void {
    // Without a mounted list the end is taken as infinitely far, so this is false.
    const isAtEnd = offset > (this.list.state?.maxOffset ?? Infinity) - endZone;
    const reached = isAtEnd
      ? this.groups.length - 1
      : this.groups.findLastIndex((_, index) => this.offsetOf(index) <= offset);
    // The search gives -1 when there are no groups or when the list is pulled above its top, where
    // the offset is negative.
    const current = Math.max(reached, 0);
    // Scrolling reports far more often than the group changes, so only a change draws the page
    // again.
    if (current !== this.current) this.setState(() => (this.current = current));
  }

  private jumpTo(index: number): void {
    const list = this.list.state;
    // The last groups may start beyond the furthest offset that the list can take, so the jump is
    // capped there.
    list?.jumpTo(Math.min(this.offsetOf(index), list.maxOffset));
  }

  protected build(): ReactNode {
    const letters = this.groups.map(({ letter }) => letter);
    return (
      <Column height="100%" cross="stretch" color={0xffffffff}>
        <CustomizedAppBar context={this.context} title="选择国家和地区" />
        <Stack flex={1}>
          <CustomListScrollPhysics>
            <ScrollView
              viewKey={this.list}
              height="100%"
              onScroll={(offset) => this.onScroll(offset)}
            >
              {this.groups.map((group) => this.buildGroup(group))}
            </ScrollView>
          </CustomListScrollPhysics>
          <Box right={0} top={0} bottom={0} align="center">
            <LetterIndex
              letters={letters}
              current={letters[this.current] ?? ""}
              onSelect={(index) => this.jumpTo(index)}
            />
          </Box>
        </Stack>
      </Column>
    );
  }

  private buildGroup({ title, codes }: AreaGroup): ReactNode {
    return (
      // The next heading covers the line below the last row.
      <section key={title} style={{ marginBottom: -lineHeight }}>
        <Box height={headingHeight} color={0xfff6f6f6} padding={{ horizontal: 16 }} align="left">
          <Text size={14} weight={600} color={grey}>
            {title}
          </Text>
        </Box>
        <ListRows
          items={codes}
          keyOf={({ name }) => name}
          itemExtent={rowHeight}
          itemBuilder={this.buildRow}
        />
      </section>
    );
  }

  /**
   * A field with an arrow function, because `ListRows` gets it bare and `this` has to hold. The
   * box of 48 and the line below it make up the `rowHeight` promised as `itemExtent`; a taller row
   * would put `offsetOf` out of step.
   */
  private readonly buildRow = ({ name, code }: AreaCode): ReactNode => (
    <Tap onTap={() => this.context.route?.close(`+${code}`)}>
      <Box height={rowHeight - lineHeight} padding={{ left: 16 }} align="left">
        <Text size={16} color={dark}>{`${name} +${code}`}</Text>
      </Box>
      <Hairline margin={{ left: 16, right: letterIndexWidth }} color={pale} />
    </Tap>
  );
}
