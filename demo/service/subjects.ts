/**
 * Holds a picture for each subject as plain data: two colours and a string of SVG elements.
 * Nothing is drawn here, and the shapes contain neither the ground nor the disc, so whoever uses
 * an entry has to paint ground, disc and shapes in that order, inside an svg element of its own.
 * All entries share one system of coordinates, which lets a single frame serve them all. The
 * colours of the shapes are written into the markup and do not follow the two fields.
 */
interface Subject {
  /**
   * A colour as SVG and CSS take it. The type is any string, so a mistyped colour still compiles
   * and shows only in the picture.
   */
  ground: string;
  /**
   * In each entry a paler tint of its ground. Many shapes are filled with plain white, such as the
   * cup of coffee, and stand out only because the disc is not quite white itself.
   */
  disc: string;
  /** On a disc that is 236 wide around (150, 200). */
  shapes: string;
}

/**
 * The disc reaches from 32 to 268 across and from 82 to 318 down. Later elements cover earlier
 * ones, so their order matters. Dashes of length 0 show only if the surrounding element sets a
 * round or square stroke-linecap: the calendar's days are such dashes, 27 apart from 107, so the
 * second lies at 134, where the yellow circle marks it. The taxi and the doctor's cross set butt
 * themselves to keep square ends. With satisfies, each entry is checked against Subject while the
 * exact names of the subjects stay known to the compiler.
 */
