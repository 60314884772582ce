/** The empty map that some of the host's methods insist on. */
export type NoArguments = Record<string, never>;
