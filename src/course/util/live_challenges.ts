/** How many challenge pages there are. Only the page itself counts. */
export const liveChallenges = { count: 0 };
