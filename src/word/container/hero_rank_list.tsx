/*
 * Shows a web page over the full height, with its own title and back button drawn above it. Until
 * the web page reports that it has finished, a background covers it. The order of the children in
 * the stack matters: the background comes after the web page to hide it, and the title and button
 * come last so that the learner can go back while it is still loading.
 */
import type { ReactNode } from "react";
import { white } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { WebViewPage } from "@/common/container/web_view_page";
import { Box, Stack } from "@/toolkit/layout";
import { State } from "@/toolkit/state";
import { Text } from "@/toolkit/text";
import { CircleBubbleButton } from "@/word/component/circle_bubble_button";
import { HeroBackground } from "@/word/component/hero_common_widgets";

/** The winners of the live quiz, on a page of the service. */
export class HeroRankList extends State<{ url: string }> {
  /**
   * Goes from true to false once; nothing here sets it back.
   */
  private isLoading = true;
  private readonly show = () => this.setState(() => (this.isLoading = false));

  protected build(): ReactNode {
    // The page fills the area under the status bar too, so the title and the button add this inset
    // themselves.
    const { top } = this.context.screen.padding;
    return (
      <Stack height="100%">
        <WebViewPage
          url={this.props.url}
          showAppBar={false}
          safeAreaTop={false}
          finishedCallback={this.show}
        />
        {this.isLoading && <HeroBackground />}
        <Box left={0} right={0} top={top + 21} height={32} align="center">
          <Text size={18} weight={QZFonts.medium} color={white}>
            英雄榜
          </Text>
        </Box>
        <Box left={20} top={top + 21}>
          <CircleBubbleButton
            icon="images/ic_titlebar_back.png"
            iconWidth={9}
            label="返回"
            onTap={() => this.context.route?.close()}
          />
        </Box>
      </Stack>
    );
  }
}
