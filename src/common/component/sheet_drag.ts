import { NotificationCenter } from "@/common/util/notification_center";
import { recogniseDrags } from "@/toolkit/drag";
import type { Route } from "@/toolkit/route";
import { scrollerAt } from "@/toolkit/touch_scroll";

const flingSpeed = 700;
const openShare = 0.01;

/**
 * Lets a finger pull a sheet down. A drag that begins in a list is the list's, until the list hands
 * it over with the event "enableBottomSheetGesture".
 */
export function attachSheetDrag(surface: HTMLElement, route: Route, sheetId: number): () => void {
  const { animation } = route;
  let isFree = false;

  const settle = (velocity: number) => {
    if (animation.status === "reverse") return;
    if (velocity > flingSpeed || animation.value < openShare) route.close();
    else void animation.forward();
    NotificationCenter.instance.postNotificationWithName("bottomSheetGestureEnd");
  };

  const handOver = NotificationCenter.instance.addObserverForName(
    "enableBottomSheetGesture",
    ({ data }) => {
      if (data === sheetId) isFree = true;
    },
  );
  const stopDrags = recogniseDrags(surface, {
    axis: "y",
    accepts: ({ target }) => {
      isFree = !scrollerAt(target, surface);
      return true;
    },
    takes: () => isFree || undefined,
    onUpdate: (delta) => {
      if (animation.status !== "reverse") animation.value -= delta / surface.offsetHeight;
    },
    onEnd: settle,
  });
  return () => {
    stopDrags();
    handOver.cancel();
  };
}
