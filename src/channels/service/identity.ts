/** Who withdraws money has to say who she is. */
export interface IdentityRoutes {
  /** The number of her identity card, and her name. A refusal says why. */
  "POST /qz_pay/v1/identity_auth": { args: { identity_code: string; identity_name: string } };
  "GET /qz_pay/v1/cert_auth_status": {
    data: {
      /** 1: she has shown it. */
      status: number;
      identity_name?: string;
      /** Masked, but for its ends. */
      identity_code?: string;
    };
  };
}
