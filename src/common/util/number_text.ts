/** "07" */
export const twoDigits = (value: number) => String(value).padStart(2, "0");

/** "12.50" for 1250 fen. */
export const yuan = (fen: number) => (fen / 100).toFixed(2);
