/** Lies over a picture of 90 by 160, in whose middle is a face of half the picture's width. */
interface Drawing {
  /**
   * Ids differ across all categories, not just within one; keep it so. `shapes` is a piece of SVG
   * without a root element, painted in the order of its text, so what stands later covers what
   * stands before. Most icon squares centre on the face: [14, 4, 62] has its middle at 14 + 31 =
   * 45. They may reach past the picture, as [-3, -12, 96] does on three sides.
   */
  id: string;
  shapes: string;
  /** What its icon shows: left, top and side of a square. */
  icon: readonly [number, number, number];
}

/**
 * The colours are pasted into the shapes as text when the module loads. Changing this one
 * recolours noses, whiskers, the shades, the mask and the graduate's cap at once.
 */
const dark = "#34313f";
const brown = "#8a5234";
/**
 * Fills every `star` and the centre of every flower, so another yellow shows far beyond the
 * drawings that name it.
 */
const yellow = "#fde234";
const blue = "#2d4ef5";
const red = "#ff5b6b";
const pink = "#ff8fab";

/**
 * Adds a mirrored copy: the matrix sends x to 90 - x and leaves y alone, so the axis is x = 45,
 * the middle of the picture. A cheek at 30 gets its twin at 60. Pass only one half, and let a
 * shape that has to close in the middle begin at 45, as the bow does, for that point stays where
 * it is. What is one-sided, such as a gleam, is mirrored too, and a shape already in the middle
 * would be painted twice.
 */
const both = (shapes: string) => `${shapes}<g transform="matrix(-1 0 0 1 90 0)">${shapes}</g>`;
/**
 * Without `fill="none"` SVG would fill the area along the path in black. One `path` can hold
 * several strokes, each begun with M. The width follows the scale of the group around it: in the
 * mask, which is scaled by 1.34, a width of 3.2 is seen as about 4.3.
 */
const line = (color: string, width: number, path: string) =>
  `<path fill="none" stroke="${color}" stroke-width="${width}" d="${path}"/>`;
/**
 * SVG applies the last transform first, so the shape is scaled around its own origin and then
 * moved; x and y are not scaled. It therefore has to be drawn around 0 0. The heart's tip at (0,
 * 9) lands with `at(13, 38, 1.2, heart)` on x 13 and y 38 + 10.8 = 48.8. The result can go through
 * `both`, which repeats a heart at 33 at 57.
 */
const at = (x: number, y: number, size: number, shape: string) =>
  `<g transform="translate(${x} ${y}) scale(${size})">${shape}</g>`;

/**
 * Starts at the tip, 9 below the origin, and rises to 8 above it, with the notch at -3: 17 units
 * high in all, so a size of 1.4 makes it 23.8.
 */
const heart = `<path fill="${red}" d="M0 9C-12 2-11-8-5-8c3 0 5 2 5 5 0-3 2-5 5-5 6 0 7 10-5 17z"/>`;
/**
 * Ten corners, tips and hollows by turns, reaching 9 to each side. At size 1.4 that is 12.6, so
 * the two stars of the glasses, centred on 33 and 57, overlap slightly at 45.
 */
const star = `<path fill="${yellow}" d="M0-9l2.7 5.7 6.3.9-4.5 4.4 1 6.2L0 5.2l-5.5 3 1-6.2L-9-2.4l6.3-.9z"/>`;
/**
 * Five petals of radius 4 stand about 5 from the origin, a fifth of a turn apart; a circle without
 * `cx` or `cy` has 0 there. The petals take `color` from their group. The centre comes last, so it
 * covers the place where they meet.
 */
const flowerOf = (color: string) =>
  `<g fill="${color}"><circle cy="-5" r="4"/><circle cx="4.8" cy="-1.5" r="4"/><circle cx="3" cy="4" r="4"/><circle cx="-3" cy="4" r="4"/><circle cx="-4.8" cy="-1.5" r="4"/></g><circle r="3" fill="${yellow}"/>`;
