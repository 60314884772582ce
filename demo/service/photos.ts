/** A view of 400 by 300, from the sky down. */
function photo(sky: readonly [top: string, bottom: string], shapes: string): string {
  // The shapes use a grid of 400 by 300 that is shown at 800 by 600, so one unit covers two
  // pixels. With x2 at 0 and y2 at 1 the gradient runs straight down instead of from left to
  // right. SVG paints later elements over earlier ones, so the sky has to come first, and the
  // order within the shapes decides what hides what. The group hands round line ends and corners
  // down to them. Both arguments go in unescaped and must be valid colours and markup.
  return `<svg xmlns="http://www.w3.org/2000/svg" width="800" height="600" viewBox="0 0 400 300">
<linearGradient id="sky" x2="0" y2="1"><stop stop-color="${sky[0]}"/><stop offset="1" stop-color="${sky[1]}"/></linearGradient>
<path fill="url(#sky)" d="M0 0h400v300H0z"/>
<g stroke-linecap="round" stroke-linejoin="round">${shapes}</g>
</svg>`;
}

/**
 * The sun is centred on the horizon at y 150, and the sea, painted after it, hides its lower half.
 * The three strokes of glitter lie around x 250 and have to move with the sun. The white foam
 * repeats the upper curve of the sand, so both need the same numbers. The palm leaves start at
 * 362, 140, where the trunk ends.
 */
const beach = photo(
  ["#ff9e7a", "#ffe2a6"],
  `<circle cx="250" cy="150" r="42" fill="#fff3b8"/>
<path fill="#3f8fc9" d="M0 150h400v90H0z"/><path stroke="#fff3b8" stroke-width="5" opacity=".8" d="M222 162h56M232 174h38M240 186h22"/>
<path fill="#fff" d="M96 148l30-52v52zM92 148V108l-20 40z"/><path fill="#7a3b2e" d="M62 152h72l-12 14H76z"/>
<path fill="#f4d59a" d="M0 226q90-24 190-4t210-8v86H0z"/><path fill="none" stroke="#fff" stroke-width="6" d="M0 226q90-24 190-4t210-8"/>
<path fill="none" stroke="#7a4a2e" stroke-width="9" d="M352 274q-10-70 10-134"/>
<path fill="#2f7d5b" d="M362 140q-40-34-72-4 36-8 72 4zM362 140q-20-46-58-44 38 10 58 44zM362 140q8-42 44-46-24 20-44 46zM362 140q30-14 46 12-22-12-46-12z"/>
<path fill="#ff5b6b" d="M126 250q4-34 46-36 40 4 44 36z"/><path fill="#fff" d="M154 250q2-30 18-36 14 8 16 36z"/><path stroke="#7a4a2e" stroke-width="4" d="M171 250v34"/>`,
);

/**
 * The snow caps start at the very peaks they cover, 84, 66 and 250, 48. The lake is painted from y
 * 196 down and hides the foot of the green hills. The pale triangles in it are reflections: they
 * point downwards, with their tips below the same two peaks at x 84 and x 250, so a moved mountain
 * needs its reflection moved too.
 */
const mountains = photo(
  ["#8ec5f5", "#e3f3ff"],
  `<path fill="#8da5c9" d="M-10 190L84 66l60 78 40-50 110 96z"/><path fill="#6f89b4" d="M120 190L250 48l160 142z"/>
<path fill="#fff" d="M84 66l-27 36 15-6 12 10 14-10 12 4zM250 48l-36 40 18-4 16 14 20-14 24 4z"/>
<path fill="#4c8f7a" d="M0 190q60-26 130-8t140-4 130 6v20H0z"/><path fill="#5fb0d8" d="M0 196h400v104H0z"/>
<path fill="#fff" opacity=".35" d="M250 300l-70-70h150zM84 250l-34-30h70z"/>
<path fill="#2c6b57" d="M30 200l16-40 16 40zM58 204l14-34 14 34zM340 202l16-44 16 44zM368 206l14-34 14 34z"/>
<path fill="#e9483f" d="M176 252h72l-10 16h-52z"/><path stroke="#7a4a2e" stroke-width="4" d="M196 236l-26 36"/><circle cx="212" cy="228" r="9" fill="#f7c9a6"/><path fill="#fde234" d="M200 254q0-18 12-18t12 18z"/>`,
);

