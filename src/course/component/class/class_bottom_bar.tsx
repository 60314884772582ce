/*
 * Shows the progress of a clip and reports where the learner wants to go, in a tall layout or a
 * flat one for landscape. Progress comes in through a Live and goes to show, which writes it
 * straight into the slider's element and redraws only when a time text changes. A finger on the
 * slider takes over: drag sets the time and holds progress off, and drop ends this and calls
 * onSeek. Both layouts share the same slider and time texts.
 */
import { createRef, type CSSProperties, type ReactNode } from "react";
import { lengthText } from "@/common/util/date_text";
import { twoDigits } from "@/common/util/number_text";
import { LessonSentenceList } from "@/course/component/class/lesson_sentence_list";
import type { Subtitle } from "@/course/model/subtitle";
import { Image } from "@/toolkit/image";
import { Box, Column, Row } from "@/toolkit/layout";
import type { Live } from "@/toolkit/live";
import { State } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import "@/course/component/class/class_bars.css";

interface ClassBottomBarProps {
  /**
   * Both numbers are in milliseconds, as convertTimeFormat counts 3 600 000 to the hour. A total
   * of 0 stands for a length not yet known.
   */
  progress: Readonly<Live<{ time: number; total: number }>>;
  landscape: boolean;
  isPaused: boolean;
  /** Where the teacher begins with the sentence. */
  classStartTime: number;
  sentences?: readonly Subtitle[] | undefined;
  currentSentence: number;
  onPause: (isPaused: boolean) => void;
  onSeek: (moment: number) => void;
  onSentence: (index: number) => void;
  onPrevious?: (() => void) | undefined;
  onNext?: (() => void) | undefined;
  onSentenceList?: (() => void) | undefined;
  onLessonList?: (() => void) | undefined;
  onMore: () => void;
}

/** How near to the mark a finger means it, as a share of the bar. */
const markReach = 0.02;

/** Where the clip is, and the ways through the lesson. */
export class ClassBottomBar extends State<ClassBottomBarProps> {
  private readonly slider = createRef<HTMLInputElement>();
  private time = 0;
  private total = 0;
  /**
   * True from the first input event until the release. Meanwhile the time belongs to the finger
   * and show must not overwrite it.
   */
  private isDragging = false;

  protected override initState(): void {
    this.own(this.props.progress.listen((progress) => this.show(progress)));
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // The browser tells of no change where the finger comes back to where it began.
    for (const release of ["change", "pointerup", "pointercancel"]) {
      this.slider.current?.addEventListener(release, () => this.drop());
    }
  }

  private show({ time, total }: { time: number; total: number }): void {
    // Read before the fields change, as the getter is computed from them. Read later, it would
    // equal the new texts and nothing would be redrawn.
    const { texts } = this;
    // Taken over even during a drag, since drag turns its percentage into a time by means of the
    // total.
    this.total = total;
    if (this.isDragging) return;
    // Progress may run a little past the end, and the slider must not go beyond 100%.
    this.time = Math.min(time, total);
    const slider = this.slider.current;
    // The element is missing before the first render. The fields are already set then, and the
    // render takes its starting value from them.
    if (slider) slider.value = String(this.percent);
    slider?.style.setProperty("--played", `${this.percent}%`);
    // Progress can come many times within a second, but most of these steps leave the texts as
    // they were and need no redraw.
    if (texts !== this.texts) this.setState();
  }

  private get texts(): string {
    return convertTimeFormat(this.time) + convertTimeFormat(this.total);
  }

  private get percent(): number {
    // Without a usable total the slider stays at its start, which also avoids a division by zero.
    return this.total > 1 ? (100 * this.time) / this.total : 0;
  }

  private drag(percent: number): void {
    this.isDragging = true;
    // At 45.5% of 200 000 the time becomes 91 000. The time text follows the finger, while onSeek
    // waits for the release.
    this.setState(() => (this.time = Math.trunc((this.total * percent) / 100)));
  }

  private drop(): void {
    // One release can send both pointerup and change. The first clears the flag and the second
    // stops here, so onSeek is called once for each drag.
    if (!this.isDragging) return;
    this.isDragging = false;
    const { classStartTime, onSeek } = this.props;
    // With a total of 60 000 the reach is 1200. Around a mark at 20 000, a release at 21 000 seeks
    // to 20 000, and one at 21 200 stays as it is.
    const isOnMark = Math.abs(this.time - classStartTime) < markReach * this.total;
    onSeek(this.hasStartMark && isOnMark ? classStartTime : this.time);
  }

  private get hasStartMark(): boolean {
    const { classStartTime } = this.props;
    // A mark at the very start would say nothing new, and one at or beyond the total would fall
    // off the bar. As long as the total is 0 there is no mark either.
    return classStartTime > 0 && classStartTime < this.total;
  }

