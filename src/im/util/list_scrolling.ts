import { Live } from "@/toolkit/live";

/** While the list in the messages tab scrolls, what lies over it hides. */
export const imListViewIsScrolling = new Live(false);
