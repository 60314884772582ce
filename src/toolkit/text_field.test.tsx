import { expect, onTestFinished, test } from "vitest";
import { cdp } from "vitest/browser";
import { Box } from "@/toolkit/layout";
import { PopupRoute } from "@/toolkit/route";
import { setScreenState } from "@/toolkit/screen";
import { ScrollView } from "@/toolkit/scroll_view";
import { ViewKey } from "@/toolkit/state";
import { showApp } from "@/toolkit/testing";
import { TextField } from "@/toolkit/text_field";
import { wait } from "@/toolkit/timer";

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

test("a full field takes no more, wherever it is typed", async () => {
  const key = new ViewKey<TextField>();
  await showApp(<TextField viewKey={key} maxLength={4} initialText="1234" />);
  key.state?.focus();
  key.state?.select(2);
  await send("Input.insertText", { text: "9" });
  expect(key.state?.text).toBe("1234");
  key.state?.select(1, 3);
  await send("Input.insertText", { text: "567" });
  expect(key.state?.text).toBe("1564");
});

const padding = { top: 0, right: 0, bottom: 0, left: 0 };
const setKeyboard = (keyboardHeight: number) =>
  setScreenState({ padding, keyboardHeight, textScale: 1, accessibleNavigation: false });

test("the field that is typed in stands above the keyboard, also when it grows", async () => {
  const key = new ViewKey<TextField>();
  const { screen } = await showApp(
    <ScrollView height="100%">
      <Box height={800} />
      <TextField viewKey={key} maxLines={10} />
    </ScrollView>,
  );
  onTestFinished(() => setKeyboard(0));
  key.state?.focus();
  setKeyboard(300);
  const field = screen.querySelector("textarea")!;
  const bottom = () => field.getBoundingClientRect().bottom;
  await expect.poll(bottom).toBeLessThan(844 - 300 - 10);
  key.state!.text = "one\ntwo\nthree";
  expect(field.clientHeight).toBeGreaterThan(50);
  await expect.poll(bottom).toBeLessThan(844 - 300 - 10);
  await wait(600);
  const rest = bottom();
  key.state!.insert("!");
  expect(bottom()).toBe(rest);
  key.state?.blur();
  expect(screen.querySelector(".scroll-view")?.scrollHeight).toBeLessThan(900);
});

test("a list that rises with a field stands at its top, with and without a keyboard", async () => {
  const { navigator, screen } = await showApp(null);
  onTestFinished(() => setKeyboard(0));
  const builder = () => (
    <ScrollView width={390} height={844}>
      <Box height={200} />
      <TextField autofocus />
      <Box height={500} />
    </ScrollView>
  );
  for (const keyboardHeight of [0, 300]) {
    setKeyboard(keyboardHeight);
    const route = new PopupRoute({ builder });
    void navigator.push(route);
    await expect.poll(() => route.animation.status).toBe("completed");
    await wait(500);
    const [list] = screen.querySelectorAll(".scroll-view");
    expect(list?.scrollTop).toBe(0);
    expect(list?.scrollHeight).toBeLessThan(844 + keyboardHeight + 50);
    route.close();
    await expect.poll(() => list?.isConnected).toBe(false);
  }
});

test("a long text shows whole from the start", async () => {
  const text = "one\ntwo\nthree";
  const { screen } = await showApp(<TextField initialText={text} maxLines={10} />);
  const field = screen.querySelector("textarea");
  expect(field?.clientHeight).toBe(field?.scrollHeight);
});

test("a field grows up to its most lines", async () => {
  const { screen } = await showApp(
    <TextField initialText={"1\n2\n3\n4\n5"} size={20} lineHeight={1.5} maxLines={3} />,
  );
  expect(screen.querySelector("textarea")?.clientHeight).toBe(90);
});
