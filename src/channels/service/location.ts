export interface LocationRoutes {
  /** Whether the app can be used where the phone is. If not, it says why, and closes. */
  "GET /qz_user/v1/valid_location": {
    data: {
      valid: boolean;
      text?: string;
      /** The label of the only button. */
      buttons?: string;
    };
  };
}
