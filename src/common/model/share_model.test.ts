/*
 * Checks that copyWith replaces a model's content but not its picture, and what toMap makes of it.
 */
import { expect, test } from "vitest";
import { ShareModel } from "@/common/model/share_model";
import { ShareType } from "@/common/model/share_type";

test("a panel's model takes over what the service offers and keeps its own picture", () => {
  const model = new ShareModel({ title: "old", imgUrl: "https://x/own.png" });
  // The service sends no title, and that too is taken over: "old" gives way to undefined, which
  // toMap turns into null.
  model.copyWith(ShareModel.fromJson({ share_url: "https://x/?a=1", subtitle: "看这里" }));
  expect(model.toMap(ShareType.wx_timeline)).toEqual({
    title: null,
    description: "看这里",
    targetUrl: "https://x/?a=1&platform=wechat_moment",
    imgUrl: "https://x/own.png",
    shareType: 0,
    path: null,
  });
});
