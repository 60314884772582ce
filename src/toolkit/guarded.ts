/** Runs `call`; its error is reported as uncaught and stops nothing. */
export function guarded(call: () => void): void {
  try {
    call();
  } catch (error) {
    reportError(error);
  }
}
