import type { ReactNode } from "react";
import { CircleBar } from "@/common/component/circle_bar";
import { SafeState } from "@/common/component/safe_state";
import { VolumeEffect } from "@/common/component/volume_effect";
import { QZFonts } from "@/common/constant/fonts";
import { playSound } from "@/common/util/audio_player";
import { SlidingEntrance } from "@/course/component/class/sliding_entrance";
import { RecordSentenceLevel } from "@/course/model/speech_result";
import { RecorderPlugin } from "@/course/plugin/recorder_plugin";
import type { EnhanceClassState } from "@/course/redux/state/enhance_class_state";
import { Image } from "@/toolkit/image";
import { Box, Column, Row, Stack } from "@/toolkit/layout";
import { Lottie } from "@/toolkit/lottie";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { Timer } from "@/toolkit/timer";
import type { SoundPlayer } from "@/toolkit/sound";

interface ClassInteractPanelProps {
  state: EnhanceClassState;
  isLastSentence: boolean;
  /** Whether the learner chooses what follows a score. */
  showOptions: boolean;
  onRecord: () => void;
  onListenAgain: () => void;
  onReadAgain: () => void;
  onNext: () => void;
}

const dark = 0xff202020;
const tipWait = 300;
const scoringWait = 1500;

/** Has the learner read a sentence aloud, and shows how it was. */
export class ClassInteractPanel extends SafeState<ClassInteractPanelProps> {
  private phase: "tip" | "recording" | "scoring" = "tip";
  private left = 0;
  private tip: SoundPlayer | null = null;
  private turnTimers: Timer[] = [];

  private get isReading(): boolean {
    return this.props.state.status === "FollowReading";
  }

  protected override initState(): void {
    super.initState();
    this.own(Timer.once(tipWait, () => this.startTurn()));
  }

  protected override didUpdateWidget(old: ClassInteractPanelProps): void {
    if ((old.state.status === "FollowReading") === this.isReading) return;
    this.endTurn();
    if (this.isReading) this.startTurn();
  }

  /** A short sound says that it is the learner's turn. */
  private startTurn(): void {
    if (!this.isReading) return;
    this.phase = "tip";
    const record = () => this.record();
    this.tip = playSound("sound.wav", { onComplete: record, onError: record });
  }

  private record(): void {
    if (!this.mounted || !this.isReading || this.phase !== "tip") return;
    const { followReadDuration } = this.props.state;
    this.setState(() => {
      this.phase = "recording";
      this.left = Math.round(followReadDuration / 1000);
    });
    this.props.onRecord();
    // A recording ends also under another page.
    this.turnTimers = [
      Timer.once(followReadDuration, () => RecorderPlugin.instance.endRecording()),
      Timer.once(followReadDuration + scoringWait, () =>
        this.setState(() => (this.phase = "scoring")),
      ),
    ];
  }

  private endTurn(): void {
    void this.tip?.stop();
    for (const timer of this.turnTimers.splice(0)) timer.cancel();
  }

  protected override dispose(): void {
    this.endTurn();
    RecorderPlugin.instance.cancelRecording();
    super.dispose();
  }

  protected build(): ReactNode {
    const { isReading } = this;
    const logo = isReading ? "images/ic_logo_cat.png" : "images/ic_logo_cat_blank.png";
    return (
      <SlidingEntrance>
        <Stack padding={{ top: 30 }}>
          <Column
            cross="stretch"
            gap={24}
            color={0xffffffff}
            radius={[10, 10, 0, 0]}
            padding={{ horizontal: 15, top: 24, bottom: 15 + this.padding.bottom }}
          >
            {this.buildSentence()}
            <Row main="center" minHeight={75}>
              {isReading ? this.buildTurn() : this.buildResult()}
            </Row>
          </Column>
          <Row left={0} right={0} top={0} main="center">
            <Stack width={99} height={30}>
              <Image name={logo} width={99} height={30} />
              {!isReading && <Score state={this.props.state} />}
            </Stack>
          </Row>
        </Stack>
      </SlidingEntrance>
    );
  }

