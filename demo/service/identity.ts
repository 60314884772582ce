/*
 * Keeps one name and identity code per account and tells whether an account has handed them in.
 * The POST handler checks the shape of the code and stores both under the account's id; the GET
 * handler reads that row back.
 */
import type { IdentityRoutes } from "@/channels/service/identity";
import { accountOf } from "./accounts";
import { failure, notSignedIn, success } from "./envelope";
import { serve } from "./serve";
import { Table } from "./store";

interface Identity {
  /** The account's. */
  readonly id: string;
  name: string;
  code: string;
}

const identities = new Table<Identity>("identities", () => []);

/** The learners who have shown who they are. */
export const identity = serve<IdentityRoutes>({
  "POST /qz_pay/v1/identity_auth": async (context) => {
    const account = accountOf(context);
    if (!account) return notSignedIn(context);
    const { identity_code: code = "", identity_name: name = "" } =
      await context.req.parseBody<Record<string, string>>();
    // Accepts 15 digits, or 17 digits followed by a digit or an X in either case.
    if (!/^(\d{15}|\d{17}[\dXx])$/.test(code))
      return failure(context, 1002, "身份证号有误，请检查");
    identities.put({ id: account.id, name, code });
    return success(context, {});
  },
  "GET /qz_pay/v1/cert_auth_status": (context) => {
    const found = identities.get(accountOf(context)?.id ?? "");
    if (!found) return success(context, { status: 0 });
    const code = found.code.replace(/^(.)(.*)(.)$/, (_, first, middle, last) => {
      // A code of 18 characters keeps its first and last one, with 16 stars between.
      return first + "*".repeat(middle.length) + last;
    });
    return success(context, { status: 1, identity_name: found.name, identity_code: code });
  },
});
