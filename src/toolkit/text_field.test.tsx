import { expect, test } from "vitest";
import { cdp } from "vitest/browser";
import { ViewKey } from "@/toolkit/state";
import { showApp } from "@/toolkit/testing";
import { TextField } from "@/toolkit/text_field";

const send = (method: string, params: object) =>
  (cdp() as unknown as { send(method: string, params: object): Promise<unknown> }).send(
    method,
    params,
  );

test("an input method works undisturbed, and its text is cleaned once it is done", async () => {
  const key = new ViewKey<TextField>();
  const changes: string[] = [];
  await showApp(
    <TextField
      viewKey={key}
      maxLength={3}
      formatter={(text) => text.replaceAll("x", "")}
      onChanged={(text) => changes.push(text)}
    />,
  );
  key.state?.focus();
  await send("Input.imeSetComposition", { text: "xian", selectionStart: 4, selectionEnd: 4 });
  expect(key.state?.text).toBe("xian");
  await send("Input.insertText", { text: "西安x" });
  await expect.poll(() => key.state?.text).toBe("西安");
  await send("Input.insertText", { text: "古城" });
  await expect.poll(() => key.state?.text).toBe("西安古");
  expect(changes.at(-1)).toBe("西安古");
  expect(changes.filter((text, index) => text === changes[index - 1])).toEqual([]);
});

test("a long text shows whole from the start", async () => {
  const text = "one\ntwo\nthree";
  const { screen } = await showApp(<TextField initialText={text} maxLines={10} />);
  const field = screen.querySelector("textarea");
  expect(field?.clientHeight).toBe(field?.scrollHeight);
});
