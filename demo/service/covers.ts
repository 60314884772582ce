/** A subject on its ground, with room to be cut to a square or a strip. */
function cover(ground: string, disc: string, shapes: string): string {
  return `<svg xmlns="http://www.w3.org/2000/svg" width="600" height="800" viewBox="0 0 300 400">
<path fill="${ground}" d="M0 0h300v400H0z"/>
<g fill="#fff" opacity=".45"><circle cx="38" cy="64" r="9"/><circle cx="262" cy="342" r="12"/><circle cx="250" cy="52" r="5"/><circle cx="50" cy="352" r="6"/></g>
<circle cx="150" cy="200" r="118" fill="${disc}"/>
<g stroke-linecap="round" stroke-linejoin="round">${shapes}</g>
</svg>`;
}

const travel = cover(
  "#bfe3ff",
  "#e2f3ff",
  `<path fill="none" stroke="#202020" stroke-width="7" d="M128 168v-22q0-8 8-8h28q8 0 8 8v22"/>
<rect x="92" y="164" width="116" height="104" rx="16" fill="#fde234"/>
<path stroke="#e8c400" stroke-width="5" d="M116 166v100M184 166v100"/>
<circle cx="112" cy="274" r="8" fill="#202020"/><circle cx="188" cy="274" r="8" fill="#202020"/>
<circle cx="150" cy="208" r="20" fill="#2d4ef5"/><path fill="#7ed69b" d="M138 198q8-10 16-6l-4 10-10 4zM152 212l12-4q4 10-6 14z"/>
<path fill="none" stroke="#fff" stroke-width="4" stroke-dasharray="1 10" d="M60 176q18-54 88-64"/>
<g stroke="#202020" stroke-width="3" transform="translate(158 116) rotate(-14)"><path fill="#2d4ef5" d="M4-4l-8-20h13l13 20z"/><path fill="#fff" d="M0 0q0-8 12-8h46q18 0 23 8-5 8-23 8H12Q0 8 0 0z"/><path fill="#fde234" d="M34 2L20 25h12L54 2z"/></g>`,
);

const coffee = cover(
  "#ffd9c2",
  "#ffeee2",
  `<ellipse cx="142" cy="272" rx="76" ry="10" fill="#e9b694"/>
<path fill="none" stroke="#fff" stroke-width="14" d="M190 196h12q22 0 22 20t-22 20h-14"/>
<path fill="#fff" d="M84 180h112v44q0 44-44 44h-24q-44 0-44-44z"/>
<ellipse cx="140" cy="181" rx="56" ry="13" fill="#8a5234"/>
<path fill="#ffd9a8" d="M140 190q-16-6-13-12 5-4 13 2 8-6 13-2 3 6-13 12z"/>
<g fill="#202020"><circle cx="122" cy="220" r="4.5"/><circle cx="158" cy="220" r="4.5"/></g>
<path fill="none" stroke="#202020" stroke-width="4" d="M133 230q7 7 14 0"/>
<g fill="#ff9d8a" opacity=".7"><circle cx="111" cy="231" r="6"/><circle cx="169" cy="231" r="6"/></g>
<path fill="none" stroke="#d79873" stroke-width="6" d="M118 154q-8-10 0-18t0-18M146 154q-8-10 0-18t0-18"/>
<path fill="#2d4ef5" d="M184 100h46q12 0 12 12v20q0 12-12 12h-22l-14 13v-13h-10q-12 0-12-12v-20q0-12 12-12z"/>
<g fill="#fff"><circle cx="192" cy="122" r="4"/><circle cx="207" cy="122" r="4"/><circle cx="222" cy="122" r="4"/></g>`,
);

