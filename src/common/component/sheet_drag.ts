import { NotificationCenter } from "@/common/util/notification_center";
import { recogniseDrags } from "@/toolkit/drag";
import type { Route } from "@/toolkit/route";

const flingSpeed = 700;
const openShare = 0.01;

/** Lets a finger pull a sheet down. Of the lists in it only some give theirs away. */
export function attachSheetDrag(surface: HTMLElement, route: Route): () => void {
  const { animation } = route;
  return recogniseDrags(surface, {
    axis: "y",
    accepts: ({ target }) => {
      const list = target instanceof Element && target.closest(".scroll-view");
      if (!list || list.scrollHeight <= list.clientHeight) return true;
      return list.closest(".top-draggable") !== null;
    },
    onUpdate: (delta) => {
      if (animation.status !== "reverse") animation.value -= delta / surface.offsetHeight;
    },
    onEnd: (velocity) => {
      if (animation.status === "reverse") return;
      if (velocity > flingSpeed || animation.value < openShare) route.close();
      else void animation.forward();
      NotificationCenter.instance.postNotificationWithName("bottomSheetGestureEnd");
    },
  });
}