/**
 * The moon becomes a crescent because a second circle covers most of it. That circle must have the
 * colour of the sky around it: at y 54, 18 percent of the way down, the gradient is near #292a5c,
 * and the circle has #272a5a. The lighter houses come first and stand behind the darker ones. The
 * windows are dashed lines, whose round ends make each dash of 6 units 12 long and leave gaps of
 * 6.
 */
const cityAtNight = photo(
  ["#1b2250", "#6a4c93"],
  `<circle cx="318" cy="60" r="24" fill="#fff3c4"/><circle cx="308" cy="54" r="22" fill="#272a5a"/>
<g fill="#fff"><circle cx="60" cy="40" r="2"/><circle cx="120" cy="70" r="1.5"/><circle cx="190" cy="34" r="2"/><circle cx="250" cy="84" r="1.5"/><circle cx="372" cy="110" r="2"/></g>
<path fill="#3b3570" d="M0 160h44v-40h50v60h36V90h48v80h52v-50h46v40h40v-60h40v50h44v130H0z"/>
<path fill="#262450" d="M0 210h30v-60h56v70h34v-50h50v-60l14-26 14 26v90h46v-40h56v50h40v-70h60v160H0z"/>
<path stroke="#fde234" stroke-width="6" stroke-dasharray="6 12" d="M44 166v40M64 166v40M136 188v40M154 188v40M184 128v90M264 180v40M286 180v40M358 160v60M380 160v60"/>
<path fill="#1a3f73" d="M0 250h400v50H0z"/><path stroke="#fde234" stroke-width="4" opacity=".6" d="M40 262h24M130 270h30M176 260h18M250 268h40M350 260h34M90 284h20M220 286h26M320 284h16"/>`,
);

/**
 * The kite's string starts at 190, 218 and ends 44 to the right and 126 higher, at 234, 92, which
 * is also where both halves of the kite and its tail begin. The trunks are painted before the
 * crowns, and the legs before the yellow body, so that their upper ends are hidden.
 */
const park = photo(
  ["#9fdcff", "#eafaff"],
  `<g fill="#fff"><path d="M40 74a16 16 0 014-32 24 24 0 0146-4 18 18 0 012 36z"/><path d="M286 96a13 13 0 013-26 20 20 0 0138-3 15 15 0 012 29z"/></g>
<path fill="#a4dd8a" d="M0 196q110-50 220-16t180-6v126H0z"/><path fill="#7cc56b" d="M0 234q120-34 240 0t160-10v76H0z"/>
<path stroke="#8a5234" stroke-width="14" d="M72 236v-70M340 226v-50"/><g fill="#3f9e5c"><circle cx="72" cy="130" r="42"/><circle cx="44" cy="150" r="26"/><circle cx="100" cy="152" r="26"/><circle cx="340" cy="150" r="34"/><circle cx="318" cy="166" r="20"/><circle cx="362" cy="168" r="20"/></g>
<path fill="none" stroke="#fff" stroke-width="2" d="M190 218q10-70 44-126"/><path fill="#ff5b6b" d="M234 92l-12-30 30-16 14 32z"/><path fill="#fde234" d="M234 92l4-38 14-8 14 32z"/><path fill="none" stroke="#ff5b6b" stroke-width="3" d="M234 92q-10 8-4 16t-6 16"/>
<path stroke="#2d4ef5" stroke-width="10" d="M178 252l4-20M190 252l-4-20"/><path fill="#fde234" d="M170 236q0-26 14-26t14 26z"/><path stroke="#ffdcc4" stroke-width="5" d="M190 222l2-8"/><circle cx="184" cy="200" r="11" fill="#ffdcc4"/><path fill="#4a332c" d="M172 200q0-14 13-14t11 12q-12-2-24 2z"/>`,
);

/**
 * Seen from above, so the two sky colours serve as the table top and the three lines across as its
 * joints. Things are stacked by painting order: plate, bread, egg, then the yolk. The cup is a
 * circle of radius 46 with one of 36 on it, which leaves a wall of 10, the same width as the
 * stroke of its handle.
 */
