/** A portrait is drawn from these; colours are written as in CSS. */
export interface Look {
  background: string;
  skin: string;
  hair: string;
  hairstyle: Hairstyle;
  /**
   * Fills the body, and also the hood or the high collar.
   */
  top: string;
  collar?: "shirt" | "hoodie" | "high";
  /**
   * One at most. The beard takes the hair colour, while the others bring their own.
   */
  extra?: "glasses" | "beard" | "earrings" | "cap" | "hairband" | "freckles";
}

/**
 * A new name also needs an entry in hairstyles, which drawPortrait reads without a fallback.
 */
type Hairstyle =
  | "long"
  | "bob"
  | "bun"
  | "ponytail"
  | "curls"
  | "braids"
  | "parted"
  | "crop"
  | "fluffy"
  | "spikes";

/**
 * Has no fill of its own, like the other hair shapes: it inherits the hair colour from the group
 * that drawPortrait puts around it. Ponytail and parted share it.
 */
const parted =
  '<path d="M37 54c-5-24 8-36 25-36 15 0 26 12 21 36-1-8-4-13-9-16-12 3-22 2-30-1-4 4-6 9-7 17z"/>';
/**
 * Shared by long, bun and braids, so a change here shows in all three.
 */
const middle = '<path d="M37 55c-4-24 7-37 23-37s27 13 23 37c-2-12-11-19-22-24-9 5-21 12-24 24z"/>';
const fringe = '<path d="M37 54c-5-24 7-36 23-36s28 12 23 36l-2-9c-12 2-30 2-42 0z"/>';

/** What hangs behind the head, and what lies on it. */
const hairstyles: Record<Hairstyle, { back?: string; front: string }> = {
  long: {
    back: '<path d="M35 52c-3-24 8-35 25-35s28 11 25 35c-1 18 3 32 7 45-8 6-56 6-64 0 4-13 8-27 7-45z"/>',
    front: middle,
  },
  bob: {
    back: '<path d="M35 52c-3-24 8-35 25-35s28 11 25 35c0 10 2 18 4 26-10 5-48 5-58 0 2-8 4-16 4-26z"/>',
    front: fringe,
  },
  bun: { back: '<circle cx="60" cy="15" r="11"/>', front: middle },
  ponytail: {
    back: '<path d="M74 26c18-6 28 8 25 26-1 12 2 20-4 30-11-4-15-16-14-28 1-10-2-18-7-28z"/>',
    front: parted,
  },
  curls: {
    back: '<g><circle cx="38" cy="40" r="13"/><circle cx="82" cy="40" r="13"/><circle cx="33" cy="57" r="12"/><circle cx="87" cy="57" r="12"/><circle cx="36" cy="73" r="11"/><circle cx="84" cy="73" r="11"/></g>',
    front:
      '<g><circle cx="44" cy="31" r="11"/><circle cx="56" cy="25" r="12"/><circle cx="69" cy="26" r="11"/><circle cx="78" cy="34" r="9"/></g>',
  },
  braids: {
    back: '<g><path d="M36 44h48l6 26H30z"/><ellipse cx="34" cy="74" rx="7" ry="8"/><ellipse cx="32" cy="87" rx="6.5" ry="8"/><ellipse cx="31" cy="99" rx="5" ry="7"/><ellipse cx="86" cy="74" rx="7" ry="8"/><ellipse cx="88" cy="87" rx="6.5" ry="8"/><ellipse cx="89" cy="99" rx="5" ry="7"/></g>',
    front: middle,
  },
  parted: { front: parted },
  crop: {
    front:
      '<path d="M38 50c-3-20 7-30 22-30s25 10 22 30c-1-5-2-9-4-12-10-4-26-4-36 0-2 3-3 7-4 12z"/>',
  },
  fluffy: {
    front:
      '<path d="M36 53c-6-12-3-20 3-24 2-9 12-13 20-10 8-5 20-2 22 7 8 5 8 16 3 27-1-6-2-9-5-12-5 2-10 1-13-2-5 4-12 4-16 1-4 3-8 4-11 3-2 3-3 6-3 10z"/>',
  },
  spikes: {
    front:
      '<path d="M37 52c-4-10-3-18 0-23l2 3c1-8 5-12 9-14l1 4c4-5 9-7 14-7l-1 4c6-2 12 0 16 4l-4 1c6 3 10 8 11 14l-3-1c2 5 2 10 0 15-1-6-3-11-6-14-11 3-23 3-33 0-3 4-5 8-6 14z"/>',
  },
};

/**
 * Closes at y 122, two units below the view box, so that no background shows under the shoulders.
 */
const body = "M14 122c0-19 13-28 36-31h20c23 3 36 12 36 31z";

/**
 * Stacks the parts from back to front, as SVG paints later elements over earlier ones: background,
 * back hair, body, neck, head, face, beard, front hair, extra. The order decides what covers what:
 * back hair placed after the head would hide the face.
 */
