/**
 * Holds the scenery of the feed's films as SVG text: a colour for the ground, one layer behind the
 * speaker and one before her. Small helpers draw the parts that repeat, and the scenes put them
 * together. Later shapes cover earlier ones, so the order within a layer matters. What has to
 * reach the sides runs from -150 to 690, beyond the 540 of the film: with a step of 60, `row`
 * draws 15 pieces, the first at -150 and the last beginning at 690. `front` defines a pattern with
 * a fixed id, so a scene can use it only once.
 */
interface Scene {
  ground: string;
  /** Behind the person who speaks, on 540 by 960 with room at the sides. */
  behind: string;
  /** What she stands behind. White words are written over it. */
  before: string;
}

/**
 * `x` and `y` place the upper left corner, not the middle, and the cloud grows from there to the
 * right and down. At size 1 it is a little over 100 wide and 60 high.
 */
const cloud = (x: number, y: number, size: number) =>
  `<path fill="#fff" transform="translate(${x} ${y}) scale(${size})" d="M20 60a20 20 0 012-40 34 34 0 0164-6 24 24 0 018 46z"/>`;

/** From the height of her shoulders down. */
const front = (fill: string, pattern: string) =>
  `<pattern id="front" width="120" height="120" patternUnits="userSpaceOnUse">${pattern}</pattern>
<path fill="${fill}" d="M-150 564h840v900h-840z"/><path fill="url(#front)" d="M-150 564h840v900h-840z"/>`;

/**
 * `x` is the middle of the apple. Those with an odd index lie 8 lower, and those whose index
 * divides by 3 are green: 0 is green and high, 1 red and low, 3 green and low. The colours and
 * heights thus repeat after six apples.
 */
const apple = (x: number, index: number) =>
  `<g transform="translate(${x} ${index % 2 ? 548 : 540})"><circle r="27" fill="${index % 3 ? "#e9483f" : "#8bc34a"}"/><path fill="none" stroke="#7a4a2e" stroke-width="5" d="M0-22q2-10 10-12"/><circle cx="-9" cy="-9" r="6" fill="#fff" opacity=".45"/></g>`;

/** From one side to the other. */
const row = (draw: (x: number, index: number) => string, step: number) =>
  Array.from({ length: 840 / step + 1 }, (_, index) => draw(index * step - 150, index)).join("");

/** Where the films of the feed play, by their ids. */
export const scenes: Record<string, Scene> = {
  "feed-market": {
    ground: "#ffeeb5",
    behind: `<g class="roof">${row((x, index) => `<path fill="${index % 2 ? "#fff" : "#ff6f59"}" d="M${x} 0h60v100a30 30 0 01-60 0z"/>`, 60)}</g>`,
    before: `${row(apple, 54)}${front("#ad6d3d", '<path stroke="#97592f" stroke-width="6" d="M0 3h120M0 63h120"/><path stroke="#97592f" stroke-width="8" stroke-linecap="round" d="M20 33h.1M80 93h.1"/>')}`,
  },
  "feed-rain": {
    ground: "#8fb0e8",
    behind: `<path fill="#7699d8" d="M-150 500q110-60 260-40t180-20 250 20 150 10v400h-840z"/>
<g class="sky" style="animation:drift 9s linear">${cloud(-90, 190, 1.5)}${cloud(400, 150, 1.9)}</g>
<g stroke="#fff" stroke-width="4" opacity=".7" style="animation:fall 3s linear infinite">${row((x, index) => `<path d="M${x + 60} ${-230 + ((index * 197) % 720)}l-7 28"/>`, 40)}</g>`,
    before: `<path fill="#e9783f" d="M24 506h84l-10 66H34zM432 506h84l-10 66h-64z"/>
<g fill="#2f7d5b"><path d="M66 508q-50-12-50-62 46 8 50 62zM66 508q50-12 50-62-46 8-50 62zM474 508q-50-12-50-62 46 8 50 62zM474 508q50-12 50-62-46 8-50 62z"/></g><g fill="#3fb896"><path d="M66 508q-30-44 0-92 30 48 0 92zM474 508q-30-44 0-92 30 48 0 92z"/></g>
${front("#3a4d8f", '<path stroke="#4a5ea3" stroke-width="5" d="M0 60h120M0 120h120M30 0v60M90 60v60"/>')}<path fill="#5b70bb" d="M-150 564h840v20h-840z"/>`,
  },
  "feed-weekend": {
    ground: "#aee1ff",
    behind: `<g class="sky" transform="translate(510 230)" stroke="#fde234" stroke-width="12" stroke-linecap="round"><g style="animation:turn 9s linear"><circle r="42" fill="#fde234"/><path d="M0-76v16M0 60v16M-76 0h16M60 0h16M-54-54l11 11M43 43l11 11M54-54l-11 11M-43 43l-11 11"/></g></g>
<g class="sky" style="animation:drift 9s linear">${cloud(-70, 190, 1.4)}</g>
<path fill="#8fd98b" d="M-150 460q140-80 300-30t270-20 270 10v590h-840z"/><path fill="#6cc477" d="M-150 540q330-100 840 0v440h-840z"/>`,
    before: `<path fill="#c98a4b" d="M24 496h104l-10 76H34z"/><path fill="none" stroke="#a9683f" stroke-width="9" d="M36 496q40-84 80 0"/><path stroke="#a9683f" stroke-width="6" d="M30 522h92M33 546h86"/>
<path fill="#fde234" d="M440 500h56l-8 72h-40z"/><path stroke="#ff6f59" stroke-width="7" stroke-linecap="round" d="M470 500l14-44"/><path fill="#fff" d="M436 488h64v14h-64z"/>
${front("#c9463f", '<path fill="#b93a35" d="M0 0h60v60H0zM60 60h60v60H60z"/>')}`,
  },
};
