import { subjects } from "./subjects";

export type Cover = keyof typeof subjects;

const chineseFonts = "PingFang SC, Noto Sans CJK SC, Microsoft YaHei, sans-serif";

const site = "https://www.mirelo.example";
export const coverAddress = (cover: Cover) => `${site}/cover/${cover}.svg`;
/** Of a picture that fills half of a challenge's film. */
export const stillAddress = (cover: Cover) => `${site}/still/${cover}.svg`;

/** What a subject looks like, without its ground. */
export function drawSubject(cover: Cover): string {
  const { disc, shapes } = subjects[cover];
  return `<circle cx="150" cy="200" r="118" fill="${disc}"/>
<g stroke-linecap="round" stroke-linejoin="round">${shapes}</g>`;
}

/** With room to be cut to a square or a strip. */
export const drawCover = (cover: Cover) => drawOnGround(cover, drawSubject(cover));

export const drawStill = (cover: Cover) => drawOnGround(cover, drawSubject(cover), 533);

/** The poster is all that a course's card shows, so it says what the course is called. */
export function drawPoster(cover: Cover, title: string, subtitle: string): string {
  return drawOnGround(
    cover,
    `<g font-family="${chineseFonts}" font-weight="600" fill="#202020" text-anchor="middle">
<text x="150" y="92" font-size="31">${title}</text><text x="150" y="118" font-size="17">${subtitle}</text></g>
<g transform="translate(24 68) scale(.84)">${drawSubject(cover)}</g>`,
  );
}

function drawOnGround(cover: Cover, content: string, height = 400): string {
  return `<svg xmlns="http://www.w3.org/2000/svg" width="600" height="${2 * height}" viewBox="0 ${200 - height / 2} 300 ${height}">
<path fill="${subjects[cover].ground}" d="M0-200h300v800H0z"/>
<g fill="#fff" opacity=".45"><circle cx="38" cy="64" r="9"/><circle cx="262" cy="342" r="12"/><circle cx="250" cy="52" r="5"/><circle cx="50" cy="352" r="6"/></g>
${content}
</svg>`;
}
