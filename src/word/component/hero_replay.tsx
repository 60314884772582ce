/*
 * Plays a film and, below it, moves a list of remarks up by one row each second. Visibility drives
 * both: the film plays or pauses with it, and the list rests while the view is hidden. The end of
 * the film calls onComplete at once, a failure calls it after a pause. The film and the timers are
 * handed to the view through own.
 */
import type { ReactNode } from "react";
import { ObserveVisibilityState } from "@/common/component/observe_visibility_state";
import { QZCircleAvatar } from "@/common/component/qz_circle_avatar";
import { white } from "@/common/constant/colors";
import { screenHeight, screenWidth } from "@/common/util/ui_utils";
import { VideoPlayer } from "@/packages/zr_video_player_qz/video_player";
import { VideoPlayerController } from "@/packages/zr_video_player_qz/video_player_controller";
import { Box, Row } from "@/toolkit/layout";
import { ScrollView } from "@/toolkit/scroll_view";
import { ViewKey } from "@/toolkit/state";
import { Text } from "@/toolkit/text";
import { Timer } from "@/toolkit/timer";
import type { Barrage } from "@/word/model/hero_event";

interface HeroReplayProps {
  vid: string;
  broadcasts: readonly Barrage[];
  onComplete: () => void;
}

const rowHeight = 34;
const rowGap = 10;
/** Without a network the next film fails as well. */
const pauseAfterFailure = 3000;
/**
 * Used as a mask, so rows fade near the upper and lower edge of the list and are opaque between
 * 25% and 90% of its height.
 */
const fade = "linear-gradient(transparent, black 25%, black 90%, transparent)";

/** A film about the live quiz, and what others say of it. */
export class HeroReplay extends ObserveVisibilityState<HeroReplayProps> {
  /**
   * Made once from the first props. A later vid isn't picked up here, so another film needs a new
   * view, which the owner gets by changing the key.
   */
  private readonly film = this.own(VideoPlayerController.videoId(this.props.vid));
  private readonly rows = new ViewKey<ScrollView>();

  protected override initState(): void {
    super.initState();
    // Reads the props when it is called, so the newest callback is used even if the owner has
    // rebuilt since.
    const goOn = () => this.props.onComplete();
    const goOnLater = () => void this.own(Timer.once(pauseAfterFailure, goOn));
    this.film.addStatusListener({ onCompleted: goOn, onFailed: goOnLater });
    // A failure can show as a rejected promise here or as a status in the listener above, and both
    // lead to the delayed step.
    this.film.initialize().catch(goOnLater);
    this.own(Timer.periodic(1000, () => this.showNextRow()));
  }

  protected override onVisibilityChange(isVisible: boolean): void {
    // Nothing else in this class starts the film.
    void (isVisible ? this.film.play() : this.film.pause());
  }

  private showNextRow(): void {
    // The list has no state until it is mounted, and a tick before that is skipped.
    const { state } = this.rows;
    if (!this.isVisible || !state) return;
    // Rounding to whole rows keeps the rows aligned even if a glide has stopped short: an offset
    // of 60 counts as row 2, so the list goes on to row 3, at 102.
    const row = Math.round(state.offset / rowHeight) + 1;
    state.glideTo(row * rowHeight, { duration: 200 });
  }

  /** As many rows as the screen has room for. */
  private get listHeight(): number {
    const { top, bottom } = this.padding;
    // What is left below the fixed upper area and the film, which is 16 to 9 and 40 narrower than
    // the screen. At 375 by 667 that is about 182.6. With insets of 20 in total, 4 whole rows fit,
    // and the height is 4 * 34 + 10 = 146.
    const room = screenHeight() - 296 - ((screenWidth() - 40) * 9) / 16;
    if (room > 254) return 214;
    const rows = Math.floor((room - top - bottom - rowGap) / rowHeight);
    return Math.min(room >= 166 ? 146 : 113, rows * rowHeight + rowGap);
  }

  protected build(): ReactNode {
    return (
      <>
        <div style={{ aspectRatio: "16 / 9", borderRadius: 10, overflow: "hidden" }}>
          <VideoPlayer controller={this.film} fit="fitWidth" placeHolderChild={<Box />} />
        </div>
        <Box height={this.listHeight} padding={{ bottom: rowGap }}>
          <div inert style={{ height: "100%", WebkitMaskImage: fade, maskImage: fade }}>
            <ScrollView viewKey={this.rows} height="100%">
              {this.props.broadcasts.map(({ text, avatar }, index) => (
                <Row key={index} height={rowHeight} gap={12} padding={{ bottom: rowGap }}>
                  <QZCircleAvatar radius={12} avatarUrl={avatar} />
                  <Box flex={1}>
                    <Text color={white} maxLines={1}>
                      {text}
                    </Text>
                  </Box>
                </Row>
              ))}
            </ScrollView>
          </div>
        </Box>
      </>
    );
  }
}
