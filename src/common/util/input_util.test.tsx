/*
 * Types into a real field to see the formatter at work. The full stop matches the pattern too, yet
 * it stays until an emoji comes; then both go from the text before the cursor, leaving "好" and the
 * cursor at 1.
 */
import { expect, test } from "vitest";
import { blacklistingTextInputFormatter } from "@/common/util/input_util";
import { ViewKey } from "@/toolkit/state";
import { showApp } from "@/toolkit/testing";
import { TextField } from "@/toolkit/text_field";

test("emoji go with the signs beside them, and what stands after the cursor stays", async () => {
  const key = new ViewKey<TextField>();
  const formatter = blacklistingTextInputFormatter(
    /[\u2000-\u3300]|[\ud83c-\ud83e][\ud000-\udfff]/g,
  );
  const { screen } = await showApp(
    <TextField viewKey={key} initialText="后。" formatter={formatter} />,
  );
  key.state?.focus();
  key.state?.select(0);
  key.state?.insert("好。");
  expect(key.state?.text).toBe("好。后。");
  key.state?.insert("😀");
  expect(key.state?.text).toBe("好后。");
  expect(screen.querySelector("input")?.selectionStart).toBe(1);
});
