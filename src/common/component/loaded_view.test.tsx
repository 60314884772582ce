/*
 * Follows a view that fetches its own content through failure, emptiness, success and replies that
 * overtake each other. `showWords` gives it a `load` whose promises stay open until a test settles
 * them by number. The order of replies is thus in the test's hands, and the text on the screen
 * tells which state the view is in.
 */
import { expect, test } from "vitest";
import { LoadedView } from "@/common/component/loaded_view";
import { buttonOf } from "@/main/testing_home";
import { Completer } from "@/toolkit/completer";
import { Box, Column } from "@/toolkit/layout";
import { ViewKey } from "@/toolkit/state";
import { showApp } from "@/toolkit/testing";
import { startPhone } from "../../../demo/phone/phone";

async function showWords() {
  const phone = await startPhone({ frame: false });
  const key = new ViewKey<LoadedView<string[]>>();
  // One entry for each call of `load`, in order: request 0 is the one made on mounting.
  const replies: Completer<string[]>[] = [];
  const load = () => {
    const reply = new Completer<string[]>();
    replies.push(reply);
    return reply.promise;
  };
  const { screen } = await showApp(
    <Column height="100%">
      <Box height={44} />
      <LoadedView
        viewKey={key}
        load={load}
        build={(words) => <div className="words">{words.join(" ")}</div>}
      />
    </Column>,
  );
  const answer = (request: number, words: string[]) => replies[request]?.complete(words);
  const fail = (request: number) => replies[request]?.completeError("网络请求错误");
  const requests = () => replies.length;
  return { phone, key, screen, answer, fail, requests, text: () => screen.textContent };
}

test("a failed request can be tried again by a tap anywhere", async () => {
  const { screen, answer, fail, text } = await showWords();
  expect(screen.querySelector("[role=progressbar]")).not.toBeNull();
  fail(0);
  await expect.poll(text).toBe("网络不可用，点击屏幕重试");
  const retry = buttonOf(screen, "网络不可用，点击屏幕重试");
  // The box above takes 44 and the button all that is left, 800, so a tap anywhere below the bar
  // tries again.
  expect([retry.offsetWidth, retry.offsetHeight]).toEqual([390, 800]);
  retry.click();
  // The click reaches `load` without any wait between, so request 1 is already in the list and can
  // be answered at once.
  answer(1, []);
  await expect.poll(text).toContain("暂无数据");
  buttonOf(screen, "刷新试试").click();
  answer(2, ["sun", "moon"]);
  await expect.poll(text).toBe("sun moon");
});

test("what has failed loads by itself once there is a network", async () => {
  const { phone, screen, answer, fail, requests, text } = await showWords();
  fail(0);
  await expect.poll(text).toBe("网络不可用，点击屏幕重试");
  const retry = buttonOf(screen, "网络不可用，点击屏幕重试");
  phone.network("mobile");
  // The failed request and the one the new connection has set off.
  await expect.poll(requests).toBe(2);
  // A finger that is on its way to the button still finds it.
  expect(retry.isConnected).toBe(true);
  answer(1, ["sun"]);
  await expect.poll(text).toBe("sun");
});

test("what is shown outlasts a failed refresh and a late reply", async () => {
  const { key, answer, fail, text } = await showWords();
  // A second request while the first is still open. It raises the view's counter to 2, so the late
  // answer to request 0, which carries 1, is dropped.
  void key.state?.load();
  answer(1, ["new"]);
  await expect.poll(text).toBe("new");
  answer(0, ["old"]);
  const refresh = key.state?.load();
  fail(2);
  // Does not throw: the view catches the failure, and since it already shows a success it keeps
  // the words.
  await refresh;
  expect(text()).toBe("new");
});