const breakfast = photo(
  ["#f6c9a4", "#e9ad80"],
  `<path stroke="#d99a6c" stroke-width="4" d="M0 70h400M0 150h400M0 230h400"/>
<circle cx="160" cy="158" r="98" fill="#fff"/><circle cx="160" cy="158" r="74" fill="#f1f3f8"/>
<path fill="#e9a356" d="M104 130q0-22 24-20h40q24-2 22 20 0 10-6 12v42q0 8-8 8h-58q-8 0-8-8v-42q-6-2-6-12z"/><path fill="#ffdf9e" d="M112 132q0-12 16-12h40q14 0 14 12-6 8-6 10v38q0 4-4 4h-50q-4 0-4-4v-38q0-4-6-10z"/>
<path fill="#fff" d="M118 150q10-22 32-14 26-4 26 18 0 24-24 22-36 4-34-26z"/><circle cx="148" cy="156" r="13" fill="#ffb52e"/>
<g fill="#e9483f"><circle cx="208" cy="168" r="12"/><circle cx="196" cy="192" r="12"/></g><path fill="#3fb896" d="M204 156q8-8 14 0-6 6-14 0zM190 180q8-8 14 0-6 6-14 0z"/>
<circle cx="322" cy="92" r="46" fill="#2d4ef5"/><circle cx="322" cy="92" r="36" fill="#8a5234"/><path fill="#f7dcb9" d="M322 112q-24-14-18-26 8-8 18 4 10-12 18-4 6 12-18 26z"/><path fill="none" stroke="#2d4ef5" stroke-width="10" d="M362 110q26 10 18 26t-30 0"/>
<path stroke="#b9bfce" stroke-width="8" d="M298 180v90M326 214v56"/><path fill="none" stroke="#b9bfce" stroke-width="5" d="M286 176v18q0 10 12 10t12-10v-18M298 176v20"/><path fill="#b9bfce" d="M322 176q14 4 12 42h-12z"/>`,
);

/**
 * The window panes leave 10 units of white frame around them and bars of 6 between them: the left
 * ones end at x 288 and the right ones begin at 294. The seat's upper edge is at y 204, that is
 * 186 plus 18, and the cat's body ends at the same height, so it lies on the seat. The tail comes
 * before the body, which covers its root, and the head comes after.
 */
const cat = photo(
  ["#cfe8dc", "#e6f5ec"],
  `<rect x="226" y="24" width="130" height="120" rx="8" fill="#fff"/><path fill="#9fd8ff" d="M236 34h52v46h-52zM294 34h52v46h-52zM236 86h52v48h-52zM294 86h52v48h-52z"/><circle cx="326" cy="56" r="12" fill="#fde234"/>
<path fill="#f2b64c" d="M30 150q0-24 26-24h288q26 0 26 24v90H30z"/><path fill="#ffcf6e" d="M14 186q0-18 18-18t18 18v18h300v-18q0-18 18-18t18 18v74H14z"/><path stroke="#8a5234" stroke-width="10" d="M40 262v16M360 262v16"/>
<path fill="#fff" d="M300 196l-34-50 44-26 34 50z"/><path stroke="#ff6f91" stroke-width="6" d="M282 142l30 44M298 132l30 44"/>
<path fill="none" stroke="#6d7286" stroke-width="16" d="M228 196q32 6 24-18"/><path fill="#8a8fa3" d="M98 204q-4-44 44-46h50q42 4 44 46z"/>
<path fill="#8a8fa3" d="M80 150l2-32 22 14h18l22-14 2 32q8 40-33 42-40-2-33-42z"/><path fill="#ffc1cc" d="M88 134l1-8 9 6zM138 134l-1-8-9 6z"/>
<path fill="none" stroke="#2a2326" stroke-width="3.5" d="M92 160q6 6 12 0M122 160q6 6 12 0M108 172q5 5 10 0"/><path fill="#ff8b96" d="M109 166h8l-4 5z"/><path stroke="#6d7286" stroke-width="5" d="M170 160v12M186 160v14M202 162v12"/>`,
);

/**
 * The shelves have their upper edges at y 130 and y 250, and what stands on them has to end there:
 * the first book starts at 52 and is 78 high, the pot starts at 98 and is 32 high. On the lower
 * shelf the books are stacked from 250 to 226 and on to 202, where the apple rests. The pens reach
 * down to the shelf too, but the cup painted after them hides their lower part.
 */
