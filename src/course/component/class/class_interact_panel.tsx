/*
 * Draws the sheet on which a sentence is read aloud and then judged. Everything shown follows from
 * the state: while its status is "FollowReading" there are the sentence and the current turn, and
 * otherwise the scored sentence with its score and then praise or options. The panel changes
 * nothing in the state and reports taps through its three callbacks. The functions at the top turn
 * the progress of an Entrance, from 0 to 1, into a style.
 */
import type { ReactNode } from "react";
import { CircleBar } from "@/common/component/circle_bar";
import { VolumeEffect } from "@/common/component/volume_effect";
import { dark, yellow } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { Entrance } from "@/course/component/class/entrance";
import { isWellRead } from "@/course/model/speech_result";
import type { EnhanceClassState } from "@/course/redux/state/enhance_class_state";
import type { MovingStyle } from "@/toolkit/animated";
import { cubic } from "@/toolkit/animation";
import { Image } from "@/toolkit/image";
import { Box, Column, Row, Stack } from "@/toolkit/layout";
import { Lottie } from "@/toolkit/lottie";
import { State } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { useViewContext } from "@/toolkit/view_context";

interface ClassInteractPanelProps {
  state: EnhanceClassState;
  onListenAgain: () => void;
  onReadAgain: () => void;
  onNext: () => void;
}

/**
 * Starts fast and comes to rest slowly.
 */
const curve = cubic(0.14, 1, 0.34, 1);

/** Comes up by a share of its own height while it fades in, between two points of the whole way. */
const rise =
  (share: number, begin = 0, end = 1) =>
  (value: number): MovingStyle => {
    // The progress is cut to the part between begin and end. With begin 0.1875 and a duration of
    // 800 nothing moves for the first 150, so the Chinese line follows the English one.
    const way = curve(Math.min(Math.max((value - begin) / (end - begin), 0), 1));
    // With a share of 0.4 the element starts 40% of its height too low and ends in its place.
    return { opacity: way, transform: `translateY(${(1 - way) * share * 100}%)` };
  };

const grow = (value: number): MovingStyle => ({ opacity: value, transform: `scale(${value})` });

const growAndRise = (value: number): MovingStyle => {
  // Done after three quarters of the time. The opacity of rise is the way covered, so it serves as
  // the scale too.
  const { opacity, transform } = rise(0.5, 0, 0.75)(value);
  // The shift stands before the scale, so it is not shrunk along with the element: half way it is
  // still 25% of the full height.
  return { opacity: opacity ?? 1, transform: `${transform} scale(${opacity})` };
};

/** The sentence that the learner reads aloud, and then how it was. */
export function ClassInteractPanel(props: ClassInteractPanelProps) {
  const { state } = props;
  const { bottom } = useViewContext().screen.padding;
  // Any other status counts as read, so the parent should show the panel just for statuses that
  // fit one of the two faces.
  const isReading = state.status === "FollowReading";
  const logo = isReading ? "images/ic_logo_cat.png" : "images/ic_logo_cat_blank.png";
  // The outer Entrance stays mounted when the status changes, so the sheet does not rise again
  // between reading and result. The fixed minimum height of the lower row keeps the sheet from
  // jumping while that row is empty.
  return (
    <Box left={0} right={0} bottom={0}>
      <Entrance duration={500} style={rise(0.1)}>
        <Stack padding={{ top: 30 }}>
          <Column
            cross="stretch"
            gap={24}
            color={0xffffffff}
            radius={[10, 10, 0, 0]}
            padding={{ horizontal: 15, top: 24, bottom: 15 + bottom }}
          >
            {isReading ? <SentenceToRead state={state} /> : <ReadSentence state={state} />}
            <Row main="center" minHeight={75}>
              {isReading ? <ReadingTurn state={state} /> : <Result {...props} />}
            </Row>
          </Column>
          <Row left={0} right={0} top={0} main="center">
            <Stack width={99} height={30}>
              <Image name={logo} width={99} height={30} />
              {!isReading && <Score state={state} />}
            </Stack>
          </Row>
        </Stack>
      </Entrance>
    </Box>
  );
}

/**
 * A missing subtitle leaves both lines empty, but the panel is still drawn.
 */
function SentenceToRead({ state: { subtitle } }: { state: EnhanceClassState }) {
  return (
    <Column cross="start" gap={7}>
      <Entrance duration={800} style={rise(0.4)}>
        <English text={subtitle?.english} />
      </Entrance>
      <Entrance duration={800} style={rise(0.7, 0.1875)}>
        <Chinese text={subtitle?.chinese} />
      </Entrance>
    </Column>
  );
}

