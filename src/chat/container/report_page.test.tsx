import { expect, test, vi } from "vitest";
import { openPage } from "@/common/util/push_page_route";
import { FriendManager } from "@/im/manager/friend_manager";
import { buttonOf, showHome } from "@/main/testing_home";
import { pages } from "@/pages";
import { startPhone } from "../../../demo/phone/phone";

test("a report that has failed is still there, and is sent once by an impatient learner", async () => {
  const phone = await startPhone({ frame: false });
  await phone.reset();
  const { screen, navigator } = await showHome();
  const block = vi.spyOn(FriendManager.instance, "blockFriend").mockResolvedValue(true);
  const reports: unknown[] = [];
  const replies = [{ status: 500, body: {} }, { body: { code: 0, data: {} } }];
  phone.respond("POST /qz_user/v1/report", ({ body }) => {
    reports.push(body);
    return replies[reports.length - 1]!;
  });
  const props = { uid: "10016", roomId: "5", enterFrom: "video_chat" };
  void openPage(pages.ReportPage(props));
  const reason = () => screen.querySelectorAll<HTMLElement>("[role=radio]")[1];
  await expect.poll(() => reason()?.textContent).toBe("辱骂谩骂");
  reason()?.click();
  const submit = () => buttonOf(screen, "提交").click();
  submit();
  await expect.poll(() => screen.textContent).toContain("网络错误，请重试");
  expect(block).not.toHaveBeenCalled();
  submit();
  submit();
  await expect.poll(() => navigator.routes.length).toBe(1);
  expect(reports).toHaveLength(2);
  expect(reports[1]).toMatchObject({ reason: ["辱骂谩骂"], room_id: "5", report_type: 1 });
  expect(block.mock.calls).toEqual([["10016"]]);
});
