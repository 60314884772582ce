import { type Context, Hono } from "hono";
import { parseJson } from "@/toolkit/json";
import { accountOf, accounts } from "./accounts";
import { success } from "./envelope";
import { chatsOf, partnerIn } from "./messages";
import { welcome } from "./partners";
import { people } from "./people";

/** Who talks without an account. */
const guest = "90000001";

const serviceAccounts: Record<string, string> = {
  "111055423425": "系统通知",
  "1363021547705341": "新的朋友",
  "4072220911212782": "闪聊邀请",
};

/** Lets `user` into the messenger. */
export const tokenOf = (user: string) => `im-${user}`;

const callerOf = (context: Context) => accountOf(context)?.id ?? guest;

/** What the messages need beside the messenger: users, friends and tokens. */
export const im = new Hono()
  .get("/qz_rtc/v1/im_uid", (context) => success(context, { uid: guest }))
  .get("/qz_rtc/v1/im_token", (context) => success(context, { token: tokenOf(callerOf(context)) }))
  .post("/qz_user/v1/users", async (context) =>
    success(context, { profiles: await answersFor(context, cardOf) }),
  )
  .post("/qz_user/v1/query_online", async (context) =>
    success(context, { profiles: await answersFor(context, stateOf) }),
  )
  .get("/qz_rtc/v1/friend", (context) => {
    const user = callerOf(context);
    welcome(user);
    const partners = chatsOf(user).map(({ id }) => partnerIn(id, user));
    const friends = partners.filter((id) => people.get(id) || accounts.get(id)).map(cardOf);
    return success(context, { friends, black_list: [] });
  })
  .post("/qz_rtc/v1/commit_unread", (context) => success(context, {}));

async function answersFor<T>(context: Context, answer: (id: string) => T): Promise<object> {
  const body = parseJson(await context.req.text()) as { user_ids: (number | string)[] };
  const found = body.user_ids.map((id) => [String(id), answer(String(id))] as const);
  return Object.fromEntries(found.filter(([, value]) => value !== undefined));
}

function stateOf(id: string) {
  return { online_status: people.get(id) ? 1 : 0 };
}

function cardOf(id: string) {
  const person = people.get(id);
  const account = accounts.get(id);
  const card = { user_id: Number(id), user_type: 0, ...stateOf(id) };
  if (person) {
    const { nickname, avatar, gender, age, constellation, signature, level } = person;
    const sex = gender === "male" ? 1 : 2;
    const own = { nick_name: nickname, avatar, gender: sex, age, constellation, signature };
    return { ...card, ...own, pictures: [{ url: avatar }], eng_level: level };
  }
  if (account) {
    const { nickname, avatar, gender, signature, pictures, paying } = account;
    const own = { nick_name: nickname, avatar: avatar || null, gender, signature, paying };
    return { ...card, ...own, pictures: pictures.map((url) => ({ url })) };
  }
  const name = serviceAccounts[id];
  return name && { ...card, nick_name: name };
}
