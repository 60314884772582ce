/*
 * Checks what a finish page keeps on its way through JSON text, and how two packets that come
 * together change each other's texts. The packets are real ones, so their own choice of titles is
 * covered too.
 */
import { expect, test } from "vitest";
import { RedPacketType } from "@/common/model/red_packet";
import { PlanFinishData } from "@/word/model/plan_finish_data";
import { PlanRedPacket } from "@/word/model/plan_red_packet";

test("a finish page that was stored comes back without what cannot be stored", () => {
  const data = new PlanFinishData({
    bookId: 12,
    buttonText: ["继续学习", "复习一下"],
    hasFinishAll: false,
    onButtonClick: () => {},
    redPackets: [new PlanRedPacket({}, 1)],
  });
  // times was not set, so it is stored as null and read back as 1, while days keeps the field's
  // default of 10.
  const stored = PlanFinishData.fromJsonString(data.toJsonString());
  expect(stored).toMatchObject({
    ...{ fromCache: true, bookId: 12, times: 1, days: 10, hasFinishAll: false },
    ...{ buttonText: ["继续学习", "复习一下"], onButtonClick: undefined, redPackets: undefined },
  });
  expect(() => PlanFinishData.fromJsonString("[]")).toThrow("no object");
});

test("an extra packet is announced only where none comes along", () => {
  const packet = (type: RedPacketType) => new PlanRedPacket({ type, extra_diff: 2 }, 12);
  const usual = packet(RedPacketType.wordLearning);
  const extra = packet(RedPacketType.wordReviewExtra);
  expect(usual.openedLines.title).toBe("再坚持2天会有额外红包");
  // The first call replaces the usual packet's opened lines; the second changes nothing, since its
  // partner is not extra.
  usual.updateWithRedPacket(extra);
  extra.updateWithRedPacket(usual);
  expect(usual.openedLines.title).toBe("完成计划，获得红包！");
  expect(extra.openedLines).toMatchObject({
    title: "坚持复习第12天",
    subtitle: "获得额外红包",
    titleFontSize: 20,
  });
});