export const subjects = {
  travel: {
    ground: "#bfe3ff",
    disc: "#e2f3ff",
    shapes: `<path fill="none" stroke="#202020" stroke-width="7" d="M128 168v-22q0-8 8-8h28q8 0 8 8v22"/>
<rect x="92" y="164" width="116" height="104" rx="16" fill="#fde234"/>
<path stroke="#e8c400" stroke-width="5" d="M116 166v100M184 166v100"/>
<circle cx="112" cy="274" r="8" fill="#202020"/><circle cx="188" cy="274" r="8" fill="#202020"/>
<circle cx="150" cy="208" r="20" fill="#2d4ef5"/><path fill="#7ed69b" d="M138 198q8-10 16-6l-4 10-10 4zM152 212l12-4q4 10-6 14z"/>
<path fill="none" stroke="#fff" stroke-width="4" stroke-dasharray="1 10" d="M60 176q18-54 88-64"/>
<g stroke="#202020" stroke-width="3" transform="translate(158 116) rotate(-14)"><path fill="#2d4ef5" d="M4-4l-8-20h13l13 20z"/><path fill="#fff" d="M0 0q0-8 12-8h46q18 0 23 8-5 8-23 8H12Q0 8 0 0z"/><path fill="#fde234" d="M34 2L20 25h12L54 2z"/></g>`,
  },
  coffee: {
    ground: "#ffd9c2",
    disc: "#ffeee2",
    shapes: `<ellipse cx="142" cy="272" rx="76" ry="10" fill="#e9b694"/>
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
  },
  work: {
    ground: "#cdd7ff",
    disc: "#e9edff",
    shapes: `<rect x="84" y="136" width="132" height="94" rx="10" fill="#202020"/><rect x="92" y="144" width="116" height="78" rx="4" fill="#fff"/>
<path fill="#d5dae8" d="M66 230h168l-8 16q-3 6-10 6H84q-7 0-10-6z"/><path fill="#b3bbd0" d="M130 230h40l-4 7h-32z"/>
<g fill="#2d4ef5"><rect x="106" y="188" width="14" height="22" rx="3"/><rect x="128" y="174" width="14" height="36" rx="3"/></g><rect x="150" y="158" width="14" height="52" rx="3" fill="#fde234"/>
<path stroke="#cdd3e2" stroke-width="5" d="M176 166h20M176 180h20M176 194h12"/>
<path fill="#ff8f6b" d="M202 104h42q10 0 10 10v16q0 10-10 10h-8l-14 12v-12h-20q-10 0-10-10v-16q0-10 10-10z"/>
<path stroke="#fff" stroke-width="5" d="M206 122h34"/>
<path fill="#2f9e83" d="M62 224q-14-22 0-44 14 22 0 44z"/><path fill="#3fb896" d="M62 226q-24-6-26-30 22 4 26 30zM62 226q24-6 24-30-20 4-24 30z"/><path fill="#fff" d="M48 222h28l-4 30H52z"/>`,
  },
  series: {
    ground: "#ddd0fb",
    disc: "#efe8ff",
    shapes: `<path fill="none" stroke="#202020" stroke-width="5" d="M150 146l-28-34M150 146l24-30"/><circle cx="121" cy="110" r="6" fill="#ff6f91"/><circle cx="175" cy="114" r="6" fill="#ff6f91"/>
<path stroke="#202020" stroke-width="9" d="M110 246l-8 20M190 246l8 20"/>
<rect x="72" y="142" width="156" height="108" rx="20" fill="#7a63d8"/><rect x="84" y="154" width="104" height="84" rx="14" fill="#fff3c4"/>
<path fill="#2d4ef5" stroke="#2d4ef5" stroke-width="8" d="M126 178l28 18-28 18z"/>
<circle cx="208" cy="172" r="8" fill="#fde234"/><circle cx="208" cy="196" r="8" fill="#fff"/><path stroke="#5a45b5" stroke-width="4" d="M200 218h16M200 228h16"/>
<g fill="#fff6da"><circle cx="222" cy="236" r="10"/><circle cx="238" cy="230" r="11"/><circle cx="254" cy="237" r="10"/><circle cx="232" cy="222" r="9"/><circle cx="246" cy="220" r="9"/></g>
<path fill="#fff" d="M210 238h56l-8 46h-40z"/><path fill="#ff5b6b" d="M220 238h10l2 46h-8zM246 238h10l-5 46h-8z"/>`,
  },
  restaurant: {
    ground: "#ffe39a",
    disc: "#fff4cf",
    shapes: `<ellipse cx="150" cy="268" rx="86" ry="10" fill="#ecc564"/>
<path fill="none" stroke="#c98a4b" stroke-width="7" d="M214 108l-52 84M232 116l-56 78"/>
<path fill="#ffd46b" d="M82 190q8-26 36-22 10-18 34-14 22-8 38 12 22 0 28 24z"/>
<path fill="none" stroke="#f0ab35" stroke-width="5" d="M98 188q6-16 20-10t20 10M140 186q4-20 22-18t18 18M186 188q6-10 18-6"/>
<circle cx="130" cy="176" r="15" fill="#fff"/><circle cx="130" cy="176" r="7" fill="#ffa726"/>
<path fill="#3fb896" d="M164 176q10-14 22-6-4 14-22 6z"/>
<path fill="#e9483f" d="M70 190h160q0 50-42 68v8h-76v-8q-42-18-42-68z"/>
<path fill="none" stroke="#fff" stroke-width="5" d="M84 210q12 12 24 0t24 0 24 0 24 0 24 0 12 4"/>
<path fill="none" stroke="#fff" stroke-width="6" d="M106 140q-8-10 0-18t0-16M134 134q-8-10 0-18t0-16"/>`,
  },
  shopping: {
    ground: "#ffc9d6",
    disc: "#ffe6ec",
    shapes: `<rect x="166" y="174" width="66" height="92" rx="8" fill="#2d4ef5" transform="rotate(8 199 220)"/><path fill="none" stroke="#1c36c2" stroke-width="6" d="M190 178q0-26 14-24t10 28"/>
<path fill="none" stroke="#202020" stroke-width="7" d="M108 178v-16q0-26 26-26t26 26v16"/>
<path fill="#fde234" d="M78 170h112l8 90q1 12-12 12H82q-13 0-12-12z"/>
<circle cx="108" cy="184" r="5" fill="#202020"/><circle cx="160" cy="184" r="5" fill="#202020"/>
<g fill="#202020"><circle cx="116" cy="220" r="5"/><circle cx="152" cy="220" r="5"/></g><path fill="none" stroke="#202020" stroke-width="5" d="M122 234q12 12 24 0"/>
<path fill="#fff" stroke="#ff6f91" stroke-width="4" d="M204 106l32 4 4 32-34 34-36-36z" transform="translate(0 -8)"/><circle cx="226" cy="116" r="5" fill="#ff6f91"/><path stroke="#ff6f91" stroke-width="5" d="M192 132l18 18"/>`,
  },
  directions: {
    ground: "#bfeeda",
    disc: "#e0f8ee",
    shapes: `<path fill="#fff" d="M64 164l56-18v104l-56 18z"/><path fill="#eaf3ee" d="M120 146l60 18v104l-60-18z"/><path fill="#fff" d="M180 164l56-18v104l-56 18z"/>
<path fill="#a9dcf6" d="M64 226l56-20v26l-56 18zM120 206l60 26v26l-60-26zM180 232l56-14v28l-56 16z"/>
<path fill="#c9ecc0" d="M70 172l40-13v24l-40 14zM190 170l38-12v30l-38 12z"/>
<path fill="none" stroke="#ff8f6b" stroke-width="6" stroke-dasharray="2 12" d="M88 238q16-40 44-28t26-20"/>
<circle cx="88" cy="238" r="7" fill="#ff8f6b"/>
<ellipse cx="162" cy="196" rx="14" ry="5" opacity=".18"/>
<path fill="#2d4ef5" d="M162 194q-36-40-36-64a36 36 0 0172 0q0 24-36 64z"/><circle cx="162" cy="130" r="15" fill="#fff"/><circle cx="162" cy="130" r="6" fill="#fde234"/>`,
  },
  calls: {
    ground: "#cfe0ff",
    disc: "#eaf1ff",
    shapes: `<rect x="102" y="104" width="96" height="184" rx="18" fill="#202020"/><rect x="109" y="112" width="82" height="168" rx="12" fill="#fff0b8"/>
<path fill="#2f9e83" d="M116 246q2-30 34-32 32 2 34 32z"/><path fill="#f7c9a6" d="M140 200h20v20q-10 10-20 0z"/><circle cx="150" cy="186" r="25" fill="#ffdcc4"/>
<path fill="#4a332c" d="M124 190q-6-38 26-38t26 38q-4-14-14-20-16 10-30 4-6 4-8 16z"/>
<g fill="#202020"><circle cx="141" cy="189" r="3"/><circle cx="159" cy="189" r="3"/></g><path fill="none" stroke="#8c3b34" stroke-width="3" d="M144 199q6 5 12 0"/>
<rect x="109" y="244" width="82" height="36" rx="12" fill="#fff"/><circle cx="132" cy="262" r="10" fill="#3fb896"/><circle cx="168" cy="262" r="10" fill="#ff5b6b"/>
<path fill="#fde234" d="M208 126h36q12 0 12 12v14q0 12-12 12h-18l-16 14v-14h-2q-12 0-12-12v-14q0-12 12-12z"/><path stroke="#202020" stroke-width="5" d="M212 146h28"/>
<path fill="#2d4ef5" d="M92 206H56q-12 0-12 12v14q0 12 12 12h6v13l15-13h15q12 0 12-12v-14q0-12-12-12z"/><path stroke="#fff" stroke-width="5" d="M60 226h28"/>`,
  },
  songs: {
    ground: "#ffd0ba",
    disc: "#ffe9de",
    shapes: `<path fill="none" stroke="#202020" stroke-width="13" d="M88 206v-16a62 62 0 01124 0v16"/>
<rect x="74" y="194" width="32" height="62" rx="16" fill="#2d4ef5"/><rect x="194" y="194" width="32" height="62" rx="16" fill="#2d4ef5"/>
<rect x="98" y="200" width="12" height="50" rx="6" fill="#1c36c2"/><rect x="190" y="200" width="12" height="50" rx="6" fill="#1c36c2"/>
<path fill="none" stroke="#e9483f" stroke-width="7" d="M138 238v-52l36-8v50"/><path stroke="#e9483f" stroke-width="10" d="M139 193l34-8"/>
<ellipse cx="128" cy="239" rx="13" ry="10" fill="#e9483f"/><ellipse cx="164" cy="229" rx="13" ry="10" fill="#e9483f"/>
<path fill="#fde234" d="M56 132l6 12 13 2-9 9 2 13-12-6-12 6 2-13-9-9 13-2zM240 128l5 10 11 1-8 8 2 11-10-5-10 5 2-11-8-8 11-1z"/>`,
  },
  sports: {
    ground: "#c6efc4",
    disc: "#e5f9e3",
    shapes: `<ellipse cx="150" cy="276" rx="66" ry="8" fill="#9fd79c"/>
<circle cx="150" cy="200" r="70" fill="#ff9142"/>
<path fill="none" stroke="#202020" stroke-width="5" d="M80 200h140M150 130v140M102 150q34 50 0 100M198 150q-34 50 0 100"/>
<path fill="#fff" opacity=".25" d="M104 152q20-22 46-22v14q-22 0-36 18z"/>
<path stroke="#2d4ef5" stroke-width="7" d="M62 150l-16-10M58 172l-18-2M238 150l16-10M242 172l18-2"/>`,
  },
  exams: {
    ground: "#fff0a8",
    disc: "#fffadb",
    shapes: `<rect x="82" y="240" width="136" height="30" rx="6" fill="#2d4ef5"/><path fill="#fff" d="M92 246h126v18H92q-6-9 0-18z"/>
<rect x="94" y="210" width="124" height="30" rx="6" fill="#ff6f91"/><path fill="#fff" d="M94 216h114q6 9 0 18H94z"/>
<rect x="86" y="180" width="120" height="30" rx="6" fill="#3fb896"/><path fill="#fff" d="M96 186h110v18H96q-6-9 0-18z"/>
<path fill="#3a3f55" d="M112 146h72v26q-36 18-72 0z"/><path fill="#202020" d="M148 104l74 32-74 32-74-32z"/>
<path fill="none" stroke="#f2a81d" stroke-width="5" d="M148 136l58 10v28"/><path fill="#f2a81d" d="M200 172h12l4 24h-20z"/>
<path stroke="#d8dbe6" stroke-width="3" d="M112 195h70M110 225h80M112 255h84"/>`,
  },
  weather: {
    ground: "#c3dcf7",
    disc: "#e4f0fd",
    shapes: `<circle cx="200" cy="140" r="32" fill="#fde234"/><path stroke="#fde234" stroke-width="7" d="M200 92v-8M240 108l6-6M250 142h9M160 104l-6-6"/>
<path fill="#fff" d="M98 178a26 26 0 014-52 36 36 0 0168-6 30 30 0 0116 58z"/>
<path stroke="#2d9cf0" stroke-width="6" d="M78 204l-5 12M100 196l-5 12M216 200l-5 12M232 222l-5 12M72 240l-5 12"/>
<path fill="none" stroke="#202020" stroke-width="7" d="M152 206v62q0 14-14 14t-14-14"/>
<path fill="#ff5b6b" d="M88 234q4-54 64-56 60 2 64 56-10-12-21 0-11-12-21 0-11-12-22 0-11-12-22 0-10-12-21 0-11-12-21 0z"/>
<path fill="#ff8b96" d="M131 234q0-40 21-56 21 16 22 56-11-12-22 0-11-12-21 0z"/><circle cx="152" cy="176" r="5" fill="#202020"/>`,
  },
  flight: {
    ground: "#b5e2f4",
    disc: "#dbf3fb",
    shapes: `<rect x="94" y="98" width="112" height="164" rx="52" fill="#fff"/><rect x="107" y="111" width="86" height="138" rx="42" fill="#6fbdf2"/>
<circle cx="164" cy="146" r="13" fill="#fde234"/><path fill="#fff" d="M122 176a10 10 0 012-20 15 15 0 0128-2 11 11 0 011 22z"/>
<path fill="#eef1f8" d="M116 232l58-36q12-5 9 8l-16 38q-24 12-51-10z"/><path fill="#2d4ef5" d="M164 202l10-6q12-5 9 8l-5 12z"/>
<g transform="rotate(-9 190 258)"><rect x="142" y="236" width="98" height="46" rx="7" fill="#fde234"/><path stroke="#202020" stroke-width="5" d="M156 252h30M156 266h20"/><path stroke="#c9a800" stroke-width="3" stroke-dasharray="1 7" d="M206 241v36"/><path stroke="#202020" stroke-width="4" d="M217 250v18M226 250v18"/></g>`,
  },
  passport: {
    ground: "#d3dcff",
    disc: "#ebefff",
    shapes: `<g transform="rotate(14 186 190)"><rect x="146" y="108" width="82" height="146" rx="8" fill="#fff"/><path fill="#fde234" d="M146 116q0-8 8-8h66q8 0 8 8v20h-82z"/><path stroke="#c9ced9" stroke-width="5" d="M184 154h28M184 168h20"/><path stroke="#202020" stroke-width="4" d="M190 226v14M198 226v14M208 226v14M214 226v14"/></g>
<rect x="74" y="128" width="106" height="144" rx="10" fill="#2d4ef5"/><path fill="#1c36c2" d="M74 138q0-10 10-10h6v144h-6q-10 0-10-10z"/>
<g fill="none" stroke="#fde234" stroke-width="5"><circle cx="134" cy="188" r="27"/><path d="M107 188h54M134 161q-22 27 0 54M134 161q22 27 0 54M112 238h44M121 252h26"/></g>`,
  },
  taxi: {
    ground: "#c9efd9",
    disc: "#e6f9ee",
    shapes: `<ellipse cx="150" cy="262" rx="100" ry="9" fill="#a5dcbc"/>
<rect x="132" y="134" width="44" height="20" rx="6" fill="#202020"/><path stroke="#fde234" stroke-width="5" d="M142 144h24"/>
<path fill="#fde234" d="M54 250v-32q0-14 16-16l28-5 24-36q6-9 18-9h42q12 0 18 9l24 36h10q14 0 14 14v39z"/>
<path fill="#fff" d="M112 198l18-28q4-6 11-6h7v34zM158 164h21q7 0 11 6l18 28h-50z"/>
<path stroke="#202020" stroke-width="8" stroke-linecap="butt" stroke-dasharray="8 8" d="M64 214h176M72 222h168"/>
<path stroke="#ff5b6b" stroke-width="8" d="M58 234v4"/><path stroke="#fff" stroke-width="8" d="M244 230v6"/>
<g fill="#202020"><circle cx="100" cy="250" r="21"/><circle cx="202" cy="250" r="21"/></g><g fill="#d5dae8"><circle cx="100" cy="250" r="9"/><circle cx="202" cy="250" r="9"/></g>`,
  },
  hotel: {
    ground: "#c7cdf5",
    disc: "#e4e7fc",
    shapes: `<path fill="#fde234" d="M206 96a30 30 0 1032 44 27 27 0 01-32-44z"/><path fill="none" stroke="#202020" stroke-width="5" d="M118 138h16l-16 18h16M146 110h12l-12 14h12"/>
<path fill="#a9683f" d="M58 172q0-10 10-10t10 10v92H58z"/><path stroke="#a9683f" stroke-width="12" d="M234 244v14"/><path fill="#c98a4b" d="M72 232h168v18H72z"/>
<path fill="#fff" d="M78 210h160v24H78z"/><rect x="80" y="184" width="62" height="32" rx="15" fill="#ffe9a8"/>
<circle cx="118" cy="186" r="20" fill="#ffdcc4"/><path fill="#4a332c" d="M97 188q-2-26 22-26 20 0 20 20-16-8-30-4-10 2-12 10z"/><path fill="none" stroke="#202020" stroke-width="3" d="M112 188q4 4 8 0M127 188q4 4 8 0"/>
<path fill="#2d4ef5" d="M128 216q4-30 34-30h42q36 0 36 34v14H128z"/><path fill="none" stroke="#fff" stroke-width="5" d="M146 222q4-20 20-20"/>`,
  },
  money: {
    ground: "#cdeecb",
    disc: "#e8f9e6",
    shapes: `<g transform="rotate(-9 150 160)"><rect x="76" y="118" width="146" height="82" rx="8" fill="#3fb896"/><rect x="87" y="129" width="124" height="60" rx="5" fill="none" stroke="#d2f1e2" stroke-width="4"/><circle cx="149" cy="159" r="18" fill="#d2f1e2"/></g>
<g transform="rotate(7 170 222)"><rect x="106" y="180" width="130" height="82" rx="11" fill="#2d4ef5"/><path fill="#202020" d="M106 197h130v15H106z"/><rect x="120" y="228" width="26" height="20" rx="4" fill="#fff"/><path stroke="#fff" stroke-width="5" d="M164 242h54"/></g>
<g fill="#fde234" stroke="#e0ac00" stroke-width="4"><ellipse cx="92" cy="264" rx="30" ry="10"/><ellipse cx="92" cy="252" rx="30" ry="10"/><ellipse cx="92" cy="240" rx="30" ry="10"/></g>`,
  },
  doctor: {
    ground: "#ffd3d3",
    disc: "#ffebeb",
    shapes: `<path fill="none" stroke="#202020" stroke-width="8" d="M122 166v-14q0-12 12-12h32q12 0 12 12v14"/>
<rect x="74" y="164" width="152" height="104" rx="16" fill="#3fb896"/><path fill="#2f9e83" d="M74 204h152v10H74z"/><circle cx="150" cy="212" r="33" fill="#fff"/><path stroke="#3fb896" stroke-width="14" stroke-linecap="butt" d="M150 191v42M129 212h42"/>
<g transform="rotate(34 216 134)"><rect x="207" y="88" width="18" height="76" rx="9" fill="#fff"/><path stroke="#ff5b6b" stroke-width="6" d="M216 118v40"/><circle cx="216" cy="166" r="14" fill="#ff5b6b"/></g>
<g transform="rotate(-28 90 132)"><path fill="#fde234" d="M90 121H72a11 11 0 000 22h18z"/><path fill="#2d4ef5" d="M90 121h18a11 11 0 010 22H90z"/></g>`,
  },
  greeting: {
    ground: "#ffe08a",
    disc: "#fff3cd",
    shapes: `<path fill="#2d4ef5" d="M76 104h50q12 0 12 12v20q0 12-12 12h-8l-14 13v-13H76q-12 0-12-12v-20q0-12 12-12z"/><path stroke="#fff" stroke-width="6" d="M82 126h38"/>
<path fill="#ff8f6b" d="M174 96h50q12 0 12 12v20q0 12-12 12h-26l-14 13v-13h-10q-12 0-12-12v-20q0-12 12-12z"/><path stroke="#fff" stroke-width="6" d="M180 112h38M180 125h22"/>
<path fill="#3fb896" d="M62 278q0-40 46-42 46 2 46 42z"/><path fill="#f7c9a6" d="M98 222h20v18q-10 10-20 0z"/><circle cx="108" cy="204" r="28" fill="#ffdcc4"/><path fill="#2b2529" d="M79 208q-6-42 29-42t29 42q-4-16-16-22-14 8-28 4-10 6-14 18z"/>
<path fill="#2d4ef5" d="M148 280q0-42 46-44 46 2 46 44z"/><path fill="#c98a63" d="M184 222h20v18q-10 10-20 0z"/><circle cx="194" cy="204" r="28" fill="#e3a77b"/><path fill="#8a5234" d="M165 204q-2-36 29-36t29 36q-6-12-8-14-20 4-42 0-4 4-8 14z"/>
<g fill="#202020"><circle cx="99" cy="206" r="3"/><circle cx="118" cy="206" r="3"/><circle cx="184" cy="206" r="3"/><circle cx="203" cy="206" r="3"/></g><path fill="none" stroke="#8c3b34" stroke-width="3.5" d="M102 216q7 6 14 0M187 216q7 6 14 0"/>`,
  },
  calendar: {
    ground: "#ffd0ba",
    disc: "#ffeae0",
    shapes: `<rect x="78" y="122" width="138" height="140" rx="15" fill="#fff"/><path fill="#ff5b6b" d="M78 137q0-15 15-15h108q15 0 15 15v23H78z"/><path stroke="#202020" stroke-width="9" d="M112 112v20M182 112v20"/>
<path stroke="#d5dae8" stroke-width="15" stroke-dasharray="0 27" d="M107 184h82M107 210h82M107 236h56"/><circle cx="134" cy="210" r="16" fill="#fde234"/><path fill="none" stroke="#202020" stroke-width="5" d="M127 210l5 6 10-11"/>
<circle cx="208" cy="244" r="36" fill="#2d4ef5"/><circle cx="208" cy="244" r="27" fill="#fff"/><path fill="none" stroke="#202020" stroke-width="5" d="M208 228v17l11 7"/>`,
  },
  meeting: {
    ground: "#d6d0fa",
    disc: "#ece9fe",
    shapes: `<rect x="88" y="96" width="124" height="84" rx="9" fill="#fff"/><path fill="none" stroke="#2d4ef5" stroke-width="7" d="M104 158l24-22 20 12 32-30"/><path fill="none" stroke="#2d4ef5" stroke-width="7" d="M166 116h16v16"/><path stroke="#cdd3e2" stroke-width="5" d="M104 116h28"/>
<path fill="#ff8f6b" d="M54 250q0-32 36-34 36 2 36 34z"/><circle cx="90" cy="196" r="23" fill="#ffdcc4"/><path fill="#8a5234" d="M66 198q-3-34 24-34t24 34q-4-12-12-18-12 8-26 6-6 4-10 12z"/>
<path fill="#3fb896" d="M174 250q0-32 36-34 36 2 36 34z"/><circle cx="210" cy="196" r="23" fill="#f7c9a6"/><path fill="#2b2529" d="M186 194q0-30 24-30t24 30q-4-8-6-12-18 4-36 0-4 4-6 12z"/>
<path fill="#fde234" d="M112 256q0-36 38-38 38 2 38 38z"/><circle cx="150" cy="200" r="25" fill="#a86b45"/><path fill="#202020" d="M124 200q-2-34 26-34t26 34q-4-10-8-14-18 6-36 0-6 6-8 14z"/>
<g fill="#202020"><circle cx="82" cy="198" r="2.6"/><circle cx="98" cy="198" r="2.6"/><circle cx="142" cy="202" r="2.6"/><circle cx="158" cy="202" r="2.6"/><circle cx="202" cy="198" r="2.6"/><circle cx="218" cy="198" r="2.6"/></g><path fill="none" stroke="#8c3b34" stroke-width="3" d="M85 206q5 4 10 0M145 210q5 4 10 0M205 206q5 4 10 0"/>
<path fill="#c98a4b" d="M52 246h196q6 0 4 8-6 14-14 24H62q-8-10-14-24-2-8 4-8z"/>`,
  },
  mail: {
    ground: "#bfe9e4",
    disc: "#dff6f3",
    shapes: `<path fill="#e0ac00" d="M74 180l64-50q12-9 24 0l64 50v20H74z"/><rect x="92" y="112" width="116" height="120" rx="8" fill="#fff"/><path stroke="#2d4ef5" stroke-width="6" d="M110 134h46"/><path stroke="#cdd3e2" stroke-width="6" d="M110 152h80M110 170h80M110 188h52"/>
<path fill="#fde234" d="M74 182l76 50 76-50v74q0 12-12 12H86q-12 0-12-12z"/><path fill="none" stroke="#e0ac00" stroke-width="5" d="M80 262l46-42M220 262l-46-42"/>
<circle cx="222" cy="164" r="20" fill="#ff5b6b"/><path fill="none" stroke="#fff" stroke-width="6" d="M217 159l6-4v19"/>`,
  },
  heart: {
    ground: "#ffc9dc",
    disc: "#ffe6ef",
    shapes: `<path fill="#ff5b6b" d="M150 276q-84-48-84-104a43 43 0 0184-18 43 43 0 0184 18q0 56-84 104z"/><path fill="none" stroke="#ff9aa5" stroke-width="9" d="M88 176q0-20 20-26"/>
<g fill="#202020"><circle cx="128" cy="196" r="6"/><circle cx="172" cy="196" r="6"/></g><path fill="none" stroke="#202020" stroke-width="5" d="M139 210q11 12 22 0"/><g fill="#ff9aa5"><circle cx="112" cy="212" r="8"/><circle cx="188" cy="212" r="8"/></g>
<path fill="#2d4ef5" d="M226 132q-24-13-24-29a12 12 0 0124-5 12 12 0 0124 5q0 16-24 29z"/><path fill="#fde234" d="M78 134q-18-10-18-22a9 9 0 0118-4 9 9 0 0118 4q0 12-18 22z"/>`,
  },
  feelings: {
    ground: "#c4e3ff",
    disc: "#e3f2ff",
    shapes: `<circle cx="190" cy="168" r="54" fill="#ff5b6b"/><path stroke="#202020" stroke-width="6" d="M176 146l16 8M226 144l-14 9"/><g fill="#202020"><circle cx="187" cy="164" r="5"/><circle cx="217" cy="163" r="5"/></g><path fill="none" stroke="#202020" stroke-width="5" d="M196 190q10-8 20-2"/><path fill="none" stroke="#fff" stroke-width="6" d="M236 112q8-8 2-18M168 108q-8-8-2-18"/>
<circle cx="120" cy="216" r="62" fill="#fde234"/><path fill="none" stroke="#202020" stroke-width="6" d="M88 206q10-12 20 0M132 206q10-12 20 0"/><path fill="#8c3b34" d="M88 222h64q-2 34-32 34t-32-34z"/><path fill="#ff8b96" d="M102 248q18-12 36 0-18 14-36 0z"/><path fill="#fff" d="M92 222h56v8H92z"/>
<path fill="#2d9cf0" d="M74 214q-14 10-8 20t14 0q2-8-6-20zM166 214q14 10 8 20t-14 0q-2-8 6-20z"/>`,
  },
  home: {
    ground: "#ffe2ae",
    disc: "#fff3da",
    shapes: `<ellipse cx="150" cy="266" rx="94" ry="9" fill="#f0c67e"/><path fill="#a9683f" d="M186 118h22v50h-22z"/><path fill="none" stroke="#fff" stroke-width="8" d="M198 102q-8-8 0-16t0-14"/>
<path fill="#fff" d="M88 176h124v90H88z"/><path fill="#e9483f" d="M141 110q9-8 18 0l74 66q6 14-12 14H79q-18 0-12-14z"/>
<path fill="#2d4ef5" d="M134 266v-38q0-16 16-16t16 16v38z"/><circle cx="158" cy="242" r="3.5" fill="#fde234"/><rect x="98" y="206" width="26" height="26" rx="4" fill="#fde234"/><rect x="176" y="206" width="26" height="26" rx="4" fill="#fde234"/><path stroke="#fff" stroke-width="4" d="M111 206v26M98 219h26M189 206v26M176 219h26"/><circle cx="150" cy="158" r="12" fill="#fff"/>
<path stroke="#8a5234" stroke-width="8" d="M234 264v-26"/><circle cx="234" cy="222" r="22" fill="#3fb896"/><circle cx="70" cy="256" r="14" fill="#3fb896"/><circle cx="56" cy="260" r="9" fill="#2f9e83"/>`,
  },
  camera: {
    ground: "#ffd6a5",
    disc: "#ffecd3",
    shapes: `<g transform="rotate(12 206 136)"><rect x="168" y="88" width="76" height="84" rx="5" fill="#fff"/><path fill="#7cc8f5" d="M176 96h60v52h-60z"/><path fill="#3fb896" d="M176 148l20-28 14 16 10-10 16 22z"/><circle cx="222" cy="110" r="6" fill="#fde234"/></g>
<path fill="#202020" d="M112 166l10-20q3-6 10-6h36q7 0 10 6l10 20z"/><rect x="84" y="152" width="26" height="20" rx="6" fill="#ff5b6b"/><rect x="68" y="162" width="164" height="104" rx="17" fill="#2d4ef5"/><path fill="#1c36c2" d="M68 186h164v12H68z"/>
<circle cx="150" cy="214" r="40" fill="#fff"/><circle cx="150" cy="214" r="31" fill="#202020"/><circle cx="150" cy="214" r="17" fill="#6fbdf2"/><circle cx="142" cy="206" r="6" fill="#fff"/><rect x="198" y="170" width="22" height="11" rx="4" fill="#fde234"/>`,
  },
} satisfies Record<string, Subject>;
