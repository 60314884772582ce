/*
 * Takes shared texts through the steps that the clipboard check uses: recognise the text, cut out
 * the short link, turn it into the long one and open its target. Invitations to a call end in a
 * recorder instead of a real call, and courses end in a dialog on the demo home view.
 */
import { beforeEach, expect, test } from "vitest";
import { currentRouteName } from "@/common/util/route_utils";
import { acceptVideoChatInvite } from "@/common/util/upper_services";
import {
  getShortUrlFromToken,
  gotoTargetPageWithToken,
  isShareToken,
  shortToLongUrl,
} from "@/main/manager/share_token";
import { buttonOf, showHome } from "@/main/testing_home";
import { type Phone, startPhone } from "../../../demo/phone/phone";

let phone: Phone;
const calls: unknown[] = [];

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  calls.length = 0;
  acceptVideoChatInvite.fill(async (args) => void calls.push(args));
});

test("a copied text leads to the call that it invites to", async () => {
  // The escaped part reads video_chat?topic_id=7&room_id=99&inviter=ab&channel=x, and these values
  // come back as topicId, roomId and encryptUserId below.
  const token =
    "打开【Mirelo英语】来聊 https://www.mirelo.example/s/video_chat%3Ftopic_id%3D7%26room_id%3D99%26inviter%3Dab%26channel%3Dx 复制";
  expect(isShareToken(token)).toBe(true);
  const longUrl = await shortToLongUrl(getShortUrlFromToken(token)!);
  expect(await gotoTargetPageWithToken(longUrl!)).toBe(true);
  expect(calls).toMatchObject([{ roomId: "99", encryptUserId: "ab", topicId: "7", scene: 3 }]);
  expect(getShortUrlFromToken("复制 https://x")).toBeNull();
});

// The first link even keeps its trailing space, and neither causes a request.
test.each([
  "https://www.mirelo.example/share/coursepage?course_id=12&from=share ",
  "https://elsewhere.example/s/coursepage",
])("a link that is no short one of the app's stands for itself: %s", async (link) => {
  expect(await shortToLongUrl(link)).toBe(link);
  expect(phone.requests).toEqual([]);
});

// In turn these lack the course_id, the from=share, and the topic_id and channel that the working
// links in this file carry.
test.each([
  "https://x/coursepage?from=a&x=1",
  "https://x/coursepage?course_id=12",
  "https://x/video_chat?room_id=99&inviter=ab",
])("a link without what it needs opens nothing: %s", async (link) => {
  expect(await gotoTargetPageWithToken(link)).toBe(false);
  expect(calls).toEqual([]);
});

test("a friend's course is offered, and opened for those who want it", async () => {
  const { screen } = await showHome();
  // Not awaited, because the test itself has to tap the dialog that this call opens.
  void gotoTargetPageWithToken("https://x/coursepage?course_id=12&from=share");
  await expect.poll(() => screen.textContent).toContain("给你分享了一个有趣的口语课程");
  buttonOf(screen, "查看详情").click();
  await expect.poll(currentRouteName).toBe("/CourseDetailPage");
});