export function drawPortrait(look: Look): string {
  const { background, skin, hair, top, extra } = look;
  // Parted, crop, fluffy and spikes have nothing behind the head, so their first hair group stays
  // empty.
  const { back = "", front } = hairstyles[look.hairstyle];
  // The coordinates of every part are in the view box of 120 units, which is shown six times as
  // large, at 720.
  return `<svg xmlns="http://www.w3.org/2000/svg" width="720" height="720" viewBox="0 0 120 120">
<path fill="${background}" d="M0 0h120v120H0z"/>
<g fill="${hair}">${back}</g>
<path fill="${top}" d="${body}"/>
${drawNeck(look)}
<g fill="${skin}"><circle cx="39" cy="55" r="5"/><circle cx="81" cy="55" r="5"/>
<path d="M39 48c0-14 9-23 21-23s21 9 21 23c0 19-9 31-21 31S39 67 39 48z"/></g>
${drawFace()}
${extra === "beard" ? drawBeard(hair) : ""}
<g fill="${hair}">${front}</g>
${extra ? extras[extra] : ""}
</svg>`;
}

/**
 * Gives the neck with its collar, if any. The shirt and the high collar go over the neck, but the
 * hood goes beneath it, so the neck cannot simply be put first for all.
 */
function drawNeck({ skin, top, collar }: Look): string {
  // The neck starts at y 70 while the head, painted later, reaches down to 79, so the two join
  // without a gap. The second path is the shadow under the chin.
  const neck = `<path fill="${skin}" d="M51 70h18v20c0 11-18 11-18 0z"/>
<path fill="#000" opacity=".1" d="M51 76c5 5 13 5 18 0v5c-5 5-13 5-18 0z"/>`;
  if (collar === "shirt") {
    // Two mirrored flaps that meet at x 60, y 100, the middle of the portrait.
    return `${neck}<path fill="#fff" d="M50 87l10 13-10 8-8-16zM70 87L60 100l10 8 8-16z"/>`;
  }
  if (collar === "hoodie") {
    const hood = "M37 95c0-14 46-14 46 0-4 14-42 14-46 0z";
    // The hood is painted twice: in the colour of the top, then in SVG's default black at 16
    // percent. That sets it off from the body whatever the colour is. The white strokes are its
    // two cords.
    return `<path fill="${top}" d="${hood}"/><path opacity=".16" d="${hood}"/>${neck}
<path fill="none" stroke="#fff" stroke-width="2" stroke-linecap="round" d="M52 103v10M68 103v10"/>`;
  }
  if (collar === "high") {
    const roll = "M48 84c7 4 17 4 24 0l1 10c-7 5-19 5-26 0z";
    // The faint black copy on top keeps the collar visible against a body of the same colour.
    return `${neck}<path fill="${top}" d="${roll}"/><path opacity=".08" d="${roll}"/>`;
  }
  return neck;
}

/**
 * Takes no look, so all portraits share these cheeks, eyes, brows, nose and mouth.
 */
function drawFace(): string {
  return `<g fill="#ff7a6b" opacity=".28"><circle cx="47" cy="62" r="4"/><circle cx="73" cy="62" r="4"/></g>
<g fill="#2a2326"><circle cx="51.5" cy="54" r="2.3"/><circle cx="68.5" cy="54" r="2.3"/></g>
<path d="M47 48q4-2.5 8-.5M65 47.5q4-2 8 .5M60 56v3.5h-1.5" fill="none" stroke="#2a2326" stroke-width="1.5" stroke-linecap="round" stroke-linejoin="round" opacity=".55"/>
<path d="M53.5 65.5h13c-1 7-12 7-13 0z" fill="#fff" stroke="#8c3b34" stroke-width="1.3" stroke-linejoin="round"/>`;
}

function drawBeard(hair: string): string {
  // The beard covers the mouth from drawFace, so the second path draws a mouth again on top of it.
  return `<path fill="${hair}" d="M39 54c1 6 4 9 8 9 8-3 18-3 26 0 4 0 7-3 8-9 0 17-9 27-21 27S39 71 39 54z"/>
<path d="M54 67.5h12c-1 5-11 5-12 0z" fill="#fff"/>`;
}

/**
 * Painted last, over the front hair. The beard's entry is empty because drawPortrait has already
 * drawn it beneath that hair; the key must stay, as the record's type asks for one per extra.
 */
const extras: Record<NonNullable<Look["extra"]>, string> = {
  glasses:
    '<g fill="#fff" fill-opacity=".2" stroke="#39313a" stroke-width="1.8"><circle cx="51" cy="54.5" r="7"/><circle cx="69" cy="54.5" r="7"/><path d="M58 54q2-1.5 4 0M44 53l-5-1M76 53l5-1" fill="none"/></g>',
  beard: "",
  earrings:
    '<g fill="#ffc93d"><circle cx="38" cy="63" r="2.5"/><circle cx="82" cy="63" r="2.5"/></g>',
  cap: '<path fill="#3f6fe0" d="M36 40c-1-16 9-26 24-26s25 10 24 26z"/><path fill="#2c55ba" d="M34 38h46c10 0 17 3 18 7-18-1-46-2-64 0z"/>',
  hairband:
    '<path d="M38 37c4-12 12-17 22-17s18 5 22 17" fill="none" stroke="#ff6f91" stroke-width="4" stroke-linecap="round"/>',
  freckles:
    '<g fill="#b5603c" opacity=".6"><circle cx="46" cy="59" r=".9"/><circle cx="49" cy="61" r=".9"/><circle cx="52" cy="59.5" r=".9"/><circle cx="68" cy="59.5" r=".9"/><circle cx="71" cy="61" r=".9"/><circle cx="74" cy="59" r=".9"/></g>',
};
