import type { ReactNode } from "react";
import { SimpleButton } from "@/common/component/customized_button";
import { AllRouteAware } from "@/common/component/route_aware";
import { asset, Images } from "@/common/constant/images";
import { ChallengePlaybackMask } from "@/course/component/duet_challenge/challenge_playback_mask";
import { isCovered } from "@/course/component/duet_challenge/is_covered";
import type { DuetPlaybackManager } from "@/course/manager/duet_playback_manager";
import { Box, Stack } from "@/toolkit/layout";
import { platform } from "@/toolkit/platform";
import { State } from "@/toolkit/state";

interface DuetPlayBackPageProps {
  replay: DuetPlaybackManager;
  /** From the safe area to the picture. */
  topMargin: number;
  teacher: { name: string; avatar: string };
  /** Whether English lines were shown. */
  practice: boolean;
  /** What came of the challenge. */
  children?: ReactNode;
}

/** Lies over the learner's film, which rests while it is not in front. */
export class DuetPlayBackPage extends AllRouteAware(State<DuetPlayBackPageProps>) {
  protected override initState(): void {
    this.settle();
    this.own(platform.lifecycleChanges.listen(() => this.settle()));
  }

  override didPushNext(): void {
    this.settle();
  }

  override didPopNext(): void {
    this.settle();
  }

  private settle(): void {
    this.props.replay.setResting("cover", isCovered(this.context));
  }

  protected build(): ReactNode {
    const { replay, topMargin, teacher, practice, children } = this.props;
    return (
      <Stack height="100%">
        <Box left={0} right={0} top={topMargin}>
          <ChallengePlaybackMask replay={replay} teacher={teacher} showEnglish={practice} />
        </Box>
        <Box left={10} top={10}>
          <SimpleButton
            width={35}
            height={35}
            label="关闭"
            onPressed={() => this.context.route?.close()}
          >
            {asset(Images.closeIcon)}
          </SimpleButton>
        </Box>
        <Box left={0} right={0} bottom={0}>
          {children}
        </Box>
      </Stack>
    );
  }
}
