import { beforeEach, expect, test } from "vitest";
import { shareChannel } from "@/channels/share";
import { CommonShareListWidget } from "@/common/component/common_share_list_widget";
import { type ShareItem, shareItems, ShareModel } from "@/common/model/share_model";
import { ShareResult } from "@/common/model/share_type";
import { showPopup } from "@/common/util/dialog_queue";
import { homeKey } from "@/common/util/home_key";
import { buttonOf, showHome } from "@/main/testing_home";
import { Completer } from "@/toolkit/completer";
import { platform } from "@/toolkit/platform";
import { nextFrame } from "@/toolkit/testing";
import { wait } from "@/toolkit/timer";
import { type Phone, startPhone } from "../../../demo/phone/phone";

let phone: Phone;
let screen: HTMLElement;
let results: string[];

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  ({ screen } = await showHome());
  results = [];
});

/** A panel with the row, over another panel. */
async function showRow(
  fetch: () => Promise<ShareModel | null>,
  { isHeard = true } = {},
): Promise<void> {
  const { context } = homeKey;
  const hear = (item: ShareItem, result: ShareResult) =>
    void results.push(`${item.platform} ${ShareResult[result]}`);
  const row = (
    <CommonShareListWidget
      shareItems={[...shareItems.values()]}
      shareModelFetcher={fetch}
      onShareResult={isHeard ? hear : undefined}
    />
  );
  void showPopup({ context, barrier: false, builder: () => "panel below" });
  void showPopup({ context, barrier: false, builder: () => row });
  await nextFrame();
}

const row = () => screen.querySelector('[aria-label="微信好友"]');
const shares = () => phone.calls.filter(({ method }) => method === "share");
const model = new ShareModel({ targetUrl: "https://a.example/?b=1" });

test("the first tap waits for the content, which is asked for again, and closes only its panel", async () => {
  const third = new Completer<ShareModel | null>();
  const answers = [Promise.resolve(null), Promise.reject(new Error("lost")), third.promise];
  answers[1]?.catch(() => {});
  await showRow(() => answers.shift() ?? Promise.resolve(null));
  buttonOf(screen, "微信好友").click();
  buttonOf(screen, "QQ好友").click();
  await wait(30);
  expect(shares()).toHaveLength(0);

  third.complete(model);
  await expect.poll(row).toBeNull();
  expect(results).toEqual(["wechat success"]);
  expect(shares()).toHaveLength(1);
  expect(screen.textContent).toContain("panel below");
});

test("something is shared also where nobody wants to hear of it", async () => {
  await showRow(async () => model, { isHeard: false });
  buttonOf(screen, "微信好友").click();
  await expect.poll(shares).toHaveLength(1);
});

test("whoever comes back from an app that has not answered can share again", async () => {
  await platform.start(async () => false);
  phone.answer(shareChannel.name, "share", () => new Promise(() => {}));
  await showRow(async () => model);
  buttonOf(screen, "微信好友").click();
  await expect.poll(shares).toHaveLength(1);
  phone.lifecycle("paused");
  phone.lifecycle("resumed");
  const tapAgain = () => {
    buttonOf(screen, "QQ好友").click();
    return shares();
  };
  await expect.poll(tapAgain).toHaveLength(2);
});

test("content that failed for want of a network comes with the network", async () => {
  let content: ShareModel | null = null;
  let attempts = 0;
  await showRow(async () => {
    attempts++;
    return content;
  });
  await expect.poll(() => attempts).toBe(3);
  content = model;
  phone.network("wifi");
  await expect.poll(() => attempts).toBe(4);
  buttonOf(screen, "微信好友").click();
  await expect.poll(() => results).toEqual(["wechat success"]);
});

test("without content a tap says so, and the next one asks for it again", async () => {
  let content: ShareModel | null = null;
  await showRow(async () => content);
  buttonOf(screen, "朋友圈").click();
  await expect.poll(() => results).toEqual(["wechat_moment linkFail"]);
  expect(screen.textContent).toContain("分享链接获取失败，请重试");
  expect([shares().length, row()]).toEqual([0, expect.anything()]);

  content = model;
  buttonOf(screen, "朋友圈").click();
  await expect.poll(() => results.at(-1)).toBe("wechat_moment success");
});

test("a tap whose panel has gone shares nothing, and a host's error is a failure", async () => {
  const late = new Completer<ShareModel | null>();
  await showRow(() => late.promise);
  buttonOf(screen, "微信好友").click();
  homeKey.context?.navigator.pop();
  await expect.poll(row).toBeNull();
  late.complete(model);
  await wait(30);
  expect([shares().length, results.length]).toEqual([0, 0]);

  phone.answer(shareChannel.name, "share", () => {
    throw new Error("broken");
  });
  await showRow(async () => model);
  buttonOf(screen, "微信好友").click();
  await expect.poll(() => results).toEqual(["wechat failed"]);
  expect(row()).not.toBeNull();
});
