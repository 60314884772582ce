/*
 * Answers requests about the learner's own data and keeps uploaded pictures. Handlers find the
 * account from the request, read it or put a changed copy back, and wrap the answer in an
 * envelope. An upload is stored under a new id and answered with an address, which a later profile
 * update can send as the avatar; the last route serves the bytes at that address.
 */
import type { ProfileRoutes } from "@/channels/service/profile";
import { type Account, accountOf, accounts, payerOf } from "./accounts";
import { notSignedIn, success } from "./envelope";
import { cardsFor } from "./lessons";
import { nowMs } from "./now";
import { serve } from "./serve";
import { Table } from "./store";

interface Picture {
  readonly id: string;
  type: string;
  bytes: Uint8Array;
}

/** What learners have uploaded. */
const pictures = new Table<Picture>("pictures", () => []);

/** The learner's own data: profile, money, courses. */
export const profile = serve<ProfileRoutes>({
  "GET /qz_user/v1/profile": (context) => {
    const account = accountOf(context);
    if (!account) return notSignedIn(context);
    return success(context, { profile: profileOf(account), user_type: 0 });
  },
  "POST /qz_user/v1/update_profile": async (context) => {
    const account = accountOf(context);
    if (!account) return notSignedIn(context);
    const form = await context.req.parseBody<Record<string, string>>();
    // Absent fields keep their old values. An empty string clears avatar, nickname or signature,
    // since ?? lets it through, but leaves pictures, birthday and both genders alone, since those
    // are tested for truth. The text "0" is truthy and is stored as 0. Malformed JSON in pictures
    // throws before anything is put. Once complete, an account stays complete.
    accounts.put({
      ...account,
      avatar: form.avatar ?? account.avatar,
      nickname: form.nickname ?? account.nickname,
      signature: form.signature ?? account.signature,
      pictures: form.pictures ? JSON.parse(form.pictures) : account.pictures,
      birthday: form.birthday ? Number(form.birthday) : account.birthday,
      gender: form.gender ? Number(form.gender) : account.gender,
      prefer_gender: form.prefer_gender ? Number(form.prefer_gender) : account.prefer_gender,
      isComplete: account.isComplete || form.scene === "1",
    });
    return success(context, {});
  },
  "POST /qz_user/v1/avatar": async (context) =>
    success(context, { url: await keepPicture((await context.req.parseBody()).avatar) }),
  "POST /qz_user/v1/upload_image": async (context) =>
    success(context, { url: await keepPicture((await context.req.parseBody()).image) }),
  "GET /qz_pay/v1/balance": (context) => {
    // There is no sign-in check here: payerOf is handed whatever accountOf gave, even nothing.
    const { balance, scholarship, bonus_point } = payerOf(accountOf(context));
    return success(context, { balance, scholarship, bonus_point });
  },
  "GET /qz_pay/v1/bill": (context) => {
    const { balanceBills, scholarshipBills } = payerOf(accountOf(context));
    // Sends the bills in reverse order, with the time as text under another name. The map has
    // already made a new array, so reversing in place leaves the account's own list as it was.
    const sent = (bills: Account["balanceBills"]) =>
      bills.map(({ time, ...bill }) => ({ ...bill, action_time: String(time) })).reverse();
    return success(context, { balance: sent(balanceBills), scholarship: sent(scholarshipBills) });
  },
  "GET /qz_user/v1/bought_course": (context) => {
    const info = cardsFor(accountOf(context)).filter((card) => card.has_bought === 1);
    return success(context, { info });
  },
}).get("/upload/:id", (context) => {
  const picture = pictures.get(context.req.param("id"));
  if (!picture) return context.notFound();
  return context.body(new Uint8Array(picture.bytes), 200, { "content-type": picture.type });
});

/**
 * The birthday is in seconds, hence the factor 1000 for Date; without one, or with 0, the age is
 * null. An empty avatar is sent as null too.
 */
function profileOf(account: Account) {
  const { id, nickname, isComplete, birthday } = account;
  return {
    user_id: Number(id),
    nick_name: nickname,
    avatar: account.avatar || null,
    paying: account.paying,
    balance: account.balance,
    scholarship: account.scholarship,
    bonus_point: account.bonus_point,
    gender: account.gender,
    prefer_gender: account.prefer_gender,
    birthday,
    age: birthday
      ? new Date(nowMs()).getFullYear() - new Date(birthday * 1000).getFullYear()
      : null,
    signature: account.signature,
    pictures: account.pictures.map((url) => ({ url, audit_status: 1 })),
    new_user: !isComplete,
    need_extra_info: !isComplete,
    complete_profile: isComplete ? 1 : 0,
    reset_items: [],
    underage: 0,
    internal: 0,
    remain_cnt_to_judge: 3,
  };
}

/** Answers the picture's address. */
export async function keepPicture(upload: string | File | undefined): Promise<string> {
  // A missing field or plain text stops here, before anything is stored.
  if (!(upload instanceof File)) throw new TypeError("The upload holds no picture");
  const id = crypto.randomUUID();
  pictures.put({ id, type: upload.type, bytes: new Uint8Array(await upload.arrayBuffer()) });
  // The path has to match the upload route above, which looks the picture up by this id.
  return `https://www.mirelo.example/upload/${id}`;
}