/**
 * The path is filled, not stroked, and SVG closes it for that, so stems and beam form one solid
 * piece from x -3 to 7. The heads overlap its lower corners: the left one is centred on -5.5 and
 * reaches 3.5 to the side, to -2.
 */
const note = `<path fill="${blue}" d="M-3 5V-8L7-10V3"/><ellipse cx="-5.5" cy="5" rx="3.5" ry="2.8" fill="${blue}"/><ellipse cx="4.5" cy="3" rx="3.5" ry="2.8" fill="${blue}"/>`;
/**
 * Three strokes through the origin, about 60 degrees apart, and a small V at either end of the
 * upright one. `line` runs while the module loads, so its definition has to stand above. At size
 * 0.6 the width of 2 becomes 1.2.
 */
const flake = line("#8fd0ff", 2, "M0-8V8M-7-4L7 4M-7 4L7-4M-3-8l3 3 3-3M-3 8l3-3 3 3");

/**
 * These lie at their final place on the face and go into a drawing as they are, without `at`. The
 * left one covers x 24.5 to 35.5, inside a face that spans 22.5 to 67.5.
 */
const cheeks = both(`<ellipse cx="30" cy="93" rx="5.5" ry="3.4" fill="${pink}"/>`);
/**
 * Two strokes a side, from x 33 out to 21, the upper rising by 3 and the lower falling by 2. They
 * end just past the edge of the face.
 */
const whiskers = both(line(dark, 1.3, "M33 90l-12-3M33 94l-12 2"));
/**
 * Runs from x 40.5 to 49.5 with its point at 45, so it is symmetric already and stays outside
 * `both`. The colour is left to the drawing: pink for the bunny, dark for the cat, the fox and the
 * panda.
 */
const noseOf = (color: string) =>
  `<path fill="${color}" d="M40.5 87q4.5-3 9 0-1 4-4.5 5-3.5-1-4.5-5z"/>`;

