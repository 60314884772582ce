import { serviceAccounts } from "@/channels/service/messages";
import { accounts } from "./accounts";
import { now } from "./now";
import { people } from "./people";
import { photos } from "./photos";
import { levelOf } from "./topic_progress";

const accountNames: Record<string, string> = {
  [serviceAccounts.notices]: "系统通知",
  [serviceAccounts.requests]: "新的朋友",
  [serviceAccounts.invitations]: "闪聊邀请",
};

/** Links do not show the ids themselves. */
export const encodeId = (id: string) => Number(id).toString(36);
export const decodeId = (code: string) => String(Number.parseInt(code, 36));

/** What others see of a user; undefined for an id that is nobody's. */
export function cardOf(id: string) {
  const person = people.get(id);
  const account = accounts.get(id);
  const card = { user_id: Number(id), user_type: 0, ...stateOf(id) };
  if (person) {
    const { nickname, avatar, gender, age, constellation, signature, level } = person;
    const sex = gender === "male" ? 1 : 2;
    const own = { nick_name: nickname, avatar, gender: sex, age, constellation, signature };
    const pictures = [avatar, ...photosOf(id)].map((url) => ({ url }));
    return { ...card, ...own, pictures, eng_level: level };
  }
  if (account) {
    const { nickname, avatar, gender, signature, pictures, paying } = account;
    const own = { nick_name: nickname, avatar: avatar || null, gender, signature, paying };
    const urls = pictures.map((url) => ({ url }));
    return { ...card, ...own, pictures: urls, eng_level: levelOf(id) };
  }
  const name = accountNames[id];
  return name ? { ...card, nick_name: name, avatar: null, gender: 0 } : undefined;
}

/** Everybody shows two places that she likes. */
const photosOf = (id: string) =>
  [0, 3].map((step) => {
    const photo = 1 + ((Number(id) + step) % photos.length);
    return `https://www.mirelo.example/photo/${photo}.svg`;
  });

const offline = 0;
const online = 1;
const inCall = 2;

/** In seconds since the epoch. */
const lastSeen = new Map<string, number>();
const stay = 180;

/** Whoever writes or calls is there, and stays for a while. */
export function comeOnline(id: string): void {
  lastSeen.set(id, now());
}

export function stateOf(id: string) {
  const person = people.get(id);
  return { online_status: person ? (person.state ?? stateByClock(id)) : offline };
}

/** People come and go, each at other times. */
function stateByClock(id: string): number {
  if (now() - (lastSeen.get(id) ?? 0) < stay) return online;
  const minute = (now() / 60 + Number(id) * 7) % 20;
  if (minute < 9) return online;
  return minute < 11 ? inCall : offline;
}