  protected build(): ReactNode {
    return this.props.landscape ? this.buildRow() : this.buildColumn();
  }

  private buildColumn(): ReactNode {
    // Without sentences the list above the slider is left out altogether.
    const { sentences = [], currentSentence, onSentence, isPaused, onPause } = this.props;
    const { onSentenceList, onPrevious, onNext, onMore } = this.props;
    return (
      <Column
        cross="stretch"
        gap={12}
        background="linear-gradient(transparent, #00000080, #000000b3)"
        padding={{ top: 60, bottom: this.context.screen.padding.bottom }}
      >
        {sentences.length > 0 && (
          <LessonSentenceList
            sentences={sentences}
            currentIndex={currentSentence}
            onTap={onSentence}
          />
        )}
        <Row padding={{ horizontal: 16 }} gap={8}>
          {this.buildTime(this.time)}
          {this.buildSlider()}
          {this.buildTime(this.total)}
        </Row>
        <Row main="between" padding={{ horizontal: 20, bottom: 30 }}>
          <BarButton icon="list" size={24} label="句子列表" onTap={onSentenceList} />
          <BarButton icon="previous" size={40} label="上一句" onTap={onPrevious} />
          <BarButton
            icon={isPaused ? "play" : "pause"}
            size={50}
            label={isPaused ? "播放" : "暂停"}
            onTap={() => onPause(!isPaused)}
          />
          <BarButton icon="next" size={40} label="下一句" onTap={onNext} />
          <BarButton icon="more" size={24} label="更多" onTap={onMore} />
        </Row>
      </Column>
    );
  }

  private buildRow(): ReactNode {
    // This layout has room for fewer ways: it ignores the sentences, the steps between them and
    // onMore, and it alone uses onLessonList.
    const { isPaused, onPause, onLessonList } = this.props;
    return (
      <Row
        gap={28}
        padding={{ left: 36, right: 33, top: 68, bottom: 20 }}
        background="linear-gradient(transparent, #0000007f)"
      >
        <BarButton
          icon={isPaused ? "play_2" : "pause_2"}
          size={24}
          label={isPaused ? "播放" : "暂停"}
          onTap={() => onPause(!isPaused)}
        />
        {this.buildTime(this.time)}
        {this.buildSlider()}
        {this.buildTime(this.total)}
        <BarButton icon="list" size={24} label="课程列表" onTap={onLessonList} />
      </Row>
    );
  }

  private buildTime(time: number): ReactNode {
    const look = this.props.landscape
      ? { size: 16, weight: 700, family: "DINCondensed" }
      : { size: 12 };
    return (
      <Text {...look} color={0xffffffff}>
        {convertTimeFormat(time)}
      </Text>
    );
  }

  /**
   * With defaultValue React leaves the input's value alone after the first render. That is what
   * lets show write to the element without a redraw setting it back.
   */
  private buildSlider(): ReactNode {
    return (
      <div className="class-slider">
        {this.buildStartMark()}
        <input
          ref={this.slider}
          type="range"
          min={0}
          max={100}
          step={0.1}
          defaultValue={this.percent}
          aria-label="播放进度"
          style={{ "--played": `${this.percent}%` } as CSSProperties}
          onInput={(event) => this.drag(event.currentTarget.valueAsNumber)}
        />
      </div>
    );
  }

  /** Leads to where the teacher begins with the sentence. It lies under the slider. */
  private buildStartMark(): ReactNode {
    // A press on the button seeks at once, without drag and drop. For a mark at 3000 of 10 000 it
    // stands at 30%.
    const { classStartTime, onSeek } = this.props;
    if (!this.hasStartMark) return null;
    return (
      <button
        className="start-mark"
        aria-label="从句子开始"
        style={{ left: `${(100 * classStartTime) / this.total}%` }}
        onClick={() => onSeek(classStartTime)}
      />
    );
  }
}

interface BarButtonProps {
  icon: string;
  size: number;
  label: string;
  /**
   * May be undefined but not left out, so whoever draws a button has to decide what it does.
   */
  onTap: (() => void) | undefined;
}

/** Keeps its place where there is nothing to do. */
function BarButton({ icon, size, label, onTap }: BarButtonProps) {
  if (!onTap) return <Box width={size} height={size} />;
  return (
    <Tap label={label} onTap={onTap}>
      <Image name={`images/class/ic_bar_${icon}.png`} width={size} height={size} />
    </Tap>
  );
}

/** Hours only where there are some. */
function convertTimeFormat(time: number): string {
  const hours = Math.trunc(time / 3_600_000);
  // 3 725 000 gives one hour, and the remaining 125 000 goes to lengthText.
  if (hours > 0) return `${twoDigits(hours)}:${lengthText(time % 3_600_000)}`;
  // Anything up to and including the first second is shown as 0.
  return lengthText(time <= 1000 ? 0 : time);
}
