import { type ReactNode, useLayoutEffect, useRef } from "react";
import { recogniseDrags } from "@/toolkit/drag";
import { flingMotion, flingOf } from "@/toolkit/fling";
import { eachFrame } from "@/toolkit/frame";
import { jumpEvent } from "@/toolkit/scroll_view";

interface TouchScrollViewProps {
  /** How soon the flung list comes to rest; it is 0.015 in lists that the browser scrolls. */
  friction: number;
  children: ReactNode;
}

/** Around a list, in whose place it stands: flings the list by a friction of its own. */
export function TouchScrollView({ friction, children }: TouchScrollViewProps) {
  const element = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const list = element.current?.firstElementChild;
    if (list instanceof HTMLElement) return scrollByTouch(list, friction);
  }, [friction]);
  return (
    <div ref={element} className="touch-scroll">
      {children}
    </div>
  );
}

function scrollByTouch(list: HTMLElement, friction: number): () => void {
  // The browser rounds offsets, and the list may move its rows meanwhile.
  let offset = 0;
  let written = 0;
  let stopFling: (() => void) | undefined;

  /** Answers whether there was room for the whole way. */
  const scrollBy = (way: number) => {
    const target = offset + list.scrollTop - written + way;
    offset = Math.min(Math.max(target, 0), list.scrollHeight - list.clientHeight);
    list.scrollTop = offset;
    written = list.scrollTop;
    return offset === target;
  };

  const fling = (velocity: number) => {
    const { distance, duration } = flingOf(velocity, friction);
    if (distance === 0) return;
    const motion = flingMotion(0, distance, duration);
    let start: number | undefined;
    let last = 0;
    stopFling = eachFrame((time) => {
      start ??= time;
      const { value, done } = motion(time - start);
      if (!scrollBy(value - last) || done) stopFling?.();
      last = value;
    });
  };

  const stop = () => stopFling?.();
  list.addEventListener(jumpEvent, stop);
  const stopDrags = recogniseDrags(list, {
    axis: "y",
    accepts: () => {
      stopFling?.();
      return true;
    },
    onStart: () => (offset = written = list.scrollTop),
    onUpdate: (delta) => scrollBy(-delta),
    onEnd: (velocity) => fling(-velocity),
  });
  return () => {
    stop();
    list.removeEventListener(jumpEvent, stop);
    stopDrags();
  };
}
