/*
 * Runs the sideways share panel against a simulated phone whose network and share channel the
 * tests control. `showPanel` mounts it and returns handles to show it, to see whether it is open
 * and to watch its callback. The tests then follow a tap through failed content, a failing share
 * and a panel that closes too early.
 */
import { expect, test, vi } from "vitest";
import { shareChannel } from "@/channels/share";
import { LandscapeShareDialog } from "@/common/component/landscape_share_dialog";
import { CourseDetail } from "@/common/model/course_detail";
import { buttonOf, showHome } from "@/main/testing_home";
import { ViewKey } from "@/toolkit/state";
import { showApp } from "@/toolkit/testing";
import { wait } from "@/toolkit/timer";
import { startPhone } from "../../../demo/phone/phone";

async function showPanel() {
  const key = new ViewKey<LandscapeShareDialog>();
  const courseDetail = CourseDetail.fromJson({ course: { id: "1" }, lessons: [] });
  if (!courseDetail) throw new Error("There is no course");
  const callback = vi.fn<() => void>();
  const panel = (
    <LandscapeShareDialog {...{ viewKey: key, lessonID: "1", courseDetail, callback }} />
  );
  const { screen } = await showApp(panel);
  const setVisible = (isVisible: boolean) => key.state?.setVisible(isVisible);
  // The panel stays in the document while hidden, so being open is read from the absence of
  // `inert`.
  const isOpen = () => screen.querySelector(".landscape-share:not([inert])") !== null;
  return { screen, callback, setVisible, isOpen };
}

test("the panel hides after a share, even a broken one, but stays when there is no content", async () => {
  const phone = await startPhone({ frame: false });
  await showHome();
  // Cut before the panel is mounted, so that its fetch ahead fails too and the tap has to ask
  // again.
  phone.network("none");
  const { screen, callback, setVisible, isOpen } = await showPanel();
  expect(isOpen()).toBe(false);
  setVisible(true);
  await expect.poll(isOpen).toBe(true);
  buttonOf(screen, "微信好友").click();
  await expect.poll(() => document.body.textContent).toContain("分享链接获取失败");
  expect(isOpen()).toBe(true);
  expect(callback).not.toHaveBeenCalled();

  phone.network("wifi");
  phone.answer(shareChannel.name, "share", () => {
    throw new Error("broken");
  });
  // Taps anew at each poll, since one tap may come while the content is still on its way. The
  // state is read right after the click, so the closing shows at a later poll.
  const tapAgain = () => {
    buttonOf(screen, "微信好友").click();
    return isOpen();
  };
  await expect.poll(tapAgain).toBe(false);
  expect(callback).toHaveBeenCalledOnce();
});

test("a tap that waits for the content ends with its panel", async () => {
  const phone = await startPhone({ frame: false });
  const release = phone.hold("GET /qz_course/v3/share_url");
  const { screen, setVisible } = await showPanel();
  setVisible(true);
  buttonOf(screen, "微信好友").click();
  // Showing made the turn 1, which the tap has noted. Hiding and showing again make it 3, so the
  // held reply finds another turn and shares nothing, although the panel is open.
  setVisible(false);
  setVisible(true);
  release();
  // That nothing happens cannot be polled for, so the reply gets 100 ms to do harm.
  await wait(100);
  expect(phone.calls.filter(({ channel }) => channel === shareChannel.name)).toEqual([]);
});
