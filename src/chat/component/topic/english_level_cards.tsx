import type { ReactNode } from "react";
import { englishLevelState } from "@/chat/component/topic/english_level_services";
import { OutlinedButton } from "@/chat/component/topic/outlined_button";
import { ShadowCloseButton } from "@/chat/component/topic/shadow_close_button";
import { type EnglishLevel, localEnglishLevelList } from "@/chat/model/english_level";
import { openVideoChatPage } from "@/chat/util/chat_tools";
import { SafeState } from "@/common/component/safe_state";
import { dark } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { onQZEvent } from "@/common/util/applog";
import { showCommonDialog } from "@/common/util/dialog_queue";
import { homeKey } from "@/common/util/home_key";
import { Animated } from "@/toolkit/animated";
import type { Animation } from "@/toolkit/animation";
import { Image } from "@/toolkit/image";
import { Box, Column, Stack } from "@/toolkit/layout";
import { Pager } from "@/toolkit/pager";
import { Tap } from "@/toolkit/tap";
import { Span, Text } from "@/toolkit/text";

const glowSize = 188;
const badgeWidth = 160;

interface EnglishLevelCardsProps {
  initIndex?: number | undefined;
  showButton?: boolean;
}

const lookAt = (index: number) => (page: number) => {
  const distance = Math.abs(page - index);
  return { transform: `scale(${1 - distance / 5})`, opacity: Math.max(1 - distance / 2, 0) };
};

/** The titles that a learner can reach, one card each. */
export class EnglishLevelCards extends SafeState<EnglishLevelCardsProps> {
  private currentIndex = 0;

  protected override initState(): void {
    super.initState();
    const first = this.props.initIndex ?? englishLevelState.userEnglishLevel - 1;
    this.currentIndex = Math.min(Math.max(first, 0), localEnglishLevelList.length - 1);
  }

  private buildCard(index: number, position: Animation): ReactNode {
    const englishLevel = localEnglishLevelList[index];
    return (
      englishLevel && (
        <Animated by={position} className="fill" style={lookAt(index)}>
          <LevelCard
            englishLevel={englishLevel}
            isMyTitle={index === englishLevelState.userEnglishLevel - 1}
            isCurrent={index === this.currentIndex}
          />
        </Animated>
      )
    );
  }

  private readonly close = (): void => this.context.route?.close();

  private readonly startChat = (): void => {
    this.close();
    void openVideoChatPage({ autoMatch: true, enterFrom: "english_level_cards" });
  };

  protected build(): ReactNode {
    const { screen } = this.context;
    const { top, bottom } = screen.padding;
    const { showButton = true } = this.props;
    const blur = "blur(10px)";
    return (
      <div style={{ backdropFilter: blur, WebkitBackdropFilter: blur }}>
        <Stack width={screen.width} height={screen.height} color={0xb3000000}>
          <Box top={top} bottom={bottom} left={0} right={0}>
            <Tap height="100%" label="关闭" feedback={false} onTap={this.close} />
          </Box>
          <div className="fill" style={{ pointerEvents: "none" }}>
            <Column height="100%" padding={{ top, bottom }}>
              <Box flex={3} />
              <div style={{ width: "100%", height: 385, pointerEvents: "auto" }}>
                <Pager
                  itemCount={localEnglishLevelList.length}
                  initialPage={this.currentIndex}
                  viewportFraction={0.5}
                  onRest={(index) => this.setState(() => (this.currentIndex = index))}
                  itemBuilder={(index, position) => this.buildCard(index, position)}
                />
              </div>
              <Box height={56} />
              <div style={{ pointerEvents: "auto" }}>
                {showButton && <OutlinedButton title="去闪聊" onTap={this.startChat} />}
              </div>
              <Box flex={2} />
            </Column>
          </div>
          <ShadowCloseButton />
        </Stack>
      </div>
    );
  }
}

/** Shows the cards, at first the learner's own unless `initIndex` names another. */
export async function showEnglishLevelCards(
  options: EnglishLevelCardsProps & { enterFrom?: string | undefined } = {},
): Promise<void> {
  const { enterFrom = "mine", ...cards } = options;
  onQZEvent("enter_user_class", { extMap: { enter_from: enterFrom } });
  await showCommonDialog({
    context: homeKey.context,
    builder: () => <EnglishLevelCards {...cards} />,
    barrierColor: 0x01000000,
  });
}

interface LevelCardProps {
  englishLevel: EnglishLevel;
  isMyTitle: boolean;
  isCurrent: boolean;
}

function LevelCard({ englishLevel, isMyTitle, isCurrent }: LevelCardProps) {
  const { level, levelTitle, descCard } = englishLevel;
  return (
    <Stack height="100%">
      {isCurrent && (
        <Box top={0} left={0} right={0} align="center">
          <Image name={`images/level/light_m${level}.png`} width={glowSize} height={glowSize} />
        </Box>
      )}
      <Box
        top={81}
        left={0}
        right={0}
        radius={16}
        color={0xffffffff}
        padding={{ top: 79, horizontal: 12, bottom: 12 }}
      >
        <Stack height={209} radius={12} color={0xfff5f5f5}>
          <Box top={24} left={0} right={0}>
            <Text size={24} weight={QZFonts.medium} color={dark} align="center">
              {levelTitle}
            </Text>
          </Box>
          <Box top={69} left={0} right={0}>
            <Description text={descCard} />
          </Box>
        </Stack>
      </Box>
      <Box top={27} left={0} right={0} align="center">
        <Image name={`images/level/badge_m${level}.png`} width={badgeWidth} />
      </Box>
      {isMyTitle && (
        <Box top={357} left={0} right={0} align="center">
          <Image name="images/level/my_title.png" height={28} label="我的称号" />
        </Box>
      )}
    </Stack>
  );
}

/** The numbers of a description stand out. */
function Description({ text }: { text: string }) {
  return (
    <Text size={18} color={dark} align="center">
      {text.split(" ").map((piece, index) => (
        <Span key={index} weight={/^[+-]?\d+$/.test(piece) ? QZFonts.medium : 400}>
          {`${piece} `}
        </Span>
      ))}
    </Text>
  );
}
