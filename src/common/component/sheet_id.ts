import { createContext } from "react";

/** The sheet that a view stands in; none when it stands in no sheet. */
export const SheetIdSlot = createContext<number | undefined>(undefined);
