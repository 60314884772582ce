/** The learner's English level from 1 to 6; 0 until it is known. */
export const englishLevelState = { userEnglishLevel: 0 };
