/*
 * Opens two red packets in a dialog and checks which card can be tapped at each stage, and that
 * the dialog closes by itself at the end.
 */
import { expect, test } from "vitest";
import { BonusWidget } from "@/common/component/bonus_widget";
import { RedPacket } from "@/common/model/red_packet";
import { showCommonDialog } from "@/common/util/dialog_queue";
import { homeKey } from "@/common/util/home_key";
import { showHome } from "@/main/testing_home";
import { startPhone } from "../../../demo/phone/phone";

class Packet extends RedPacket {
  closedLines = { title: "拆开看看" };
  openedLines = { title: "明天继续" };
}

test("the first two packets are opened one after the other, and then their dialog closes", async () => {
  await startPhone({ frame: false });
  const { screen } = await showHome();
  const log: unknown[] = [];
  // One more than is shown, so the third must not get a button.
  const packets = [
    new Packet({ type: 1, amount: 5 }),
    new Packet({ type: 3 }),
    new Packet({ type: 3 }),
  ];
  const child = (
    <BonusWidget
      inDialog
      redPackets={packets}
      onClickRedPacket={(index) => log.push(index)}
      onAnimationCompleted={() => log.push("completed")}
    />
  );
  const closed = showCommonDialog({ context: homeKey.context, child });
  const buttons = () => screen.querySelectorAll<HTMLElement>('[aria-label="拆红包"]');

  const isOutOfReach = (button: HTMLElement) => button.closest("[inert]") !== null;
  // The back card comes first in the document, so button 1 belongs to packet 0, which lies in
  // front.
  await expect.poll(() => [...buttons()].map(isOutOfReach)).toEqual([true, false]);
  buttons()[1]?.click();
  await expect.poll(() => screen.textContent).toContain("明天继续");
  expect(screen.textContent).toContain("¥0.05已存入奖学金");
  // The first one has made room once it takes no more taps.
  const passive = () => [...screen.querySelectorAll("[inert]")].map((view) => view.textContent);
  await expect.poll(passive).toContainEqual(expect.stringContaining("¥0.05"));

  // The opened card has lost its button, and the one that is left belongs to the second packet.
  expect([...buttons()].map(isOutOfReach)).toEqual([false]);
  buttons()[0]?.click();
  await closed;
  // In a dialog the end is marked by closing the route, so "completed" is not logged.
  expect(log).toEqual([0, 1]);
}, 15_000);
