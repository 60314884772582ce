/*
 * Puts a photo into the overlay at its final place and uses a transform to let it start from where
 * the card had it. The state runs its controller once; when that ends, `onEnd` removes the overlay
 * entry.
 */
import type { ReactNode } from "react";
import { FriendPhotoWidget } from "@/im/component/friend_photo_widget";
import { Animated } from "@/toolkit/animated";
import { AnimationController, Curves } from "@/toolkit/animation";
import { State } from "@/toolkit/state";
import type { ViewContext } from "@/toolkit/view_context";

interface Place {
  left: number;
  top: number;
  width: number;
  height: number;
}

interface PhotoFlightProps {
  url: string;
  from: Place;
  to: Place;
  onEnd: () => void;
}

/** As long as a page takes to come up. */
const duration = 300;

/** Moves a photo from a card to the page that opens for it, over both. */
export function flyPhoto(
  context: ViewContext,
  url: string | undefined,
  from: Place,
  to: Place,
): void {
  if (url === undefined) return;
  // The callback names `flight` before it has a value. That works because it runs from a promise,
  // after `insert` has returned.
  const flight = context.overlay.insert(
    <PhotoFlight url={url} from={from} to={to} onEnd={() => flight.remove()} />,
  );
}

class PhotoFlight extends State<PhotoFlightProps> {
  private controller!: AnimationController;

  protected override initState(): void {
    // The page that covers the card does not stop it.
    this.controller = new AnimationController({ duration });
    void this.controller.forward().then(this.props.onEnd);
  }

  protected override dispose(): void {
    this.controller.dispose();
  }

  protected build(): ReactNode {
    const { url, from, to } = this.props;
    const move = (progress: number) => {
      // The share of the way still to go, from 1 down to 0. A photo going from left 100 and width
      // 150 to left 20 and width 300 starts with x 80 and scale 0.5, and ends with x 0 and scale
      // 1. The origin in the top left corner keeps the scale from shifting that corner.
      const left = 1 - Curves.fastOutSlowIn(progress);
      const x = (from.left - to.left) * left;
      const y = (from.top - to.top) * left;
      const scaleX = 1 + (from.width / to.width - 1) * left;
      const scaleY = 1 + (from.height / to.height - 1) * left;
      return {
        transform: `translate(${x}px, ${y}px) scale(${scaleX}, ${scaleY})`,
        transformOrigin: "0 0",
      };
    };
    return (
      <div style={{ position: "absolute", ...to, pointerEvents: "none" }}>
        <Animated by={this.controller} style={move} className="fill">
          <FriendPhotoWidget photoUrl={url} />
        </Animated>
      </div>
    );
  }
}
