import { beforeAll, expect, test } from "vitest";
import { CustomizedBottomSheet, QZBottomSheet } from "@/common/component/qz_bottom_sheet";
import { PopupRoute } from "@/toolkit/route";
import { nextFrame, showApp } from "@/toolkit/testing";
import { startPhone } from "../../../demo/phone/phone";

beforeAll(() => startPhone({ frame: false }));

async function showSheet(sheet: React.ReactNode) {
  const { navigator, screen } = await showApp("home");
  const closed = navigator.push(new PopupRoute({ builder: () => sheet }));
  await nextFrame();
  const tap = (text: string) => {
    const buttons = screen.querySelectorAll<HTMLElement>("[role=button]");
    [...buttons].find((each) => each.textContent === text)?.click();
  };
  return { navigator, closed, tap };
}

test("an action runs once its sheet has closed", async () => {
  const routes: number[] = [];
  const items = [
    { text: "拍照", onTap: () => routes.push(navigator.routes.length) },
    { text: "删除", onTap: () => routes.push(0) },
  ];
  const { navigator, closed, tap } = await showSheet(<QZBottomSheet items={items} />);
  tap("拍照");
  expect(routes).toEqual([1]);
  expect(await closed).toBeUndefined();
});

test("a list of options answers the index of the chosen one", async () => {
  const { closed, tap } = await showSheet(<CustomizedBottomSheet options={["重新挑战", "退出"]} />);
  tap("退出");
  expect(await closed).toBe(1);
});
