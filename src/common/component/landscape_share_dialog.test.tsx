import { expect, test } from "vitest";
import { shareChannel } from "@/channels/share";
import { LandscapeShareDialog } from "@/common/component/landscape_share_dialog";
import { CourseDetail } from "@/common/model/course_detail";
import { buttonOf, showHome } from "@/main/testing_home";
import { ViewKey } from "@/toolkit/state";
import { showApp } from "@/toolkit/testing";
import { startPhone } from "../../../demo/phone/phone";

test("the panel hides after a share, even a broken one, but stays when there is no content", async () => {
  const phone = await startPhone({ frame: false });
  await showHome();
  phone.network("none");
  const key = new ViewKey<LandscapeShareDialog>();
  const courseDetail = CourseDetail.fromJson({ course: { id: "1" }, lessons: [] });
  if (!courseDetail) throw new Error("There is no course");
  let hidden = 0;
  const { screen } = await showApp(
    <LandscapeShareDialog
      viewKey={key}
      lessonID="1"
      courseDetail={courseDetail}
      callback={() => hidden++}
    />,
  );
  const isOpen = () => screen.querySelector(".landscape-share > .fill") !== null;
  key.state?.setVisible(true);
  await expect.poll(isOpen).toBe(true);
  buttonOf(screen, "微信好友").click();
  await expect.poll(() => document.body.textContent).toContain("分享链接获取失败");
  expect([isOpen(), hidden]).toEqual([true, 0]);

  phone.network("wifi");
  phone.answer(shareChannel.name, "share", () => {
    throw new Error("broken");
  });
  buttonOf(screen, "微信好友").click();
  await expect.poll(isOpen).toBe(false);
  expect(hidden).toBe(1);
});
