import type { ReactNode } from "react";
import { CentredProgress } from "@/common/component/customized_progress_indicator";
import { EmptyDataSetWidget } from "@/common/component/empty_data_set_widget";
import { SafeState } from "@/common/component/safe_state";
import type { PageStatus } from "@/common/util/page_status";
import { pausesOfPages } from "@/common/util/retries";
import { Alog } from "@/packages/zr_alog/alog";
import { afterFrame } from "@/toolkit/frame";
import { Box } from "@/toolkit/layout";
import { State } from "@/toolkit/state";
import { textOf } from "@/toolkit/text_of";
import { Timer } from "@/toolkit/timer";

interface Look {
  /** Stands there when nothing is to be shown, such as a preset of `EmptyDataSetWidget`. */
  empty?: ((action: { onPressed: () => void }) => ReactNode) | undefined;
  /** Stands there after a failure, and is busy with what the learner has asked for. */
  failed?: ((action: { onPressed: () => void; isBusy: boolean }) => ReactNode) | undefined;
  progressColor?: number | undefined;
}

interface StatusViewProps extends Look {
  status: PageStatus;
  /** Runs when the learner wants to try again. */
  load: () => void;
  build: () => ReactNode;
}

interface FailedViewProps {
  look: NonNullable<Look["failed"]>;
  isLoading: boolean;
  load: () => void;
}

/** Tries again by itself: a few times, and with each new connection. */
class FailedView extends SafeState<FailedViewProps> {
  private tries = 0;
  private next: Timer | undefined;
  /** Whether the learner waits for what she has asked for. */
  private isAsked = false;

  protected override initState(): void {
    super.initState();
    this.whenNetworkConnected(() => {
      this.tries = 0;
      // The page may do so, too.
      afterFrame(() => this.load());
    });
    this.waitForNext();
  }

  protected override didUpdateWidget({ isLoading: wasLoading }: FailedViewProps): void {
    if (this.props.isLoading || !wasLoading) return;
    this.isAsked = false;
    this.waitForNext();
  }

  private waitForNext(): void {
    const pause = pausesOfPages[this.tries++];
    if (pause !== undefined) this.next = this.own(Timer.once(pause, () => this.load()));
  }

  private load(): void {
    this.next?.cancel();
    if (this.mounted && !this.props.isLoading) this.props.load();
  }

  private readonly ask = (): void => {
    this.setState(() => (this.isAsked = true));
    this.load();
  };

  protected build(): ReactNode {
    const isBusy = this.isAsked && this.props.isLoading;
    return this.props.look({ isBusy, onPressed: this.ask });
  }
}

/** Something that is fetched, or what stands in its place meanwhile. It fills its place. */
export class StatusView extends State<StatusViewProps> {
  private hasFailed = false;

  protected build(): ReactNode {
    const { status, load, build, progressColor } = this.props;
    const { empty = EmptyDataSetWidget.emptyData } = this.props;
    const { failed = EmptyDataSetWidget.networkError } = this.props;
    // A failure stays until there is an answer, so that its button does not go from under a finger.
    if (status !== "loading") this.hasFailed = status === "error";
    return (
      <Box width="100%" height="100%" flex={1}>
        {status === "loading" && !this.hasFailed && <CentredProgress color={progressColor} />}
        {status === "emptyData" && empty({ onPressed: load })}
        {this.hasFailed && (
          <FailedView look={failed} isLoading={status === "loading"} load={load} />
        )}
        {status === "success" && build()}
      </Box>
    );
  }
}

interface LoadedViewProps<T> extends Look {
  /** Null and an empty list mean that there is nothing to show. A failure is thrown. */
  load: () => Promise<T | null>;
  build: (value: T) => ReactNode;
}

/** As `StatusView`, for what one request brings: it fetches by itself. */
export class LoadedView<T> extends State<LoadedViewProps<T>> {
  private status: PageStatus = "loading";
  private value: T | null = null;
  private requests = 0;

  protected override initState(): void {
    void this.load();
  }

  /** Fetches it anew. What is shown stays until then, and when that fails. */
  async load(): Promise<void> {
    const request = ++this.requests;
    if (this.status !== "success") this.setState(() => (this.status = "loading"));
    try {
      const value = await this.props.load();
      if (request !== this.requests) return;
      const isEmpty = value === null || (Array.isArray(value) && value.length === 0);
      this.setState(() => {
        this.value = value;
        this.status = isEmpty ? "emptyData" : "success";
      });
    } catch (error) {
      void Alog.error("LoadedView", textOf(error));
      if (request !== this.requests || this.status === "success") return;
      this.setState(() => (this.status = "error"));
    }
  }

  protected build(): ReactNode {
    const { build, empty, failed, progressColor } = this.props;
    return (
      <StatusView
        empty={empty}
        failed={failed}
        progressColor={progressColor}
        status={this.status}
        load={() => void this.load()}
        build={() => build(this.value as T)}
      />
    );
  }
}
