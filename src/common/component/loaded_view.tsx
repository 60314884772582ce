import type { ReactNode } from "react";
import { CentredProgress } from "@/common/component/customized_progress_indicator";
import { EmptyDataSetWidget } from "@/common/component/empty_data_set_widget";
import { SafeState } from "@/common/component/safe_state";
import type { PageStatus } from "@/common/util/page_status";
import { Alog } from "@/packages/zr_alog/alog";
import { afterFrame } from "@/toolkit/frame";
import { Box } from "@/toolkit/layout";
import { State } from "@/toolkit/state";
import { textOf } from "@/toolkit/text_of";

interface Look {
  /** Stands there when nothing is to be shown, such as a preset of `EmptyDataSetWidget`. */
  empty?: ((action: { onPressed: () => void }) => ReactNode) | undefined;
  progressColor?: number | undefined;
}

interface StatusViewProps extends Look {
  status: PageStatus;
  /** Runs when the learner wants to try again. */
  load: () => void;
  build: () => ReactNode;
}

/** Tries again by itself once there is a network. */
class FailedView extends SafeState<{ load: () => void }> {
  protected override initState(): void {
    super.initState();
    // Where the page does so, too, this view has gone by the next frame.
    this.whenNetworkConnected(() => afterFrame(() => this.mounted && this.props.load()));
  }

  protected build(): ReactNode {
    return <EmptyDataSetWidget.networkError onPressed={this.props.load} />;
  }
}

/** Something that is fetched, or what stands in its place meanwhile. It fills its place. */
export function StatusView({ status, load, build, progressColor, ...props }: StatusViewProps) {
  const { empty = EmptyDataSetWidget.emptyData } = props;
  return (
    <Box width="100%" height="100%" flex={1}>
      {status === "loading" && <CentredProgress color={progressColor} />}
      {status === "emptyData" && empty({ onPressed: load })}
      {status === "error" && <FailedView load={load} />}
      {status === "success" && build()}
    </Box>
  );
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
    const { load: _, build, ...look } = this.props;
    return (
      <StatusView
        {...look}
        status={this.status}
        load={() => void this.load()}
        build={() => build(this.value as T)}
      />
    );
  }
}
