/*
 * Draws the web page that ranks the quiz's winners. The winners are the people of the demo, with
 * made-up sums, together with learners who have won prizes. They are sorted by money, cut to
 * thirty and turned into one list item each.
 */
import { accounts } from "./accounts";
import { heroWinnings } from "./hero_play";
import { draw } from "./hero_players";
import { people } from "./people";
import { drawPortrait } from "./portrait";
import { lookOf } from "./website";

interface Winner {
  name: string;
  /** Of her portrait. */
  picture: string;
  /** In fen. */
  money: number;
}

function winners(): Winner[] {
  const known = people.all().map(({ id, nickname }) => ({
    name: nickname,
    picture: id,
    money: 500 + Math.floor(60_000 * draw(Number(id)) ** 3),
  }));
  const learners = [...heroWinnings()].flatMap(([id, money]) => {
    // Who has no account or no nickname is left out of the list.
    const { nickname: name = "", avatar = "" } = accounts.get(id) ?? {};
    // Takes the bare file name, so an avatar ending in "/12.svg" gives "12".
    const [, picture = ""] = /(\w+)\.svg$/.exec(avatar) ?? [];
    return name ? { name, picture, money } : [];
  });
  // On equal sums the demo's people stay ahead of learners, as the sort is stable.
  return [...known, ...learners].sort((one, other) => other.money - one.money).slice(0, 30);
}

function drawRow({ name, picture, money }: Winner, place: number): string {
  const look = lookOf(picture);
  // A picture without a look leaves the circle empty.
  return `<li><b>${place + 1}</b><i>${look ? drawPortrait(look) : ""}</i>
<span>${escape(name)}</span><em>¥${(money / 100).toFixed(2)}</em></li>`;
}

/**
 * Replacing "&" as well shows a name such as "&lt;" just as it was typed. Quotes stay as they are,
 * so the result fits element text but not attributes.
 */
const escape = (text: string) => text.replace(/[<>&]/g, (sign) => `&#${sign.charCodeAt(0)};`);

const style = `
  body { margin: 0; min-height: 100vh; padding: 112px 20px 32px; box-sizing: border-box;
    background: linear-gradient(#2c1a78, #0e0c37) fixed; color: #fff; font: 15px sans-serif }
  p { margin: 0 0 16px; text-align: center; opacity: .7 }
  ol { margin: 0; padding: 4px 16px; border-radius: 12px; background: #ffffff14; list-style: none }
  li { display: flex; align-items: center; gap: 12px; height: 60px }
  b { width: 22px; text-align: center; opacity: .6 }
  li:nth-child(-n + 3) b { color: #fde234; font-size: 20px; opacity: 1 }
  i { width: 40px; height: 40px; border-radius: 50%; overflow: hidden; background: #ffffff33 }
  svg { display: block; width: 40px; height: 40px }
  span { flex: 1; overflow: hidden; text-overflow: ellipsis; white-space: nowrap }
  em { color: #fde234; font-style: normal; font-weight: 600 }`;

/** The page of those who have won most. The app puts its title over it. */
export function drawHeroRank(): string {
  return `<!doctype html><meta charset="utf-8">
<meta name="viewport" content="width=device-width"><title>英雄榜</title><style>${style}</style>
<p>累计奖金</p><ol>${winners().map(drawRow).join("")}</ol>`;
}
