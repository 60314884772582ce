import type { DataFrom } from "@/channels/service/route";
import { asText } from "@/toolkit/json";

/** Whether the account belongs to a person who is known by name. */
export interface CertAuthInfo {
  isCertified: boolean;
  identityName?: string | undefined;
  identityNumber?: string | undefined;
}

export function readCertAuthInfo(
  json: DataFrom<"GET /qz_pay/v1/cert_auth_status">,
): CertAuthInfo | undefined {
  if (json.status == null) return undefined;
  return {
    isCertified: json.status === 1,
    identityName: asText(json.identity_name),
    identityNumber: asText(json.identity_code),
  };
}
