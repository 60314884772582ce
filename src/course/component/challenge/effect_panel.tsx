/*
 * Shows stickers in a pager with one page for each category, under a strip of tabs and a button
 * that takes the current sticker off. The effect manager holds the categories, the current sticker
 * and the download under way; the panel itself keeps just the index of the open category. A tapped
 * tab turns the pager, a swiped page reports its index back, and both end in the same step that
 * marks the tab and scrolls the strip. Taps on stickers pass a check for the barred mask before
 * they reach the manager.
 */
import type { ReactNode } from "react";
import type { Sticker } from "@/channels/duet_effect";
import { CustomActivityIndicator } from "@/common/component/custom_activity_indicator";
import { Strip } from "@/common/component/strip";
import { QZToast } from "@/common/component/toast";
import { grey, white, yellow } from "@/common/constant/colors";
import { DuetEffectManager } from "@/course/manager/duet_effect_manager";
import { AdvancedImage } from "@/packages/zr_image/advanced_image";
import { Image } from "@/toolkit/image";
import { Box, Column, Row } from "@/toolkit/layout";
import { Pager } from "@/toolkit/pager";
import { ScrollView } from "@/toolkit/scroll_view";
import { State, ViewKey } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import "@/course/component/challenge/effect_panel.css";

const headerHeight = 42;
const clearWidth = 47.5;
/** Of a tab with two characters, as most of them have. */
const tabWidth = 60;

/** Stickers for the camera's picture, by category. For `showPopup`. */
export class EffectPanel extends State {
  private readonly manager = DuetEffectManager.instance;
  private readonly tabs = new ViewKey<Strip>();
  private readonly pager = new ViewKey<Pager>();
  private category = 0;

  private readonly select = (category: number): void => {
    this.setState(() => (this.category = category));
    const width = this.context.screen.width - clearWidth;
    // Centres the tab in the strip, which is the screen less the clear button. On a screen 375
    // wide the strip has 327.5: index 3 starts at 180 and scrolls to 180 - 133.75 = 46.25, while
    // index 2 would give -13.75 and stays at 0.
    this.tabs.state?.animateTo(Math.max(category * tabWidth - (width - tabWidth) / 2, 0));
  };

  private turnTo(category: number): void {
    // The animation is not awaited, so the tab is marked at once and not when the page arrives.
    void this.pager.state?.animateToPage(category, { duration: 200 });
    this.select(category);
  }

  private async choose(sticker: Sticker, category: number, index: number): Promise<void> {
    if (this.isBarred(sticker)) {
      QZToast.showToast("好友之间，坦诚相见~");
    } else if (sticker === this.manager.currentEffect.value) {
      await this.manager.clearEffect();
    } else {
      // The manager is told the sticker's place, so `index` must count within the `effectList` of
      // that category.
      await this.manager.setEffect(category, index);
    }
  }

  /** Friends see each other without the mask for strangers. */
  private isBarred(sticker: Sticker): boolean {
    return this.manager.isRtcMode && sticker === this.manager.strangerMask;
  }

  protected build(): ReactNode {
    const { width, padding } = this.context.screen;
    // Empty until the manager has its list; the panel can be open before that.
    const categories = this.manager.effectCategoryList.value ?? [];
    return (
      <Column width={width} cross="stretch" color={0xf2202020} radius={[16, 16, 0, 0]}>
        <Row height={headerHeight}>
          <Tap label="取消贴纸" onTap={() => void this.manager.clearEffect()}>
            <Box width={clearWidth} height={headerHeight} align="center">
              <Image name="images/ic_clear_effect.png" width={17} height={17} />
            </Box>
          </Tap>
          <Strip viewKey={this.tabs} role="tablist" flex={1}>
            {categories.map(({ name }, index) => this.buildTab(name, index))}
          </Strip>
        </Row>
        <Box height={300 + padding.bottom} padding={{ bottom: padding.bottom }}>
          <Pager
            viewKey={this.pager}
            itemCount={categories.length}
            itemBuilder={this.buildPage}
            onPageChanged={this.select}
          />
        </Box>
      </Column>
    );
  }

  /**
   * Two characters of size 15 with 15 of padding on either side make the 60 of `tabWidth`; a
   * change here has to be made there too, or the strip no longer centres the tab.
   */
  private buildTab(name: string, index: number): ReactNode {
    const isSelected = index === this.category;
    return (
      <Tap key={index} role="tab" selected={isSelected} onTap={() => this.turnTo(index)}>
        <Column height={headerHeight} main="center" padding={{ horizontal: 15 }}>
          <Text size={15} weight={600} color={isSelected ? white : grey}>
            {name}
          </Text>
          {isSelected && (
            <Box
              left="50%"
              bottom={0}
              margin={{ left: -15 }}
              width={30}
              height={1.5}
              color={yellow}
            />
          )}
        </Column>
      </Tap>
    );
  }

  /**
   * A field, so that the pager gets the same function at each build. A category without a list
   * gives an empty grid.
   */
  private readonly buildPage = (category: number): ReactNode => (
    <ScrollView height="100%">
      <div className="effect-grid">
        {this.manager.effectCategoryList.value?.[category]?.effectList.map((sticker, index) =>
          this.buildCell(sticker, category, index),
        )}
      </div>
    </ScrollView>
  );

  /**
   * The border is there for unselected stickers too, merely transparent, so the icon does not
   * shift when it is chosen. For a barred one, destination-in keeps the icon's own colours and
   * scales its opacity by the alpha 0x80, about half.
   */
  private buildCell(sticker: Sticker, category: number, index: number): ReactNode {
    const { currentEffect, downloadingEffect } = this.manager;
    const isSelected = sticker === currentEffect.value;
    const isBarred = this.isBarred(sticker);
    return (
      <Tap
        key={sticker.id}
        role="checkbox"
        label={`贴纸${index + 1}`}
        selected={isSelected}
        onTap={() => void this.choose(sticker, category, index)}
      >
        <Box left={0} top={0} width="100%" height="100%" align="center">
          <Box
            width={54}
            height={54}
            radius={2}
            border={{ width: 1.5, color: isSelected ? white : 0 }}
            align="center"
          >
            <AdvancedImage
              url={sticker.iconUrl}
              width={45}
              height={45}
              color={isBarred ? 0x80000000 : undefined}
              colorBlendMode="destination-in"
            />
          </Box>
        </Box>
        <Box left={40} top={40} right={0} bottom={0} align="center">
          {this.buildMark(sticker, isBarred, sticker === downloadingEffect.value)}
        </Box>
      </Tap>
    );
  }

  /**
   * The order decides: a barred sticker shows the ban even if it is already on the phone, and one
   * that exists shows nothing, so the spinner and the download mark are left for those still to be
   * fetched.
   */
  private buildMark(sticker: Sticker, isBarred: boolean, isDownloading: boolean): ReactNode {
    if (isBarred) return <Image name="images/ic_ban.png" width={15} height={15} />;
    if (sticker.isExists) return null;
    if (isDownloading) return <CustomActivityIndicator radius={6.5} lineWidth={2} />;
    return <Image name="images/ic_effect_download.png" width={15} height={15} />;
  }
}
