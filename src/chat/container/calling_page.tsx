import type { ReactNode } from "react";
import { ConnectingPage } from "@/chat/component/call/connecting_page";
import { PopScope } from "@/toolkit/route_view";
import { State } from "@/toolkit/state";

interface CallingPageProps {
  avatar: string | undefined;
  /** Settled when nobody is waited for any more. */
  ended: Promise<void>;
  onStop: () => void;
}

/** Calls somebody from a call page that is open already, over it. */
export class CallingPage extends State<CallingPageProps> {
  protected override initState(): void {
    void this.props.ended.then(() => this.context.route?.close());
  }

  private readonly stop = (): void => {
    const { route } = this.context;
    if (!route?.navigator?.routes.includes(route)) return;
    this.props.onStop();
    route.close();
  };

  private readonly goBack = (): boolean => {
    this.stop();
    return false;
  };

  protected build(): ReactNode {
    return (
      <PopScope onPop={this.goBack}>
        <ConnectingPage avatar={this.props.avatar} onButtonClick={this.stop} />
      </PopScope>
    );
  }
}
