export const locationCheck = {
  /** From the maintenance notice on no other dialog opens: the app can only be closed. */
  showingExitDialog: false,
};
