/*
 * Opens the page of owned courses against a simulated phone, once with the network cut and once
 * with incomplete data, and checks which courses appear.
 */
import { expect, test } from "vitest";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { signIn } from "@/common/testing_learner";
import { openPage } from "@/common/util/push_page_route";
import { showHome } from "@/main/testing_home";
import { pages } from "@/pages";
import { startPhone } from "../../../demo/phone/phone";

test("the courses that are known are there also without a network", async () => {
  const phone = await startPhone({ frame: false });
  await phone.reset();
  const { screen } = await showHome();
  const account = UserAccountManager.instance;
  await signIn();
  // The courses must have arrived before the network is cut, or there would be nothing known to
  // show.
  await expect.poll(() => account.user?.boughtCourses?.length).toBe(2);

  phone.network("none");
  const asked = () => phone.requests.filter(({ path }) => path === "/qz_user/v1/bought_course");
  // Signing in has asked for the courses already, so only the difference counts: the page asks
  // exactly once more.
  const before = asked().length;
  void openPage(pages.PurchasedCoursePage({}));
  await expect.poll(() => asked().length).toBe(before + 1);
  // A string stands for a failed request. The course must still be on the screen after it.
  expect(await account.getUserBoughtCourses()).toBeTypeOf("string");
  expect(screen.textContent).toContain("旅行口语");
});

test("a course without an id or a name is left out", async () => {
  const phone = await startPhone({ frame: false });
  await phone.reset();
  const { screen } = await showHome();
  await signIn();
  const courses = [{ id: "13", name: "职场第一句" }, { id: "14" }, { name: "nameless" }];
  // Four entries: a complete course, one without a name, one without an id, and one with no course
  // at all. Only the first may become a card.
  const info = [...courses.map((course) => ({ course })), { id: "15" }];
  phone.respond("GET /qz_user/v1/bought_course", { body: { code: 0, data: { info } } });
  void openPage(pages.PurchasedCoursePage({}), { mayRepeat: true });
  await expect.poll(() => screen.textContent).toContain("职场第一句");
  // The text occurs once on a card, so the number of matches is the number of cards.
  const cards = () => screen.textContent?.match(/节课/g);
  await expect.poll(cards).toHaveLength(1);
});
