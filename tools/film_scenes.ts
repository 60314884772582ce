interface Scene {
  ground: string;
  /** Behind the person who speaks, on 540 by 960. */
  behind: string;
  /** What she stands behind, from her shoulders down. It is plain where words may stand. */
  before: string;
}

const cloud = (x: number, y: number, size: number) =>
  `<path fill="#fff" transform="translate(${x} ${y}) scale(${size})" d="M20 60a20 20 0 012-40 34 34 0 0164-6 24 24 0 018 46z"/>`;

const apple = (x: number, index: number) =>
  `<g transform="translate(${x} ${index % 2 ? 548 : 540})"><circle r="27" fill="${index % 3 ? "#e9483f" : "#8bc34a"}"/><path fill="none" stroke="#7a4a2e" stroke-width="5" d="M0-22q2-10 10-12"/><circle cx="-9" cy="-9" r="6" fill="#fff" opacity=".45"/></g>`;

const stripes = Array.from({ length: 9 }, (_, index) => index);
const apples = Array.from({ length: 11 }, (_, index) => index);
const drops = Array.from({ length: 16 }, (_, index) => index);

/** Where the films of the feed play, by their ids. */
export const scenes: Record<string, Scene> = {
  "feed-market": {
    ground: "#ffeeb5",
    behind: `<g class="roof">${stripes
      .map((index) => {
        const colour = index % 2 ? "#fff" : "#ff6f59";
        return `<path fill="${colour}" d="M${index * 60} 0h60v100a30 30 0 01-60 0z"/>`;
      })
      .join("")}</g>`,
    before: `${apples.map((index) => apple(index * 54, index)).join("")}
<path fill="#c98a4b" d="M-20 564h580v600H-20z"/><path fill="#a9683f" d="M-20 564h580v16H-20z"/><path stroke="#b57a40" stroke-width="5" d="M0 690h540M0 810h540"/>`,
  },
  "feed-rain": {
    ground: "#8fb0e8",
    behind: `<path fill="#7699d8" d="M0 470q130-70 290-20t250-30v540H0z"/>
<g class="sky" style="animation:drift 9s linear">${cloud(30, 70, 1.5)}${cloud(320, 40, 1.9)}</g>
<g stroke="#fff" stroke-width="4" opacity=".7" style="animation:fall 3s linear infinite">${drops
      .map((index) => {
        const [x, y] = [40 + ((index * 149) % 560), -230 + ((index * 97) % 720)];
        return `<path d="M${x} ${y}l-7 28"/>`;
      })
      .join("")}</g>`,
    before: `<path fill="#e9783f" d="M24 506h84l-10 66H34zM432 506h84l-10 66h-64z"/>
<g fill="#2f7d5b"><path d="M66 508q-50-12-50-62 46 8 50 62zM66 508q50-12 50-62-46 8-50 62zM474 508q-50-12-50-62 46 8 50 62zM474 508q50-12 50-62-46 8-50 62z"/></g><g fill="#3fb896"><path d="M66 508q-30-44 0-92 30 48 0 92zM474 508q-30-44 0-92 30 48 0 92z"/></g>
<path fill="#3a4d8f" d="M-20 590h580v600H-20z"/><path fill="#fff" d="M-20 566h580v30H-20z"/><path stroke="#4c60a6" stroke-width="6" d="M70 660h60M330 690h60M200 770h60M420 830h60M60 860h60"/>`,
  },
  "feed-weekend": {
    ground: "#aee1ff",
    behind: `<g class="sky" stroke="#fde234" stroke-width="12" stroke-linecap="round" style="animation:turn 9s linear;transform-origin:420px 130px"><circle cx="420" cy="130" r="42" fill="#fde234"/><path d="M420 54v16M420 190v16M344 130h16M480 130h16M366 76l11 11M463 173l11 11M474 76l-11 11M377 173l-11 11"/></g>
<g class="sky" style="animation:drift 9s linear">${cloud(60, 110, 1.1)}</g>
<path fill="#8fd98b" d="M0 430q120-80 270-20t270-40v590H0z"/><path fill="#6cc477" d="M0 520q180-70 540 0v440H0z"/>`,
    before: `<path fill="#c98a4b" d="M24 496h104l-10 76H34z"/><path fill="none" stroke="#a9683f" stroke-width="9" d="M36 496q40-84 80 0"/><path stroke="#a9683f" stroke-width="6" d="M30 522h92M33 546h86"/>
<path fill="#fde234" d="M440 500h56l-8 72h-40z"/><path stroke="#ff6f59" stroke-width="7" stroke-linecap="round" d="M470 500l14-44"/><path fill="#fff" d="M436 488h64v14h-64z"/>
<path fill="#d9564d" d="M-20 566h580v620H-20z"/><path fill="#fff" d="M-20 560h580v18${"a29 27 0 01-58 0".repeat(10)}z"/>`,
  },
};
