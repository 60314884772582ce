/*
 * Draws one scrolling strip with the filters of all categories and up to three tabs above it, and
 * applies or clears a filter on a tap. The categories and the current filter live in the shared
 * manager, while the panel itself keeps just the selected tab and the position of the yellow
 * slider. Control runs both ways: a tapped tab scrolls the strip, and a scrolled strip selects the
 * tab. Both ways meet in select, which moves the slider and redraws.
 */
import type { ReactNode } from "react";
import type { Filter } from "@/channels/duet_effect";
import { Strip } from "@/common/component/strip";
import { grey, white, yellow } from "@/common/constant/colors";
import { DuetEffectManager } from "@/course/manager/duet_effect_manager";
import { AdvancedImage } from "@/packages/zr_image/advanced_image";
import { Animated } from "@/toolkit/animated";
import { AnimationController } from "@/toolkit/animation";
import { Image } from "@/toolkit/image";
import { Box, Column, Row, Stack } from "@/toolkit/layout";
import { State, ViewKey } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";

/**
 * Width of one filter in the strip. The starts of the categories are computed from it and not
 * measured, so a filter drawn wider or narrower would make the tabs lead to the wrong place.
 */
const itemWidth = 67.5;
const iconSize = 45;
const sliderWidth = 30;
/**
 * The row of tabs is padded by margin - 10 and each tab adds 10 of its own, so the first tab's
 * name begins at 45, where the slider also stands at first.
 */
const margin = 45;
const tabPlaces = ["left", "center", "right"] as const;

/** Filters for the camera's picture, with tabs that lead to the first categories. For `showPopup`. */
export class FilterPanel extends State {
  private readonly manager = DuetEffectManager.instance;
  private readonly strip = new ViewKey<Strip>();
  /**
   * Its value is the slider's left edge in pixels and not a share from 0 to 1, hence the infinite
   * upper bound.
   */
  private slider!: AnimationController;
  private tab = 0;

  protected override initState(): void {
    this.slider = this.own(new AnimationController({ value: margin, upperBound: Infinity }));
    void this.manager.loadData();
  }

  /** Where the tabs' categories begin in the strip. */
  private get starts(): number[] {
    // Categories with 10, 4 and 6 filters give 0, 675 and 945. An empty category shares its start
    // with the next one, and followStrip then picks the later of the two.
    const starts: number[] = [];
    let start = 0;
    for (const { effectList } of this.manager.filterCategoryList.value ?? []) {
      starts.push(start);
      start += effectList.length * itemWidth;
    }
    // Categories after the third have no tab, but their filters still stand in the strip. While
    // those are in view the third tab stays selected.
    return starts.slice(0, tabPlaces.length);
  }

  private readonly followStrip = (offset: number): void => {
    // iOS lets a row be pulled beyond its start.
    this.select(this.starts.findLastIndex((start) => start <= Math.max(offset, 0)));
  };

  private select(tab: number): void {
    // Scrolling calls this again and again. Without the early return each call would start the
    // animation anew and redraw the panel.
    if (tab === this.tab) return;
    const { width } = this.context.screen;
    // On a screen 375 wide the slider stops at 45, 172.5 or 300.
    const lefts = [margin, (width - sliderWidth) / 2, width - sliderWidth - margin];
    void this.slider.animateTo(lefts[tab] ?? margin, { duration: 150 });
    this.setState(() => (this.tab = tab));
  }

  protected build(): ReactNode {
    const { width, padding } = this.context.screen;
    const categories = this.manager.filterCategoryList.value ?? [];
    return (
      <Stack width={width} height={148 + padding.bottom} color={0xf2202020} radius={[16, 16, 0, 0]}>
        {categories.length > 0 && (
          <>
            <Row role="tablist" left={0} right={0} top={0} padding={{ horizontal: margin - 10 }}>
              {tabPlaces.map((place, index) => (
                <Box key={place} flex={1} align={place}>
                  {this.buildTab(categories[index]?.name, index)}
                </Box>
              ))}
            </Row>
            <Box left={0} top={35}>
              <Animated by={this.slider} style={(left) => ({ transform: `translateX(${left}px)` })}>
                <Box width={sliderWidth} height={1.5} color={yellow} />
              </Animated>
            </Box>
            <Box left={3} right={3} top={38} bottom={padding.bottom}>
              <Strip viewKey={this.strip} height="100%" onScroll={this.followStrip}>
                {categories.flatMap(({ effectList }) =>
                  effectList.map((filter) => this.buildFilter(filter)),
                )}
              </Strip>
            </Box>
          </>
        )}
      </Stack>
    );
  }

  private buildTab(name: string | undefined, index: number): ReactNode {
    // With fewer than three categories a tab has no name. Its box is still laid out, so the other
    // tabs keep their places.
    if (name === undefined) return null;
    const isSelected = index === this.tab;
    const open = () => {
      // Scrolls to the start of the category, so that followStrip arrives at the same tab. A tap
      // on the selected tab leaves the strip where it is.
      if (!isSelected) this.strip.state?.animateTo(this.starts[index] ?? 0);
      this.select(index);
    };
    return (
      <Tap role="tab" selected={isSelected} padding={{ top: 9, horizontal: 10 }} onTap={open}>
        <Text size={15} weight={500} color={isSelected ? white : grey}>
          {name}
        </Text>
      </Tap>
    );
  }

  private buildFilter(filter: Filter): ReactNode {
    // Compared by identity: the current filter must be the very object from the category list, as
    // an equal copy would not be marked.
    const isSelected = filter === this.manager.currentFilter.value;
    const choose = () => {
      // A second tap on the chosen filter takes it off, so no separate entry for "no filter" is
      // needed.
      if (isSelected) this.manager.clearFilter();
      else void this.manager.switchFilter(filter);
    };
    return (
      <Tap key={filter.id} role="checkbox" selected={isSelected} height="100%" onTap={choose}>
        <Column width={itemWidth} height="100%" main="end" padding={{ bottom: 18 }} gap={9}>
          <Stack width={iconSize} height={iconSize}>
            <AdvancedImage
              url={filter.iconUrl}
              width={iconSize}
              height={iconSize}
              fit="cover"
              decoration={{ radius: iconSize / 2, clip: true }}
            />
            {isSelected && (
              <Box
                left={0}
                top={0}
                width={iconSize}
                height={iconSize}
                radius={iconSize / 2}
                color={0x80000000}
                align="center"
              >
                <Image name="images/ic_effect_chosen.png" width={15} height={15} />
              </Box>
            )}
          </Stack>
          <Text size={12} weight={300} color={white} maxLines={1}>
            {filter.name}
          </Text>
        </Column>
      </Tap>
    );
  }
}