const books = photo(
  ["#f9dcc4", "#fbe8d6"],
  `<path fill="#a9683f" d="M30 130h340v14H30zM30 250h340v14H30z"/>
<path fill="#2d4ef5" d="M52 52h24v78H52z"/><path fill="#fde234" d="M80 64h18v66H80z"/><path fill="#ff6f91" d="M102 44h26v86h-26z"/><path fill="#3fb896" d="M132 60h20v70h-20z"/><path fill="#7a63d8" d="M160 130l20-74 20 5-20 74z"/>
<path stroke="#fff" stroke-width="4" opacity=".8" d="M58 68h12M58 76h12M108 62h14M108 70h14M138 76h8"/>
<path fill="#fff" d="M256 98h56l-6 32h-44z"/><path fill="#2f9e83" d="M284 98q-40-6-42-50 38 8 42 50zM284 98q40-6 42-46-38 6-42 46z"/><path fill="#3fb896" d="M284 98q-22-34 0-74 22 40 0 74z"/>
<path fill="#e9483f" d="M56 226h92v24H56z"/><path fill="#fff" d="M62 231h86v14H62z"/><path fill="#2d9cf0" d="M64 202h80v24H64z"/><path fill="#fff" d="M64 207h74v14H64z"/>
<circle cx="104" cy="184" r="18" fill="#ff5b6b"/><path fill="#3fb896" d="M104 168q4-14 16-12-2 12-16 12z"/>
<path fill="none" stroke="#202020" stroke-width="5" d="M204 250l-10-54 34-30"/><path fill="#202020" d="M176 250h56v-6q-28-10-56 0z"/><path fill="#fde234" d="M214 148l40 26-30 22q-22-20-10-48z"/><path fill="#fde234" opacity=".3" d="M224 196l30-22 34 76h-84z"/>
<path fill="#f2a81d" d="M304 168h10v82h-10zM322 180h10v70h-10z"/><path fill="#fff" d="M298 206h42l-4 44h-34z"/>`,
);

/**
 * Seen from above, with the sky colours as the table. The halves of the broth have a radius of 106
 * in a pot of 118, which leaves a rim of 12. In the arcs the flags are written without spaces: 010
 * 212 means flags 0 and 1, then the end point 0, 212. The second flag sends one half round the
 * right and the other round the left. Both share the S curve that the grey divider follows.
 */
const hotPot = photo(
  ["#8d4a3b", "#6f372c"],
  `<circle cx="200" cy="150" r="118" fill="#202020"/><path fill="#e9483f" d="M200 44a106 106 0 010 212q-44-52 0-106t0-106z"/><path fill="#ffe3b0" d="M200 44a106 106 0 000 212q-44-52 0-106t0-106z"/>
<path fill="none" stroke="#c9ced9" stroke-width="8" d="M200 44q44 52 0 106t0 106"/>
<g fill="#b82f28"><circle cx="262" cy="102" r="6"/><circle cx="284" cy="150" r="6"/><circle cx="236" cy="214" r="6"/><circle cx="270" cy="190" r="5"/></g><path stroke="#ff9142" stroke-width="9" d="M246 130l18 12M248 176l-4 18M284 122l-8-12"/>
<g fill="#fff"><circle cx="134" cy="118" r="15"/><circle cx="160" cy="92" r="13"/><circle cx="124" cy="166" r="14"/></g><path fill="#3fb896" d="M150 196q22-22 40 0-18 22-40 0zM142 140q14-16 28 0-14 14-28 0z"/><path fill="#ffb52e" d="M150 222a10 10 0 1120 6 12 12 0 01-20-6z"/>
<circle cx="42" cy="62" r="34" fill="#fff"/><path fill="#ff8b96" d="M20 58q12-18 22 0t22 0q-2 26-22 26T20 58z"/><circle cx="360" cy="242" r="36" fill="#fff"/><g fill="#3fb896"><circle cx="350" cy="236" r="12"/><circle cx="370" cy="240" r="12"/><circle cx="358" cy="254" r="11"/></g>
<circle cx="48" cy="244" r="28" fill="#fde234"/><circle cx="48" cy="244" r="20" fill="#5c3026"/><path stroke="#f2c08a" stroke-width="7" d="M316 20l66 90M334 12l60 86"/>`,
);

