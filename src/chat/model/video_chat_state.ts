/** Where a call stands. The order counts: many rules begin or end with a state. */
export enum VideoChatState {
  init,
  lookingFor,
  noMatch,
  /** The page was opened to call somebody. */
  connecting,
  notConnected,
  left,
  /** As `left`, after the dialogue or out of free chat. */
  freeChatLeft,
  /** From here on there is a partner. */
  joiningRoom,
  match,
  ready,
  countingDown,
  chatting,
  helping,
  freeChat,
  success,
  failed,
}

/** Whether a partner is in the call. */
export const hasPartner = (state: VideoChatState): boolean => state >= VideoChatState.joiningRoom;

/** Whether a dialogue runs or is about to. */
export const isDialogueState = (state: VideoChatState): boolean =>
  hasPartner(state) && state <= VideoChatState.helping;
