import { CustomizedProgressIndicator } from "@/common/component/customized_progress_indicator";
import type { ClassFilm } from "@/course/manager/class_film";
import type { EnhanceClassState } from "@/course/redux/state/enhance_class_state";
import { videoFitStrategy } from "@/course/util/video_fit";
import { VideoPlayer } from "@/packages/zr_video_player_qz/video_player";
import { Box, Stack } from "@/toolkit/layout";
import { useLive, useViewContext } from "@/toolkit/view_context";

interface VideoPlayerWidgetProps {
  film: ClassFilm;
  state: EnhanceClassState;
}

const usualRatio = 16 / 9;

/** The picture of a lesson. */
export function VideoPlayerWidget({ film, state: { lesson, video } }: VideoPlayerWidgetProps) {
  const { screen } = useViewContext();
  const player = useLive(film.shown);
  const isLoading = useLive(film.isLoading);
  const { width, height } = video ?? {};
  const ratio = width && height ? height / width : usualRatio;
  const landscape = lesson.isLandscapeMode;
  return (
    <Stack
      height="100%"
      color={0xff000000}
      padding={{ bottom: landscape ? 0 : screen.padding.bottom }}
    >
      {player && (
        <VideoPlayer controller={player} fit={videoFitStrategy(screen, ratio, { landscape })} />
      )}
      {isLoading && (
        <Box left={0} top={0} width="100%" height="100%" align="center">
          <CustomizedProgressIndicator progressColor={0xffffffff} />
        </Box>
      )}
    </Stack>
  );
}
