import { FriendManager } from "@/im/manager/friend_manager";
import { UserInfoManager } from "@/im/manager/user_info_manager";
import { MessageType, sendersOf } from "@/im/model/message_type";
import { callFacts } from "@/im/util/im_services";
import { authorOf, isFromService } from "@/im/util/im_utils";
import { IMClient } from "@/packages/zr_im/im_client";
import type { Message } from "@/packages/zr_im/model/im_message";
import { within } from "@/toolkit/timer";

const patience = 5000;

/**
 * Strangers write here, and each message names its own type: answers those that their senders may
 * send. Whether one still fits when it is shown is asked there. Only where the service must say who
 * somebody is, all of them wait for that.
 */
export function letIn(messages: readonly Message[]): Message[] | Promise<Message[]> {
  const judged = new Map(messages.map((message) => [message, judge(message)]));
  const isIn = (message: Message) => judged.get(message);
  const doubtful = messages.filter((message) => isIn(message) === undefined);
  if (doubtful.length === 0) return messages.filter(isIn);
  return learnersAmong(doubtful).then((learners) => {
    // Without an answer only that comes in without which a search would never end.
    const isService = ({ sender = "", msgType }: Message) =>
      learners ? !learners.has(sender) : msgType === MessageType.matchFailed;
    return messages.filter((message) => isIn(message) ?? isService(message));
  });
}

/** Undefined where it counts whether the sender is a learner: who is none may be the service. */
function judge(message: Message): boolean | undefined {
  const { sender, msgType } = message;
  if (sender !== undefined && sender === IMClient.userId) return true;
  const senders = sendersOf(msgType);
  if (senders === undefined) return true;
  const author = authorOf(message);
  const isBlocked = FriendManager.instance.isInBlackList(author);
  if (senders === "anybody") return !isBlocked;
  const isPartner = author !== undefined && author === callFacts.partner();
  if (senders === "partner" || (senders === "either" && isPartner)) return isPartner;
  if (isFromService(message)) return true;
  return isBlocked || isLearner(sender) ? false : undefined;
}

/** As far as it is known. */
const isLearner = (userId: string | undefined) =>
  UserInfoManager.instance.userInfo(userId, { asyncEnabled: false }) !== undefined;

/** The ids of those senders who are; undefined when the service does not say it in time. */
async function learnersAmong(messages: Message[]): Promise<ReadonlySet<string> | undefined> {
  const senders = messages.flatMap(({ sender }) => sender ?? []);
  const asked = UserInfoManager.instance.fetchUserInfoList(senders);
  const found = await within(patience, asked).catch(() => undefined);
  return found && new Set(found.map(({ userId }) => userId));
}
