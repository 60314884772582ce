/** How high the photos of people are for their width: what the deck had room for. */
export const photoCard = { ratio: 1.33 };