/**
 * The wheels have their hubs at 118, 222 and 240, 222, and the frame's first line starts at one
 * and ends at the other, so moving a wheel means changing the frame as well. With a radius of 38
 * they reach down to y 260, a little below the edge of the ground at 250, which makes the bicycle
 * stand on it and not behind it. The spokes are 36 long on either side and stay within the tyres.
 */
const bicycle = photo(
  ["#ffe9b0", "#ffdf96"],
  `<rect x="228" y="40" width="96" height="124" rx="48" fill="#fff"/><path fill="#9fd8ff" d="M240 156V90q0-38 36-38t36 38v66z"/><path stroke="#fff" stroke-width="6" d="M276 52v104M240 104h72"/><path fill="#b36a3e" d="M220 160h112v16H220z"/>
<g fill="#ff6f91"><circle cx="236" cy="152" r="10"/><circle cx="272" cy="148" r="11"/><circle cx="306" cy="152" r="10"/></g><g fill="#3fb896"><circle cx="254" cy="154" r="9"/><circle cx="290" cy="154" r="9"/></g>
<path fill="#2f7d5b" d="M0 0h60q14 40-8 66t4 60-20 70-36 30z"/><g fill="#ff8fb0"><circle cx="30" cy="40" r="8"/><circle cx="46" cy="88" r="7"/><circle cx="20" cy="120" r="8"/><circle cx="38" cy="160" r="7"/><circle cx="14" cy="76" r="6"/></g>
<path fill="#d9c3a0" d="M0 250h400v50H0z"/>
<g fill="none" stroke="#202020" stroke-width="6"><circle cx="118" cy="222" r="38"/><circle cx="240" cy="222" r="38"/></g><path stroke="#b9ae9c" stroke-width="2" d="M118 186v72M82 222h72M240 186v72M204 222h72"/>
<path fill="none" stroke="#2d9e8a" stroke-width="8" d="M118 222l32-56h70l20 56M150 166l26 56h-58M176 222l44-56-6-22"/><path fill="none" stroke="#202020" stroke-width="7" d="M206 142h24q10 0 10 10M136 158h28"/>
<path fill="#c98a4b" d="M222 150h44l-6 30h-32z"/><path fill="#fff" d="M232 150l4-26 10 2-2 24z"/><g fill="#fde234"><circle cx="254" cy="142" r="8"/><circle cx="240" cy="136" r="8"/></g>`,
);

/**
 * The stripes of the large balloon are three whole shapes laid over each other, reaching 56, 28
 * and 10 units to either side of x 130. They share the tip at y 176 and the top at y 30, so a new
 * size has to go into all three. The other balloons have radii of 34 and 16, which lets them seem
 * farther away. The basket comes after its ropes and covers their ends.
 */
const balloons = photo(
  ["#7fc4ff", "#ffe7c9"],
  `<path fill="#e8a87c" d="M0 232l50-40 40 26 50-46 60 50 70-36 50 32 80-36v118H0z"/><path fill="#c97b5a" d="M0 262q80-36 180-10t220-14v62H0z"/>
<path fill="#ff5b6b" d="M130 176q-56-46-56-90a56 56 0 01112 0q0 44-56 90z"/><path fill="#fff" d="M130 176q-30-46-28-90 4-44 28-56 24 12 28 56 2 44-28 90z"/><path fill="#2d4ef5" d="M130 176q-12-46-10-90 2-40 10-56 8 16 10 56 2 44-10 90z"/>
<path stroke="#7a4a2e" stroke-width="2.5" d="M118 170l4 20M142 170l-4 20"/><rect x="118" y="188" width="24" height="18" rx="4" fill="#a9683f"/>
<path fill="#fde234" d="M290 130q-34-28-34-56a34 34 0 0168 0q0 28-34 56z"/><path fill="#3fb896" d="M290 130q-16-28-14-56 4-26 14-34 10 8 14 34 2 28-14 56z"/><rect x="283" y="136" width="14" height="11" rx="3" fill="#a9683f"/>
<path fill="#7a63d8" d="M218 178q-16-14-16-28a16 16 0 0132 0q0 14-16 28z"/><rect x="214" y="181" width="8" height="6" rx="2" fill="#a9683f"/><path fill="#fff" opacity=".8" d="M330 190a9 9 0 012-18 14 14 0 0127-2 10 10 0 011 20zM20 120a9 9 0 012-18 14 14 0 0127-2 10 10 0 011 20z"/>`,
);

