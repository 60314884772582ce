import type { ReactNode } from "react";
import { SafeState } from "@/common/component/safe_state";
import { AppInstallManager } from "@/common/manager/app_install_manager";
import { watchLearner } from "@/common/util/learner";
import { openPage } from "@/common/util/push_page_route";
import { Alog } from "@/packages/zr_alog/alog";
import { pages } from "@/pages";
import { Animated } from "@/toolkit/animated";
import { AnimationController, cubic, curved } from "@/toolkit/animation";
import { Image } from "@/toolkit/image";
import { State } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Timer } from "@/toolkit/timer";
import type { MistakesButton } from "@/word/util/word_answer_types";
import {
  mistakesNotebookButtonAnimationEnable,
  saveLastEnterMistakesNotebookTime,
} from "@/word/util/word_cache";
import { hasWrongWords } from "@/word/util/word_record_http_utils";

const breathTime = 4800;

/** Leads to the mistakes notebook. Only those who need it see it. */
export class MistakesNotebookButton extends SafeState implements MistakesButton {
  private isWanted = true;
  private isEnabled = false;
  private isBreathing = true;
  private end: Timer | undefined;

  protected override initState(): void {
    super.initState();
    void this.check();
  }

  /** Another learner may need no notebook. */
  startOver(): void {
    this.setState(() => (this.isEnabled = false));
    void this.check();
  }

  /** Who has mistakes, or began with an early version, has the notebook. */
  private async check(): Promise<void> {
    const isHere = watchLearner();
    const { value: isKnown } = hasWrongWords;
    const isBreathing = await mistakesNotebookButtonAnimationEnable();
    const hasMistakes = await isKnown.promise;
    const { installVersion } = await AppInstallManager.getAppInstallInfo();
    const line = [hasMistakes, installVersion, isBreathing].join();
    void Alog.info("mistakes notebook button", line);
    // An answer on a card may have shown it meanwhile.
    if (!isHere() || this.isEnabled || !(hasMistakes || isEarly(installVersion))) return;
    this.showMistakesButton({ animationEnable: isBreathing });
    if (isBreathing) this.endBreathing();
  }

  showMistakesButton({ animationEnable = true } = {}): void {
    if (this.isEnabled) return;
    this.setState(() => {
      this.isEnabled = true;
      this.isBreathing = animationEnable;
    });
  }

  /** Whether the page around it has a place for it just now. */
  setVisibility(isWanted: boolean): void {
    this.setState(() => (this.isWanted = isWanted));
    if (isWanted && this.isBreathing) this.endBreathing();
  }

  private endBreathing(): void {
    this.end?.cancel();
    this.end = this.own(
      Timer.once(breathTime, () => this.setState(() => (this.isBreathing = false))),
    );
  }

  private open(): void {
    void openPage(pages.MistakesNotebookPage({}));
    void saveLastEnterMistakesNotebookTime();
    this.setState(() => (this.isBreathing = false));
  }

  protected build(): ReactNode {
    if (!this.isWanted || !this.isEnabled) return null;
    const picture = (
      <Image name="images/word_feed/ic_mistakes_notebook.png" width={52} height={52} fit="cover" />
    );
    return (
      <Tap width={52} height={52} label="错词本" onTap={() => this.open()}>
        {this.isBreathing ? <Breathing>{picture}</Breathing> : picture}
      </Tap>
    );
  }
}

function isEarly(version: string): boolean {
  const digits = version.replaceAll(".", "");
  return /^\d+$/.test(digits) && Number(digits) < 124;
}

const breath = cubic(0.33, 0, 0.67, 1);

class Breathing extends State<{ children: ReactNode }> {
  private readonly breaths = new AnimationController({ duration: 600 });
  private readonly size = curved(this.breaths, breath);

  protected override initState(): void {
    void this.own(this.breaths).repeat({ reverse: true });
  }

  protected build(): ReactNode {
    return (
      <Animated by={this.size} style={(value) => ({ transform: `scale(${1 - value / 10})` })}>
        {this.props.children}
      </Animated>
    );
  }
}
