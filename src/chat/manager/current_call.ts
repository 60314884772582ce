import type { CallEngine } from "@/chat/manager/call_engine";
import { valueOf } from "@/chat/util/value_of";
import { Live } from "@/toolkit/live";

const patience = 10_000;

/** The call of the open call page; none without one. Only that page sets it. */
export const currentCall = new Live<CallEngine | undefined>(undefined);

/** The call of a page that is being opened, unless that takes too long. */
export const callOpened = (): Promise<CallEngine | undefined> => valueOf(currentCall, patience);