/** By category. The phone expects the mask that hides a face from strangers at the third place. */
export const drawings: Record<string, readonly Drawing[]> = {
  热门: [
    {
      id: "bunny",
      icon: [14, 4, 62],
      shapes: `${both(`<path fill="#fff3ee" d="M29 53C17 34 16 11 25 9s16 17 15 40z"/><path fill="${pink}" d="M29 46C22 32 21 19 26 18s10 13 9 27z"/>`)}${cheeks}${noseOf(pink)}`,
    },
    {
      id: "bear",
      icon: [11, 35, 68],
      shapes: `${both(`<circle cx="26" cy="48" r="11" fill="#a86b45"/><circle cx="26.5" cy="49" r="6" fill="#f3c9a2"/>`)}<ellipse cx="45" cy="92" rx="11" ry="8" fill="#f7dcc0"/><ellipse cx="45" cy="88" rx="4.2" ry="3" fill="${dark}"/>${line(dark, 1.3, "M45 90v3q-2.5 3-5 .5M45 93q2.5 3 5 .5")}`,
    },
    {
      // The app's own cat hides the whole face.
      id: "mask",
      icon: [4, 36, 82],
      shapes: `<g transform="translate(-19.3 9) scale(1.34)"><path d="M23 42c-2-9-1-18 2-20s11 3 16 8c4.5-1 9.5-1 14 0 5-5 13-10 16-8s4 11 2 20c3 4 4 8 4 12 0 14-13 23-29 23s-29-9-29-23c0-4 1-8 4-12z" fill="${dark}"/><path d="M29 28c2 0 5 2 8 5-3 1-5 3-7 5-1-4-2-8-1-10zM67 28c-2 0-5 2-8 5 3 1 5 3 7 5 1-4 2-8 1-10zM45.5 58.5h5L48 61.5z" fill="${yellow}"/>${line("#fff", 3.2, "M30 53c1.5-6 10.5-6 12 0M54 53c1.5-6 10.5-6 12 0")}${line("#fff", 2, "M48 61.5c0 4-6 5-8 1.5M48 61.5c0 4 6 5 8 1.5")}</g>`,
    },
    {
      id: "crown",
      icon: [17, 14, 56],
      shapes: `<path fill="#ffc93d" d="M26 52l-5-25 14 10L45 18l10 19 14-10-5 25z"/><path fill="#f2a81d" d="M26 46q19-4 38 0v7q-19-4-38 0z"/><circle cx="45" cy="35" r="3.5" fill="${red}"/><circle cx="34" cy="41" r="2.2" fill="${blue}"/><circle cx="56" cy="41" r="2.2" fill="${blue}"/>`,
    },
    {
      id: "shades",
      icon: [16, 54, 58],
      shapes: `${both(`<path fill="${dark}" d="M21 74q11-3 21 0 2 1 3 1v4h-2q-2 14-11 14-10 0-11-19z"/>${line("#fff", 1.6, "M28 79l5 7M33 78l4 5")}`)}`,
    },
    {
      id: "hearts",
      icon: [9, 13, 72],
      shapes: `${both(`${line(dark, 1.6, "M32 49L25 30")}${at(23, 25, 1.1, heart)}`)}<path fill="none" stroke="${pink}" stroke-width="5" d="M24 60q2-16 21-16t21 16"/>${cheeks}`,
    },
    {
      id: "headphones",
      icon: [11, 34, 68],
      shapes: `${line(blue, 5.5, "M21 78V70q0-28 24-28t24 28v8")}${both(`<rect x="14" y="72" width="11" height="24" rx="5.5" fill="${yellow}"/><rect x="21" y="73" width="5" height="22" rx="2.5" fill="${dark}"/>`)}`,
    },
    {
      id: "blossoms",
      icon: [12, 18, 66],
      shapes: `${line("#6cc287", 4, "M22 60q3-14 23-14t23 14")}${at(24, 54, 1, flowerOf("#fff"))}${at(34, 46, 1.2, flowerOf(pink))}${at(47, 42, 1.4, flowerOf("#ffb86b"))}${at(59, 47, 1.1, flowerOf("#b79bff"))}${at(67, 56, 0.9, flowerOf("#fff"))}`,
    },
    {
      id: "rainbow",
      icon: [-2, 0, 94],
      shapes: `${line(red, 5, "M14 52a31 31 0 0 1 62 0")}${line(yellow, 5, "M19 52a26 26 0 0 1 52 0")}${line("#5b8cff", 5, "M24 52a21 21 0 0 1 42 0")}${both(`<path fill="#fff" d="M8 60q-6-1-5-7 2-5 8-4 3-7 10-4 5 3 4 6 5 1 4 6-1 3-5 3z"/><circle cx="13" cy="54" r="1.2" fill="${dark}"/><circle cx="20" cy="54" r="1.2" fill="${dark}"/>`)}`,
    },
    {
      id: "bow",
      icon: [13, 14, 64],
      shapes: `${both(`<path fill="${pink}" d="M45 44q-9-13-22-13-7 1-7 14t7 15q13 0 22-12z"/>${line("#e9607f", 1.8, "M39 44l-10-4M39 48l-9 4")}`)}<rect x="39" y="38" width="12" height="15" rx="5" fill="#e9607f"/>`,
    },
  ],
  动物: [
    {
      id: "cat",
      icon: [9, 27, 72],
      shapes: `${both(`<path fill="${dark}" d="M22 59q-5-22-1-30 11 2 20 16-12 3-19 14z"/><path fill="${yellow}" d="M24 51q-2-10-.5-15 6 2 11 9-6 1-10.5 6z"/>`)}${noseOf(dark)}${whiskers}`,
    },
    {
      id: "dog",
      icon: [6, 40, 78],
      shapes: `${both(`<path fill="${brown}" d="M33 43C19 41 10 52 10 68q0 14 7 14 8 0 9-18 1-10 9-16z"/>`)}<path fill="${pink}" d="M41 99h8v7q0 5-4 5t-4-5z"/>${line("#e0607f", 1.2, "M45 100v6")}<ellipse cx="45" cy="89" rx="6" ry="4.5" fill="${dark}"/>`,
    },
    {
      id: "fox",
      icon: [7, 29, 76],
      shapes: `${both(`<path fill="#ff9547" d="M21 61q-5-23-2-33 12 3 22 17-13 4-20 16z"/><path fill="#fff" d="M23 52q-2-11-.5-16 7 3 12 10-7 1-11.5 6z"/><path fill="#fff" d="M22 92q9-3 17 2-3 9-10 10-6-3-7-12z"/>`)}${noseOf(dark)}`,
    },
    {
      id: "panda",
      icon: [11, 34, 68],
      shapes: `${both(`<circle cx="25" cy="48" r="11" fill="${dark}"/><path fill="${dark}" d="M40 77q-8-4-13 3-4 8 1 12 6 3 10-4 3-5 2-11z"/><circle cx="35" cy="82.5" r="3" fill="#fff"/>`)}${noseOf(dark)}`,
    },
    {
      id: "deer",
      icon: [1, 12, 88],
      shapes: `${both(`${line(brown, 4.5, "M33 47q-3-16-11-22M27 32q-1-9 2-15M29 37q-8-1-13-6")}<path fill="#c98a58" d="M26 56q-14 0-18-9 10-5 20 2z"/>`)}${cheeks}<ellipse cx="45" cy="89" rx="6" ry="5" fill="${red}"/>`,
    },
    {
      id: "frog",
      icon: [15, 17, 60],
      shapes: `<path fill="#7ed69b" d="M18 62q-2-20 27-20t27 20q-27-9-54 0z"/>${both(`<circle cx="28" cy="40" r="10" fill="#7ed69b"/><circle cx="28" cy="39" r="6" fill="#fff"/><circle cx="29.5" cy="39" r="3" fill="${dark}"/>`)}${cheeks}`,
    },
    {
      id: "pig",
      icon: [10, 36, 70],
      shapes: `${both(`<path fill="${pink}" d="M20 60q-4-14-1-21 13-1 20 8-12 3-19 13z"/><path fill="#e9607f" d="M23 53q-2-5-.5-9 6 0 10 4-6 2-9.5 5z"/>`)}<ellipse cx="45" cy="90" rx="10" ry="7.5" fill="${pink}"/><ellipse cx="41.5" cy="90" rx="1.8" ry="2.8" fill="#c9415f"/><ellipse cx="48.5" cy="90" rx="1.8" ry="2.8" fill="#c9415f"/>`,
    },
  ],
  帽子: [
    {
      id: "party",
      icon: [13, -2, 64],
      shapes: `<path fill="${blue}" d="M27 53L45 6l18 47q-18 6-36 0z"/><path fill="${yellow}" d="M32.5 39q14 5 28-5l2 6q-16 11-32.5 6zM38.5 23q7 3 14-2l2 5q-9 6-18 3z"/><circle cx="45" cy="7" r="6" fill="${red}"/>`,
    },
    {
      id: "santa",
      icon: [13, 5, 70],
      shapes: `<path fill="#f0404f" d="M22 53q2-32 27-34 22 0 26 27l-7 3q-4-10-10-11 4 7 6 15z"/><rect x="17" y="47" width="56" height="12" rx="6" fill="#fff7f2"/><circle cx="73" cy="50" r="7" fill="#fff7f2"/>`,
    },
    {
      id: "graduate",
      icon: [3, 0, 84],
      shapes: `<path fill="#39404f" d="M25 40h40v14q-20-8-40 0z"/><path fill="${dark}" d="M45 18l40 15-40 15L5 33z"/>${line(yellow, 2.4, "M45 33l29 6v16")}<path fill="${yellow}" d="M71 54h6l2 10h-10z"/>`,
    },
    {
      id: "chef",
      icon: [8, -4, 74],
      shapes: `<path fill="#fff7f2" d="M27 44C10 42 12 20 28 22 31 6 59 6 62 22c16-2 18 20 1 22z"/><path fill="#ffe1d0" d="M27 42h36v13q-18-5-36 0z"/>${line("#ffc9ad", 1.6, "M36 30v9M45 28v11M54 30v9")}`,
    },
    {
      id: "straw",
      icon: [-3, 3, 96],
      shapes: `<path fill="#f2c46d" d="M25 50q-1-27 20-27t20 27z"/><path fill="${red}" d="M25 42q20 5 40 0v9H25z"/><path fill="#ffd98a" d="M3 56q2-9 22-7 20 5 40 0 20-2 22 7-42 9-84 0z"/>${at(61, 46, 0.9, flowerOf("#fff"))}`,
    },
    {
      id: "wizard",
      icon: [-3, -12, 96],
      shapes: `<path fill="#5b4bd6" d="M26 51Q32 18 58-1q-4 12 0 21 6 15 7 31z"/><path fill="#463aa8" d="M5 56q3-8 21-8 19 5 39 0 18 0 20 8-40 10-80 0z"/>${at(44, 34, 0.8, star)}${at(54, 16, 0.45, star)}`,
    },
  ],
  眼镜: [
    {
      id: "round",
      icon: [13, 50, 64],
      shapes: `${both(`<circle cx="34" cy="82" r="10.5" fill="#fff" fill-opacity=".25" stroke="${brown}" stroke-width="2.6"/>${line(brown, 2.6, "M23.5 80l-3-2")}`)}${line(brown, 2.6, "M44.5 81q.5-.4 1 0")}`,
    },
    {
      id: "lovely",
      icon: [11, 48, 68],
      shapes: `${both(at(33, 81, 1.35, heart))}${both(line("#fff", 1.6, "M25 77q0-4 4-5"))}${line("#d93a4d", 2.6, "M43 77q2-1 4 0")}`,
    },
    {
      id: "stars",
      icon: [11, 48, 68],
      shapes: `${both(at(33, 82, 1.4, star))}${both(`<circle cx="33" cy="82" r="5.5" fill="${dark}"/>${line("#fff", 1.2, "M30 81l2-2")}`)}${line("#e8c400", 2.6, "M43 79h4")}`,
    },
    {
      id: "pixels",
      icon: [12, 49, 66],
      shapes: `<path fill="${dark}" d="M18 75h54v4h-3v4h-3v4h-3v3H51v-3h-3v-4h-6v4h-3v3H27v-3h-3v-4h-3v-4h-3z"/><path fill="#fff" d="M27 79h3v3h3v3h-3v-3h-3zM33 79h3v3h-3zM51 79h3v3h3v3h-3v-3h-3zM57 79h3v3h-3z"/>`,
    },
    {
      id: "cinema",
      icon: [12, 49, 66],
      shapes: `<path fill="#fff7f2" d="M19 73q26-3 52 0v15q0 4-4 4H52q-4 0-5-4-2-3-4 0-1 4-5 4H23q-4 0-4-4z"/><rect x="23" y="77" width="18" height="11" rx="3" fill="${red}"/><rect x="49" y="77" width="18" height="11" rx="3" fill="#38b6ff"/>`,
    },
    {
      id: "moustache",
      icon: [13, 56, 64],
      shapes: `${both(`<path fill="#4a332c" d="M45 92q-8-5-13 0-5 5-11 1 3 9 12 8 8 0 12-5z"/>`)}${both(`<path fill="#4a332c" d="M25 72q8-6 17-2v4q-8-3-16 2z"/>`)}`,
    },
  ],
  氛围: [
    {
      id: "love",
      icon: [-1, 10, 54],
      shapes: `${at(13, 38, 1.2, heart)}${at(30, 22, 0.7, heart)}${at(41, 33, 0.5, heart)}${at(76, 30, 1.4, heart)}${at(80, 62, 0.7, heart)}${at(9, 72, 0.8, heart)}${at(12, 128, 1.1, heart)}${at(78, 120, 1.3, heart)}${at(66, 142, 0.7, heart)}`,
    },
    {
      id: "glitter",
      icon: [-1, 10, 54],
      shapes: `${at(14, 40, 1.3, star)}${at(32, 20, 0.8, star)}${at(47, 36, 0.5, star)}${at(76, 28, 1.1, star)}${at(81, 60, 0.7, star)}${at(9, 76, 0.6, star)}${at(13, 130, 1, star)}${at(79, 122, 1.4, star)}${at(62, 144, 0.6, star)}`,
    },
    {
      id: "spring",
      icon: [-1, 10, 54],
      shapes: `${at(13, 38, 1.2, flowerOf(pink))}${at(33, 20, 0.8, flowerOf("#fff"))}${at(46, 38, 0.6, flowerOf(pink))}${at(77, 26, 1.2, flowerOf("#fff"))}${at(82, 58, 0.7, flowerOf(pink))}${at(12, 134, 1.5, flowerOf("#fff"))}${at(30, 149, 1, flowerOf(pink))}${at(78, 132, 1.6, flowerOf(pink))}${at(61, 150, 0.9, flowerOf("#fff"))}`,
    },
    {
      id: "snow",
      icon: [-1, 10, 54],
      shapes: `${at(13, 38, 1.1, flake)}${at(33, 20, 0.8, flake)}${at(45, 38, 0.6, flake)}${at(76, 26, 1.2, flake)}${at(81, 60, 0.8, flake)}${at(8, 76, 0.6, flake)}${at(14, 130, 0.9, flake)}${at(78, 120, 1.1, flake)}${at(58, 146, 0.7, flake)}`,
    },
    {
      id: "music",
      icon: [-1, 10, 54],
      shapes: `${at(15, 40, 1.2, note)}${at(34, 22, 0.8, note)}${at(47, 38, 0.6, note)}${at(75, 30, 1.1, note)}${at(80, 62, 0.7, note)}${at(10, 78, 0.7, note)}${at(14, 130, 0.9, note)}${at(76, 122, 1.2, note)}`,
    },
  ],
  心情: [
    {
      id: "shy",
      icon: [14, 62, 62],
      shapes: `${both(`<ellipse cx="29" cy="93" rx="8" ry="5" fill="${pink}"/>${line("#e9607f", 1.4, "M25 95l2-4M29 95l2-4M33 95l1-3")}`)}`,
    },
    {
      id: "tears",
      icon: [16, 70, 58],
      shapes: both(
        `<path fill="#6ec6ff" d="M30 88h9q1 12-2 24-4 5-8 0-2-12 1-24z"/>${line("#fff", 1.6, "M33 93v12")}`,
      ),
    },
    {
      id: "angry",
      icon: [48, 29, 38],
      shapes: `${line("#f0404f", 4.5, "M63 36q-1 8-9 9M71 36q1 8 9 9M63 58q-1-8-9-9M71 58q1-8 9-9")}${both(line(dark, 3.4, "M27 69l13 5"))}`,
    },
    {
      id: "idea",
      icon: [17, -5, 56],
      shapes: `<path fill="${yellow}" d="M45 6c8 0 13 6 13 12 0 7-7 8-7 14H39c0-6-7-7-7-14 0-6 5-12 13-12z"/><rect x="39.5" y="32" width="11" height="6" rx="2.5" fill="#8b93a5"/>${line("#e8a900", 1.8, "M42 31l-2-9 5 3 5-3-2 9")}${line(yellow, 3, "M24 18h-5M66 18h5M29 5l-4-3M61 5l4-3")}`,
    },
    {
      id: "sleepy",
      icon: [44, 10, 48],
      shapes: `${line(blue, 4, "M53 44h9l-9 11h9M64 29h8l-8 10h8M76 17h7l-7 8h7")}<circle cx="39" cy="96" r="8" fill="#bfe6ff" fill-opacity=".8"/>${line("#fff", 1.6, "M34 94q1-3 4-3")}`,
    },
  ],
};
