import { type ReactNode, useContext, useLayoutEffect, useRef } from "react";
import { SheetIdSlot } from "@/common/component/sheet_id";
import { NotificationCenter } from "@/common/util/notification_center";
import { scrollByTouch } from "@/toolkit/touch_scroll";

/** Around a list in a sheet: pulled down at its top, the list gives the finger to the sheet. */
export function TopDraggableScrollView({ children }: { children: ReactNode }) {
  const sheetId = useContext(SheetIdSlot);
  const element = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    if (!element.current || sheetId === undefined) return;
    return scrollByTouch(element.current, {
      takes: (direction, offset) => {
        if (direction === -1 || offset > 0) return true;
        NotificationCenter.instance.postNotificationWithName("enableBottomSheetGesture", {
          data: sheetId,
        });
        return false;
      },
    });
  }, [sheetId]);
  if (sheetId === undefined) return children;
  return (
    <div ref={element} className="touch-scroll">
      {children}
    </div>
  );
}