  private buildSentence(): ReactNode {
    const { subtitle, scoreResult } = this.props.state;
    const { english, chinese } = (this.isReading ? subtitle : scoreResult) ?? {};
    return (
      <Column cross="start" gap={7} padding={{ top: this.isReading ? 0 : 24 }}>
        <Text size={20} family={QZFonts.Avenir_Heavy} color={dark}>
          {english}
        </Text>
        <Text size={15} color={dark}>
          {chinese}
        </Text>
      </Column>
    );
  }

  private buildTurn(): ReactNode {
    if (this.phase === "tip") return null;
    if (this.phase === "scoring") {
      return (
        <Column gap={12}>
          <Lottie name="assets/lottie/recorder_loading.json" width={76} height={43} repeat />
          <Text size={12} color={dark}>
            打分中
          </Text>
        </Column>
      );
    }
    const { followReadDuration } = this.props.state;
    const total = Math.round(followReadDuration / 1000);
    return (
      <Column gap={12}>
        <Stack width={50} height={50}>
          <CircleBar
            duration={followReadDuration}
            autoAnimation
            onProgress={(seconds) => {
              const left = total - seconds;
              if (left !== this.left) this.setState(() => (this.left = left));
            }}
          />
          <Box left={0} top={0} width={48} height={48} align="center">
            <VolumeEffect />
          </Box>
        </Stack>
        <Text size={12} color={dark}>{`${this.left}s`}</Text>
      </Column>
    );
  }

  private buildResult(): ReactNode {
    const { state, showOptions, isLastSentence, onListenAgain, onReadAgain, onNext } = this.props;
    if (showOptions) {
      return (
        <Row gap={45}>
          <Option icon="images/ic_class_retry.png" label="重听" onTap={onListenAgain} />
          <Option icon="images/chat/ic_mic.png" label="再读一次" isMain onTap={onReadAgain} />
          <Option
            icon="images/ic_next.png"
            label={isLastSentence ? "继续" : "下一句"}
            onTap={onNext}
          />
        </Row>
      );
    }
    const isBad = isBadLevel(state.scoreResult?.level);
    const isPerfect = (state.scoreResult?.score ?? 0) >= 90;
    return (
      <Column gap={15}>
        {isBad ? (
          <Image name="images/ic_bad_score.png" width={14.5} height={14} />
        ) : (
          <Image name="images/ic_perfect_score.png" width={48} height={48} />
        )}
        <Text size={12} color={dark}>
          {isBad ? "再接再厉" : isPerfect && "完美跟读"}
        </Text>
      </Column>
    );
  }
}

function isBadLevel(level: RecordSentenceLevel | undefined): boolean {
  return level !== RecordSentenceLevel.excellent && level !== RecordSentenceLevel.middle;
}

function Score({ state: { scoreResult } }: { state: EnhanceClassState }) {
  const color = isBadLevel(scoreResult?.level) ? 0xffe82424 : 0xff2a4dff;
  return (
    <Row left={0} right={0} top={20} main="center" cross="baseline">
      <Text family="DINCondensed" weight={700} size={30} color={color}>
        {scoreResult?.score}
      </Text>
      <Text size={18} color={color}>
        分
      </Text>
    </Row>
  );
}

interface OptionProps {
  icon: string;
  label: string;
  isMain?: boolean;
  onTap: () => void;
}

function Option({ icon, label, isMain = false, onTap }: OptionProps) {
  return (
    <Tap onTap={onTap}>
      <Column gap={15}>
        <Box
          width={48}
          height={48}
          radius={24}
          align="center"
          {...(isMain ? { color: 0xfffde234 } : { border: { width: 1, color: 0xffdedede } })}
        >
          <Image name={icon} width={18} height={18} />
        </Box>
        <Text size={12} color={dark}>
          {label}
        </Text>
      </Column>
    </Tap>
  );
}
