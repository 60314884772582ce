import { advancedGet, advancedPostWithDetail } from "@/common/util/http_util";
import { type CertAuthInfo, readCertAuthInfo } from "@/mine/model/cert_auth_status";

const mostRetries = 3;

/** Answers what to tell the learner when the identity was refused. */
export function validIDCert(name: string, idNumber: string): Promise<string | undefined> {
  return new Promise((resolve) => {
    const params = { identity_code: idNumber, identity_name: name };
    void advancedPostWithDetail(
      "/qz_pay/v1/identity_auth",
      () => null,
      ({ code, msg }) => resolve(code === 0 ? undefined : msg),
      { params, onFailure: resolve },
    );
  });
}

export function getIDCertAuthInfo(callbacks: {
  onSuccess: (info: CertAuthInfo) => void;
  onFailure: (message: string) => void;
}): void {
  const ask = (retries: number) => {
    const onFailure = (message: string) => {
      if (retries < mostRetries) ask(retries + 1);
      else callbacks.onFailure(message);
    };
    void advancedGet("/qz_pay/v1/cert_auth_status", readCertAuthInfo, callbacks.onSuccess, {
      onFailure,
    });
  };
  ask(0);
}
