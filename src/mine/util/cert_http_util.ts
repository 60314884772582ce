import { ask, askFor, get, isRefusal, post, readReply } from "@/common/util/http_util";
import { type CertAuthInfo, readCertAuthInfo } from "@/mine/model/cert_auth_status";
import { within } from "@/toolkit/timer";

const attempts = 4;
const lookPatience = 6000;

/** Answers null, or what to tell the learner when the identity was refused. */
export async function validIDCert(name: string, idNumber: string): Promise<string | null> {
  const params = { identity_code: idNumber, identity_name: name };
  const reply = await ask(post, "/qz_pay/v1/identity_auth", params);
  const failure = readReply(reply, () => null);
  if (failure === null || isRefusal(reply)) return failure;
  // It may have been taken all the same.
  const info = await within(lookPatience, getIDCertAuthInfo()).catch(() => failure);
  return typeof info !== "string" && info.isCertified ? null : failure;
}

export async function getIDCertAuthInfo(): Promise<CertAuthInfo | string> {
  for (let attempt = 1; ; attempt++) {
    const info = await askFor(get, "/qz_pay/v1/cert_auth_status", readCertAuthInfo);
    if (typeof info !== "string" || attempt === attempts) return info;
  }
}