const work = cover(
  "#cdd7ff",
  "#e9edff",
  `<rect x="84" y="136" width="132" height="94" rx="10" fill="#202020"/><rect x="92" y="144" width="116" height="78" rx="4" fill="#fff"/>
<path fill="#d5dae8" d="M66 230h168l-8 16q-3 6-10 6H84q-7 0-10-6z"/><path fill="#b3bbd0" d="M130 230h40l-4 7h-32z"/>
<g fill="#2d4ef5"><rect x="106" y="188" width="14" height="22" rx="3"/><rect x="128" y="174" width="14" height="36" rx="3"/></g><rect x="150" y="158" width="14" height="52" rx="3" fill="#fde234"/>
<path stroke="#cdd3e2" stroke-width="5" d="M176 166h20M176 180h20M176 194h12"/>
<path fill="#ff8f6b" d="M202 104h42q10 0 10 10v16q0 10-10 10h-8l-14 12v-12h-20q-10 0-10-10v-16q0-10 10-10z"/>
<path stroke="#fff" stroke-width="5" d="M206 122h34"/>
<path fill="#2f9e83" d="M62 224q-14-22 0-44 14 22 0 44z"/><path fill="#3fb896" d="M62 226q-24-6-26-30 22 4 26 30zM62 226q24-6 24-30-20 4-24 30z"/><path fill="#fff" d="M48 222h28l-4 30H52z"/>`,
);

const series = cover(
  "#ddd0fb",
  "#efe8ff",
  `<path fill="none" stroke="#202020" stroke-width="5" d="M150 146l-28-34M150 146l24-30"/><circle cx="121" cy="110" r="6" fill="#ff6f91"/><circle cx="175" cy="114" r="6" fill="#ff6f91"/>
<path stroke="#202020" stroke-width="9" d="M110 246l-8 20M190 246l8 20"/>
<rect x="72" y="142" width="156" height="108" rx="20" fill="#7a63d8"/><rect x="84" y="154" width="104" height="84" rx="14" fill="#fff3c4"/>
<path fill="#2d4ef5" stroke="#2d4ef5" stroke-width="8" d="M126 178l28 18-28 18z"/>
<circle cx="208" cy="172" r="8" fill="#fde234"/><circle cx="208" cy="196" r="8" fill="#fff"/><path stroke="#5a45b5" stroke-width="4" d="M200 218h16M200 228h16"/>
<g fill="#fff6da"><circle cx="222" cy="236" r="10"/><circle cx="238" cy="230" r="11"/><circle cx="254" cy="237" r="10"/><circle cx="232" cy="222" r="9"/><circle cx="246" cy="220" r="9"/></g>
<path fill="#fff" d="M210 238h56l-8 46h-40z"/><path fill="#ff5b6b" d="M220 238h10l2 46h-8zM246 238h10l-5 46h-8z"/>`,
);

const restaurant = cover(
  "#ffe39a",
  "#fff4cf",
  `<ellipse cx="150" cy="268" rx="86" ry="10" fill="#ecc564"/>
<path fill="none" stroke="#c98a4b" stroke-width="7" d="M214 108l-52 84M232 116l-56 78"/>
<path fill="#ffd46b" d="M82 190q8-26 36-22 10-18 34-14 22-8 38 12 22 0 28 24z"/>
<path fill="none" stroke="#f0ab35" stroke-width="5" d="M98 188q6-16 20-10t20 10M140 186q4-20 22-18t18 18M186 188q6-10 18-6"/>
<circle cx="130" cy="176" r="15" fill="#fff"/><circle cx="130" cy="176" r="7" fill="#ffa726"/>
<path fill="#3fb896" d="M164 176q10-14 22-6-4 14-22 6z"/>
<path fill="#e9483f" d="M70 190h160q0 50-42 68v8h-76v-8q-42-18-42-68z"/>
<path fill="none" stroke="#fff" stroke-width="5" d="M84 210q12 12 24 0t24 0 24 0 24 0 24 0 12 4"/>
<path fill="none" stroke="#fff" stroke-width="6" d="M106 140q-8-10 0-18t0-16M134 134q-8-10 0-18t0-16"/>`,
);

