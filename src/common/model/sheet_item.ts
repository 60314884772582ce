export interface SheetItem {
  text: string;
  /** Runs once the sheet has closed. */
  onTap: () => void;
}
