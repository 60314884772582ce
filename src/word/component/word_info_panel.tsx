/*
 * Draws a word's spelling, phonetic and meanings over the lower half of the screen, with a line
 * about the film for some cards. Sizes and line limits follow the height of the screen.
 */
import { AutoSizeText } from "@/common/component/auto_size_text";
import { white } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { Box, Column } from "@/toolkit/layout";
import { Text } from "@/toolkit/text";
import { useViewContext } from "@/toolkit/view_context";
import type { VideoFeed } from "@/word/model/video_feed";
import { videoTextFilter } from "@/word/util/video_text_filter";

interface WordInfoPanelProps {
  videoFeed: VideoFeed;
  /** The room kept free under the texts. */
  paddingBottom: number;
}

/** The word and its meanings, over the lower part of its film. */
export function WordInfoPanel({ videoFeed, paddingBottom }: WordInfoPanelProps) {
  const { width, height } = useViewContext().screen;
  const { wordItem: card, title } = videoFeed;
  // A feed without a word has no panel. The hook has to stay above this return, since hooks must
  // run on every render.
  if (!card) return null;
  // A screen exactly 667 high counts as small: two lines of meanings at size 16 instead of three
  // at 17.
  const isLarge = height > 667;
  // In the film's line the push text wins, and the filtered title steps in when that is null or
  // undefined.
  const hasVideoText = card.source === 2 || card.source === 3;
  // The column takes just under half the height, 398.4 on a screen 800 high. Its texts are packed
  // at the bottom, so a missing phonetic or film line leaves no gap.
  return (
    <Column
      width={width}
      height={0.498 * height}
      main="end"
      cross="start"
      padding={{ left: 20, right: 94, bottom: paddingBottom }}
      background="linear-gradient(transparent, #00000099 68%)"
    >
      <div style={{ width: "100%", textShadow: "0 1px 1px #0000004c" }}>
        <AutoSizeText
          maxLines={1}
          style={{ color: white, family: QZFonts.Avenir_Heavy }}
          maxFontSize={isLarge ? 28 : 26}
          minFontSize={20}
        >
          {card.vocabulary ?? ""}
        </AutoSizeText>
      </div>
      {card.phonetic && (
        <Box margin={{ top: isLarge ? 4 : 0 }}>
          <Text size={isLarge ? 17 : 16} color={white}>
            /{card.phonetic}/
          </Text>
        </Box>
      )}
      <Text
        size={isLarge ? 17 : 16}
        weight={QZFonts.medium}
        color={white}
        maxLines={isLarge ? 3 : 2}
      >
        {card.basicExplains.join("\n").trim()}
      </Text>
      {hasVideoText && (
        <Box margin={{ top: 16 }}>
          <Text size={14} color={0xffdbdbdb} maxLines={2}>
            {card.pushText ?? videoTextFilter(title)}
          </Text>
        </Box>
      )}
    </Column>
  );
}
