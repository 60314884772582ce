import type { LocationRoutes } from "@/channels/service/location";
import { success } from "./envelope";
import { serve } from "./serve";

/** The service is open everywhere. */
export const location = serve<LocationRoutes>({
  "GET /qz_user/v1/valid_location": (context) => success(context, { valid: true }),
});