const shopping = cover(
  "#ffc9d6",
  "#ffe6ec",
  `<rect x="166" y="174" width="66" height="92" rx="8" fill="#2d4ef5" transform="rotate(8 199 220)"/><path fill="none" stroke="#1c36c2" stroke-width="6" d="M190 178q0-26 14-24t10 28"/>
<path fill="none" stroke="#202020" stroke-width="7" d="M108 178v-16q0-26 26-26t26 26v16"/>
<path fill="#fde234" d="M78 170h112l8 90q1 12-12 12H82q-13 0-12-12z"/>
<circle cx="108" cy="184" r="5" fill="#202020"/><circle cx="160" cy="184" r="5" fill="#202020"/>
<g fill="#202020"><circle cx="116" cy="220" r="5"/><circle cx="152" cy="220" r="5"/></g><path fill="none" stroke="#202020" stroke-width="5" d="M122 234q12 12 24 0"/>
<path fill="#fff" stroke="#ff6f91" stroke-width="4" d="M204 106l32 4 4 32-34 34-36-36z" transform="translate(0 -8)"/><circle cx="226" cy="116" r="5" fill="#ff6f91"/><path stroke="#ff6f91" stroke-width="5" d="M192 132l18 18"/>`,
);

const directions = cover(
  "#bfeeda",
  "#e0f8ee",
  `<path fill="#fff" d="M64 164l56-18v104l-56 18z"/><path fill="#eaf3ee" d="M120 146l60 18v104l-60-18z"/><path fill="#fff" d="M180 164l56-18v104l-56 18z"/>
<path fill="#a9dcf6" d="M64 226l56-20v26l-56 18zM120 206l60 26v26l-60-26zM180 232l56-14v28l-56 16z"/>
<path fill="#c9ecc0" d="M70 172l40-13v24l-40 14zM190 170l38-12v30l-38 12z"/>
<path fill="none" stroke="#ff8f6b" stroke-width="6" stroke-dasharray="2 12" d="M88 238q16-40 44-28t26-20"/>
<circle cx="88" cy="238" r="7" fill="#ff8f6b"/>
<ellipse cx="162" cy="196" rx="14" ry="5" opacity=".18"/>
<path fill="#2d4ef5" d="M162 194q-36-40-36-64a36 36 0 0172 0q0 24-36 64z"/><circle cx="162" cy="130" r="15" fill="#fff"/><circle cx="162" cy="130" r="6" fill="#fde234"/>`,
);

const calls = cover(
  "#cfe0ff",
  "#eaf1ff",
  `<rect x="102" y="104" width="96" height="184" rx="18" fill="#202020"/><rect x="109" y="112" width="82" height="168" rx="12" fill="#fff0b8"/>
<path fill="#2f9e83" d="M116 246q2-30 34-32 32 2 34 32z"/><path fill="#f7c9a6" d="M140 200h20v20q-10 10-20 0z"/><circle cx="150" cy="186" r="25" fill="#ffdcc4"/>
<path fill="#4a332c" d="M124 190q-6-38 26-38t26 38q-4-14-14-20-16 10-30 4-6 4-8 16z"/>
<g fill="#202020"><circle cx="141" cy="189" r="3"/><circle cx="159" cy="189" r="3"/></g><path fill="none" stroke="#8c3b34" stroke-width="3" d="M144 199q6 5 12 0"/>
<rect x="109" y="244" width="82" height="36" rx="12" fill="#fff"/><circle cx="132" cy="262" r="10" fill="#3fb896"/><circle cx="168" cy="262" r="10" fill="#ff5b6b"/>
<path fill="#fde234" d="M208 126h36q12 0 12 12v14q0 12-12 12h-18l-16 14v-14h-2q-12 0-12-12v-14q0-12 12-12z"/><path stroke="#202020" stroke-width="5" d="M212 146h28"/>
<path fill="#2d4ef5" d="M92 206H56q-12 0-12 12v14q0 12 12 12h6v13l15-13h15q12 0 12-12v-14q0-12-12-12z"/><path stroke="#fff" stroke-width="5" d="M60 226h28"/>`,
);

