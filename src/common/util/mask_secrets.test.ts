/*
 * Checks the masking of secrets in finished texts, and in values that are masked before they
 * become text.
 */
import { expect, test } from "vitest";
import { maskSecrets, safeTextOf } from "@/common/util/mask_secrets";

// Each row is a text and its masked form. The quoted rows show that a value ends at a quote with
// as many backslashes as the one that opened it, so the comma in `b,c` does not cut it short. The
// long id stays, as a phone number has to stand between word boundaries.
test.each([
  [
    "{identity_name: 王 小明, identity_code: 11010519491231002X, scene: 1}",
    "{identity_name: ***, identity_code: ***, scene: 1}",
  ],
  ["https://x/y?redeem_code=AB12&type=1", "https://x/y?redeem_code=***&type=1"],
  [
    '{"code":0,"data":{"token":"abc","phone":"13812345678"}}',
    '{"code":0,"data":{"token":***,"phone":***}}',
  ],
  [
    String.raw`{"live_core_params":"{\"ChannelId\":\"r1\",\"Token\":\"abc\",\"UserId\":\"7\"}"}`,
    String.raw`{"live_core_params":"{\"ChannelId\":\"r1\",\"Token\":***,\"UserId\":\"7\"}"}`,
  ],
  [String.raw`{"Token":"a\"b,c","UserId":"7"}`, '{"Token":***,"UserId":"7"}'],
  [
    String.raw`{"live_core_params":"{\"Token\":\"a\\\"b,c\",\"UserId\":\"7\"}"}`,
    String.raw`{"live_core_params":"{\"Token\":***,\"UserId\":\"7\"}"}`,
  ],
  ['{"token":"","msg":"x"}', '{"token":***,"msg":"x"}'],
  ["call 13812345678", "call 138****5678"],
  ["call +8613812345678", "call +86138****5678"],
  [
    "{feed_id: 6912345678901234567, invitation: x}",
    "{feed_id: 6912345678901234567, invitation: x}",
  ],
])("%s", (text, masked) => {
  expect(maskSecrets(text)).toBe(masked);
});

test("a secret in a map is gone as a whole, whatever signs it holds", () => {
  // In the finished text the unquoted name would seem to end at its first comma and leave the rest
  // readable, so `safeTextOf` replaces it while it is still a value.
  const reply = { list: [{ identity_name: "Li, Ming & Co}", scene: 1 }], token: null };
  expect(safeTextOf(reply)).toBe("{list: [{identity_name: ***, scene: 1}], token: ***}");
});
