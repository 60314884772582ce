import { type ReactNode, useCallback, useContext } from "react";
import { SheetIdSlot } from "@/common/component/sheet_id";
import { NotificationCenter } from "@/common/util/notification_center";
import { TouchScrollView } from "@/toolkit/touch_scroll_view";

/** Around a list in a sheet: pulled down at its top, the list gives the finger to the sheet. */
export function TopDraggableScrollView({ children }: { children: ReactNode }) {
  const sheetId = useContext(SheetIdSlot);
  const takes = useCallback(
    (direction: 1 | -1, offset: number) => {
      if (direction === -1 || offset > 0) return true;
      const center = NotificationCenter.instance;
      center.postNotificationWithName("enableBottomSheetGesture", { data: sheetId });
      return false;
    },
    [sheetId],
  );
  if (sheetId === undefined) return children;
  return <TouchScrollView takes={takes}>{children}</TouchScrollView>;
}
