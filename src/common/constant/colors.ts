// The colours that many screens share, as 0xAARRGGBB.

export const white = 0xffffffff;
/** Texts and icons. */
export const dark = 0xff202020;
/** What matters less. */
export const grey = 0xff888888;
/** Arrows, and what is switched off. */
export const light = 0xffbdbdbd;
/** Lines between rows, and places that wait for a picture. */
export const pale = 0xffededed;
/** What the learner is meant to tap. */
export const yellow = 0xfffde234;
/** Links, and what is chosen. */
export const blue = 0xff2d4ef5;
