import { ask, messageOf, post } from "@/common/util/http_util";
import { Alog } from "@/packages/zr_alog/alog";
import { Completer } from "@/toolkit/completer";
import { isMap } from "@/toolkit/json";
import { textOf } from "@/toolkit/text_of";

const tag = "chat_http_utils";

/** Whether the service lets somebody who is not signed in into a video chat; false on failure. */
export function canChatIfUnlogin(): Promise<boolean> {
  const path = "/qz_rtc/v1/can_match";
  const answer = new Completer<boolean>();
  const fail = (reason: string) => {
    void Alog.error(tag, `${path} ${reason}`);
    answer.complete(false);
  };
  void post(
    path,
    (envelope) => {
      const { code, data } = envelope;
      if (code !== 0) {
        fail(`errCode:${textOf(code)}, ${textOf(envelope)}`);
        return;
      }
      void Alog.info(tag, `canChatIfUnlogin: ${textOf(data)}`);
      answer.complete(isMap(data) && data.can === true);
    },
    { errorCallback: fail },
  );
  return answer.promise;
}

// Each of these answers null, or a text that says why it failed.

export const addFriend = (userId: string) =>
  change("/qz_rtc/v1/friend", { target_user_id: userId });

export const acceptFriend = (userId: string) =>
  change("/qz_rtc/v1/friend_invite", { inviter: userId });

export const addIntoBlacklist = (userId: string) =>
  change("/qz_rtc/v1/black_list", { target_user_id: userId });

export const deleteBlackList = (userIds: readonly string[]) =>
  change("/qz_rtc/v1/del_black_list", { uid_list: userIds.join(",") });

async function change(path: string, params: Record<string, string>): Promise<string | null> {
  const reply = await ask(post, path, params);
  if (typeof reply === "string") {
    void Alog.error(tag, `${path} ${reply}`);
    return reply;
  }
  if (reply.code === 0) return null;
  void Alog.error(tag, `${path} errCode:${textOf(reply.code)}, ${textOf(reply)}`);
  return messageOf(reply);
}

/** What the service tells the learner's friends. */
export enum ChatStatus {
  online,
  offline,
  inChat,
  outChat,
  launch,
}

export function postOnlineStatus(status: ChatStatus): void {
  const log = () => void Alog.info(tag, `postOnlineStatus:ChatStatus.${ChatStatus[status]}`);
  void post("/qz_rtc/v1/online_status", log, { params: { status } });
}