const songs = cover(
  "#ffd0ba",
  "#ffe9de",
  `<path fill="none" stroke="#202020" stroke-width="13" d="M88 206v-16a62 62 0 01124 0v16"/>
<rect x="74" y="194" width="32" height="62" rx="16" fill="#2d4ef5"/><rect x="194" y="194" width="32" height="62" rx="16" fill="#2d4ef5"/>
<rect x="98" y="200" width="12" height="50" rx="6" fill="#1c36c2"/><rect x="190" y="200" width="12" height="50" rx="6" fill="#1c36c2"/>
<path fill="none" stroke="#e9483f" stroke-width="7" d="M138 238v-52l36-8v50"/><path stroke="#e9483f" stroke-width="10" d="M139 193l34-8"/>
<ellipse cx="128" cy="239" rx="13" ry="10" fill="#e9483f"/><ellipse cx="164" cy="229" rx="13" ry="10" fill="#e9483f"/>
<path fill="#fde234" d="M56 132l6 12 13 2-9 9 2 13-12-6-12 6 2-13-9-9 13-2zM240 128l5 10 11 1-8 8 2 11-10-5-10 5 2-11-8-8 11-1z"/>`,
);

const sports = cover(
  "#c6efc4",
  "#e5f9e3",
  `<ellipse cx="150" cy="276" rx="66" ry="8" fill="#9fd79c"/>
<circle cx="150" cy="200" r="70" fill="#ff9142"/>
<path fill="none" stroke="#202020" stroke-width="5" d="M80 200h140M150 130v140M102 150q34 50 0 100M198 150q-34 50 0 100"/>
<path fill="#fff" opacity=".25" d="M104 152q20-22 46-22v14q-22 0-36 18z"/>
<path stroke="#2d4ef5" stroke-width="7" d="M62 150l-16-10M58 172l-18-2M238 150l16-10M242 172l18-2"/>`,
);

const exams = cover(
  "#fff0a8",
  "#fffadb",
  `<rect x="82" y="240" width="136" height="30" rx="6" fill="#2d4ef5"/><path fill="#fff" d="M92 246h126v18H92q-6-9 0-18z"/>
<rect x="94" y="210" width="124" height="30" rx="6" fill="#ff6f91"/><path fill="#fff" d="M94 216h114q6 9 0 18H94z"/>
<rect x="86" y="180" width="120" height="30" rx="6" fill="#3fb896"/><path fill="#fff" d="M96 186h110v18H96q-6-9 0-18z"/>
<path fill="#3a3f55" d="M112 146h72v26q-36 18-72 0z"/><path fill="#202020" d="M148 104l74 32-74 32-74-32z"/>
<path fill="none" stroke="#f2a81d" stroke-width="5" d="M148 136l58 10v28"/><path fill="#f2a81d" d="M200 172h12l4 24h-20z"/>
<path stroke="#d8dbe6" stroke-width="3" d="M112 195h70M110 225h80M112 255h84"/>`,
);

const weather = cover(
  "#c3dcf7",
  "#e4f0fd",
  `<circle cx="200" cy="140" r="32" fill="#fde234"/><path stroke="#fde234" stroke-width="7" d="M200 92v-8M240 108l6-6M250 142h9M160 104l-6-6"/>
<path fill="#fff" d="M98 178a26 26 0 014-52 36 36 0 0168-6 30 30 0 0116 58z"/>
<path stroke="#2d9cf0" stroke-width="6" d="M78 204l-5 12M100 196l-5 12M216 200l-5 12M232 222l-5 12M72 240l-5 12"/>
<path fill="none" stroke="#202020" stroke-width="7" d="M152 206v62q0 14-14 14t-14-14"/>
<path fill="#ff5b6b" d="M88 234q4-54 64-56 60 2 64 56-10-12-21 0-11-12-21 0-11-12-22 0-11-12-22 0-10-12-21 0-11-12-21 0z"/>
<path fill="#ff8b96" d="M131 234q0-40 21-56 21 16 22 56-11-12-22 0-11-12-21 0z"/><circle cx="152" cy="176" r="5" fill="#202020"/>`,
);

/** The topics that courses have. */
export const covers = [
  travel,
  coffee,
  work,
  series,
  restaurant,
  shopping,
  directions,
  calls,
  songs,
  sports,
  exams,
  weather,
];