/**
 * The beam is a triangle from 262, 78, inside the lamp, to the left edge, and is painted first so
 * that the tower stands in front of it. The tower widens by 10 units on each side over its height
 * of 104. The red bands must follow that slope: 28 units down it has grown by about 2.7, so the
 * upper band starts at x 243 and not at 246.
 */
const lighthouse = photo(
  ["#5a7fb8", "#c9dcf0"],
  `<path fill="#fff3b8" opacity=".5" d="M262 78L0 20v96z"/><path fill="#4b7fb0" d="M0 204h400v96H0z"/>
<path fill="#5d6b7f" d="M190 226q20-34 62-34 70-8 148 14v94H176q-2-40 14-74z"/>
<path fill="#fff" d="M246 96h44l10 104h-64z"/><path fill="#e9483f" d="M243 124h50l3 26h-56zM238 174h60l2 26h-64z"/><path fill="#202020" d="M240 90h56v8h-56z"/><path fill="#fde234" d="M252 66h32v24h-32z"/><path fill="#e9483f" d="M246 66q22-30 44 0z"/>
<path fill="#fff" d="M326 178l30-20 30 20v32h-60z"/><path fill="#8a4a3a" d="M318 182l38-28 38 28z"/><path fill="#fde234" d="M348 188h16v14h-16z"/>
<path fill="none" stroke="#fff" stroke-width="5" d="M10 234q14-12 28 0t28 0M90 262q14-12 28 0t28 0M20 282q12-10 24 0M120 222q12-10 24 0"/>
<path fill="none" stroke="#fff" stroke-width="4" d="M70 62q10-12 18 0 8-12 18 0M132 96q8-10 14 0 6-10 14 0"/>`,
);

/**
 * The tent is made of three triangles around x 162 that all stand on y 262: the cloth, the lit
 * opening and the dark gap in it. The fire's glow is painted last because it is meant to lie over
 * its surroundings. Its circle of radius 64 around 282, 250 reaches the right corner of the tent
 * at 228, 262, about 55 units away, and at an opacity of .12 it only tints it.
 */
const camping = photo(
  ["#12204f", "#3b5b8c"],
  `<path stroke="#fff" stroke-width="3" opacity=".7" d="M300 30l-44 26"/><g fill="#fff"><circle cx="40" cy="50" r="2"/><circle cx="90" cy="28" r="1.5"/><circle cx="150" cy="60" r="2"/><circle cx="200" cy="24" r="1.5"/><circle cx="230" cy="96" r="1.5"/><circle cx="340" cy="80" r="2"/><circle cx="376" cy="40" r="1.5"/><circle cx="64" cy="104" r="1.5"/><circle cx="118" cy="100" r="1.5"/><circle cx="302" cy="30" r="3"/></g>
<path fill="#1d3a5c" d="M0 210l70-80 50 50 70-84 80 90 60-50 70 74v90H0z"/><path fill="#234b45" d="M0 228q110-24 220-4t180-8v84H0z"/>
<path fill="#173630" d="M26 240l22-90 22 90zM2 244l18-66 18 66zM338 238l22-96 22 96zM368 246l18-70 18 70z"/>
<path fill="#ff9142" d="M96 262l66-86 66 86z"/><path fill="#ffd46b" d="M138 262l24-66 24 66z"/><path fill="#7a3b1e" d="M158 262l4-66 4 66z"/>
<path stroke="#7a4a2e" stroke-width="8" d="M262 268l40-10M262 258l40 10"/><path fill="#ff5b3d" d="M282 258q-24-12-10-36 2 8 8 8-2-18 10-26 0 14 8 22 8 20-16 32z"/><path fill="#fde234" d="M283 258q-12-8-2-22 12 12 2 22z"/>
<circle cx="282" cy="250" r="64" fill="#ffd46b" opacity=".12"/>`,
);

/** What people have in their albums. */
export const photos = [
  beach,
  mountains,
  cityAtNight,
  park,
  breakfast,
  cat,
  books,
  hotPot,
  bicycle,
  balloons,
  lighthouse,
  camping,
];