/**
 * Takes the texts from the result and not from the subtitle, so they belong to the score shown
 * above them. The padding at the top makes room for that score, which hangs down from the logo.
 */
function ReadSentence({ state: { scoreResult } }: { state: EnhanceClassState }) {
  return (
    <Column cross="start" gap={7} padding={{ top: 24 }}>
      <English text={scoreResult?.english} />
      <Chinese text={scoreResult?.chinese} />
    </Column>
  );
}

function English({ text }: { text: string | undefined }) {
  return (
    <Text size={20} family={QZFonts.Avenir_Heavy} color={dark}>
      {text}
    </Text>
  );
}

function Chinese({ text }: { text: string | undefined }) {
  return (
    <Text size={15} color={dark}>
      {text}
    </Text>
  );
}

function ReadingTurn({ state: { turn, followReadDuration } }: { state: EnhanceClassState }) {
  // During the signal the learner is not to read yet, so neither countdown nor loading is shown.
  if (turn === "signal") return null;
  // Every turn other than "signal" and "recording" falls through to the loading animation below.
  if (turn === "recording") {
    return (
      <Entrance style={grow}>
        <Countdown duration={followReadDuration} />
      </Entrance>
    );
  }
  return (
    <Column gap={12}>
      <Lottie name="assets/lottie/recorder_loading.json" width={76} height={43} repeat />
      <Text size={12} color={dark}>
        打分中
      </Text>
    </Column>
  );
}

/** How long the learner may still read. */
class Countdown extends State<{ duration: number }> {
  /**
   * Taken once, when the countdown is created: 3400 gives 3 and 3600 gives 4. A duration that
   * changes later does not alter it.
   */
  private readonly total = Math.round(this.props.duration / 1000);
  /**
   * Has to stand after total, because fields are set in the order in which they are written.
   */
  private left = this.total;

  protected build(): ReactNode {
    return (
      <Column gap={12}>
        <Stack width={50} height={50}>
          <CircleBar
            duration={this.props.duration}
            autoAnimation
            onProgress={(seconds) => {
              const left = this.total - seconds;
              // The circle may report more often than the number changes, and only a new number
              // needs a redraw. With a total of 4, a report of 1 shows "3s".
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
}

/**
 * Praise and options share one Entrance, so changing from one to the other does not start the
 * movement again. The last sentence changes just the label of the third option, and its tap still
 * goes to onNext.
 */
function Result({ state, onListenAgain, onReadAgain, onNext }: ClassInteractPanelProps) {
  return (
    <Entrance style={rise(0.7)}>
      {state.showsOptions ? (
        <Row gap={45}>
          <Option icon="images/ic_class_retry.png" label="重听" onTap={onListenAgain} />
          <Option icon="images/chat/ic_mic.png" label="再读一次" isMain onTap={onReadAgain} />
          <Option
            icon="images/ic_next.png"
            label={state.isLastSentence ? "继续" : "下一句"}
            onTap={onNext}
          />
        </Row>
      ) : (
        <Praise state={state} />
      )}
    </Entrance>
  );
}

function Praise({ state: { scoreResult } }: { state: EnhanceClassState }) {
  // The level decides between good and bad, and the score then merely singles out the perfect
  // ones. A bad level wins even over a score of 95.
  const isBad = !isWellRead(scoreResult?.level);
  // A missing score counts as 0 and so is not perfect. A well read sentence with 85 gets the
  // picture without words, as the text is then false and React draws nothing for it.
  const isPerfect = (scoreResult?.score ?? 0) >= 90;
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

function Score({ state: { scoreResult } }: { state: EnhanceClassState }) {
  // Uses the same test as Praise, so the colour and the words agree.
  const color = isWellRead(scoreResult?.level) ? 0xff2a4dff : 0xffe82424;
  return (
    <Box left={0} right={0} top={20}>
      <Entrance style={growAndRise}>
        <Row main="center" cross="baseline">
          <Text family="DINCondensed" weight={700} size={30} color={color}>
            {scoreResult?.score}
          </Text>
          <Text size={18} color={color}>
            分
          </Text>
        </Row>
      </Entrance>
    </Box>
  );
}

interface OptionProps {
  icon: string;
  label: string;
  isMain?: boolean;
  onTap: () => void;
}

/**
 * The main option is filled and the others are outlined. Just one of the two looks is handed to
 * the box.
 */
function Option({ icon, label, isMain = false, onTap }: OptionProps) {
  return (
    <Tap onTap={onTap}>
      <Column gap={15}>
        <Box
          width={48}
          height={48}
          radius={24}
          align="center"
          {...(isMain ? { color: yellow } : { border: { width: 1, color: 0xffdedede } })}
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
