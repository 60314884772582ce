/** The name of a picture of the live quiz. */
export const heroPicture = (name: string) => `images/word_hero/${name}.png`;
