/*
 * Checks the badge for a new title and the cards that explain the titles, by way of the pictures
 * on the page and the events sent to the log channel. Each test starts its phone and home page
 * anew with level 0. The functions that show a dialog return promises that settle on closing, so
 * tests keep the promise, act on the page and await it last.
 */
import { afterEach, beforeEach, expect, test } from "vitest";
import { applogChannel } from "@/channels/applog";
import { showEnglishLevelBadge } from "@/chat/component/topic/english_level_badge";
import { showEnglishLevelCards } from "@/chat/component/topic/english_level_cards";
import { englishLevelState } from "@/chat/component/topic/english_level_services";
import { currentCall } from "@/chat/manager/current_call";
import { VideoChatState } from "@/chat/model/video_chat_state";
import { signIn } from "@/common/testing_learner";
import { homeKey } from "@/common/util/home_key";
import { buttonOf, showHome } from "@/main/testing_home";
import type { TestApp } from "@/toolkit/testing";
import { drag, lift, tapAt } from "@/toolkit/testing_touch";
import { wait } from "@/toolkit/timer";
import { type Phone, startPhone } from "../../../../demo/phone/phone";

let phone: Phone;
let app: TestApp;

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  app = await showHome();
  // The level lives in a shared module state and would otherwise carry over from the test before.
  englishLevelState.userEnglishLevel = 0;
});

afterEach(async () => {
  // Closes whatever a test has left open, one route at a time, with a pause for each to go.
  while (app.navigator.pop()) await wait(0);
});

/**
 * Collects the parsed details of the log calls with this event name. Where the result is matched
 * against a list of one, a second event of that name fails the test too, since toMatchObject
 * compares the lengths of arrays.
 */
function events(name: string): Record<string, unknown>[] {
  return phone.calls
    .filter(({ channel }) => channel === applogChannel.name)
    .map(({ args }) => args as { event: string; extJsonStr: string })
    .filter(({ event }) => event === name)
    .map(({ extJsonStr }) => JSON.parse(extJsonStr) as Record<string, unknown>);
}

const dialogs = () => app.screen.querySelectorAll(".route.dialog").length;

/** The title of the card that bears a picture. */
function cardWith(picture: string): string | undefined {
  const image = app.screen.querySelector(`img[src*="${picture}"]`);
  // Goes up from the picture to its card and down to the first text in it. Without such a picture
  // the result is undefined, which the tests use for no card.
  return image?.closest(".fill")?.querySelector(".text")?.textContent ?? undefined;
}

/**
 * The card in front is told by its light, the learner's own by its tag, and the two need not be
 * the same.
 */
const glowing = () => cardWith("light_m");
const mine = () => cardWith("my_title");

// Badges exist for the whole levels 1 to 6, so these are a missing level, one on either side of
// the range and a fraction. None may change the stored level, send an event or open a dialog.
test.each([null, undefined, 0, 7, 2.5])("there is no badge for the level %s", async (level) => {
  await showEnglishLevelBadge({ context: homeKey.context, level });
  expect([englishLevelState.userEnglishLevel, events("get_title"), dialogs()]).toEqual([0, [], 0]);
});

test("the first title is noted without a badge", async () => {
  await showEnglishLevelBadge({ context: homeKey.context, level: 1 });
  expect(englishLevelState.userEnglishLevel).toBe(1);
  expect(events("get_title")).toMatchObject([{ title_name: "萌新" }]);
  expect(dialogs()).toBe(0);
});

test("a badge shows the pictures of its level, opens the rules over itself and closes", async () => {
  const closed = showEnglishLevelBadge({ context: homeKey.context, level: 6 });
  const pictures = () =>
    [...app.screen.querySelectorAll("svg image")].map((image) =>
      image.getAttribute("href")?.split("/").at(-1),
    );
  // Reduced to a sorted set, because neither the order of the pictures nor how often one is drawn
  // matters here.
  await expect.poll(() => [...new Set(pictures())].sort()).toEqual(["badge_6.svg", "light_6.svg"]);
  expect(app.screen.textContent).toMatch(/王者- \d{4}\.\d\d\.\d\d 获得新头衔 -/);

  buttonOf(app.screen, "查看规则").click();
  await expect.poll(mine).toBe("王者");
  expect(events("enter_user_class")).toMatchObject([{ enter_from: "mine" }]);
  expect(app.screen.textContent).not.toContain("去闪聊");
  buttonOf(app.screen, "关闭").click();
  // The rules lay over the badge, so the first closing leaves one dialog and the second settles
  // the promise.
  await expect.poll(dialogs).toBe(1);
  buttonOf(app.screen, "关闭").click();
  await closed;
});

// Without an index the cards open on the learner's level, or on the first card at level 0. An
// index counts from 0 and wins over the level: 4 opens the fifth card while the tag stays on the
// fourth. An index of 9 ends on the last card.
test.each([
  { level: 0, initIndex: undefined, opened: "萌新", tagged: undefined },
  { level: 3, initIndex: undefined, opened: "进阶", tagged: "进阶" },
  { level: 4, initIndex: 4, opened: "高手", tagged: "优秀" },
  { level: 0, initIndex: 9, opened: "王者", tagged: undefined },
])("at level $level the cards open on $opened", async ({ level, initIndex, opened, tagged }) => {
  englishLevelState.userEnglishLevel = level;
  void showEnglishLevelCards({ initIndex, enterFrom: "detail_page" });
  await expect.poll(glowing).toBe(opened);
  expect(mine()).toBe(tagged);
  expect(events("enter_user_class")).toMatchObject([{ enter_from: "detail_page" }]);
});

test("the glow stays while a finger drags and moves once the next card has settled", async () => {
  void showEnglishLevelCards();
  await wait(300);
  // The finger stays down after moving 150 to the left, so the cards have moved but not settled.
  await drag([300, 400], [150, 400], { hold: true });
  expect(glowing()).toBe("萌新");
  await lift();
  await expect.poll(glowing).toBe("小白");
});

test("a tap beside the cards closes them, a tap on them does not", async () => {
  const closed = showEnglishLevelCards();
  await wait(300);
  await tapAt([195, 400]);
  // This point near the left edge still counts as on the cards, unlike the one above them at a
  // height of 100.
  await tapAt([20, 400]);
  // Leaves time for a closing to show, as the count would still be 1 right after the tap.
  await wait(300);
  expect(dialogs()).toBe(1);
  await tapAt([195, 100]);
  await closed;
});

test("the button closes the cards and looks for a partner", async () => {
  await signIn();
  const closed = showEnglishLevelCards();
  await wait(300);
  buttonOf(app.screen, "去闪聊").click();
  await closed;
  // The call comes into being only after the cards have closed, so its state is polled and may be
  // undefined at first.
  await expect.poll(() => currentCall.value?.chatState).toBe(VideoChatState.lookingFor);
  await expect.poll(dialogs).toBe(0);
});
