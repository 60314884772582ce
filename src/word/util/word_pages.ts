import { slot } from "@/common/util/slot";

// Pages that the words open, and that are not there yet.

export const openWordBookPage =
  slot<(options: { enterFrom?: string }) => unknown>("openWordBookPage");
export const openPlanModifyPage =
  slot<(options: { enterFrom: string }) => unknown>("openPlanModifyPage");
export const openWordRecordListPage = slot<() => unknown>("openWordRecordListPage");
export const openMistakesNotebookPage = slot<() => unknown>("openMistakesNotebookPage");
