import { askFor, get, post } from "@/common/util/http_util";
import { type CertAuthInfo, readCertAuthInfo } from "@/mine/model/cert_auth_status";

const attempts = 4;

/** Answers null, or what to tell the learner when the identity was refused. */
export function validIDCert(name: string, idNumber: string): Promise<string | null> {
  const params = { identity_code: idNumber, identity_name: name };
  return askFor(post, "/qz_pay/v1/identity_auth", () => null, params);
}

export async function getIDCertAuthInfo(): Promise<CertAuthInfo | string> {
  for (let attempt = 1; ; attempt++) {
    const info = await askFor(get, "/qz_pay/v1/cert_auth_status", readCertAuthInfo);
    if (typeof info !== "string" || attempt === attempts) return info;
  }
}
