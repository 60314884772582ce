/*
 * Taps the heart for several starting states and checks the new count as well as the request that
 * follows. The rows cover a step down, a step up, the floor at zero and a film without a count.
 */
import { expect, test } from "vitest";
import { buttonOf } from "@/main/testing_home";
import { showApp } from "@/toolkit/testing";
import { FavoriteShareWidget } from "@/word/component/favorite_share_widget";
import { VideoFeed } from "@/word/model/video_feed";
import { startPhone } from "../../../demo/phone/phone";

test.each([
  [{ diggCount: 5, liked: true }, "4"],
  [{ diggCount: 5, liked: false }, "6"],
  [{ diggCount: 0, liked: true }, "0"],
  [{ liked: false }, "1"],
])("a tap on the heart of a film with %j shows %s likes at once", async (state, count) => {
  const phone = await startPhone({ frame: false });
  await phone.reset();
  // The `videoId` is needed, since without one the widget sets the count to 0.
  const feed = Object.assign(new VideoFeed(), { gid: "7", videoId: "film", ...state });
  const { screen } = await showApp(<FavoriteShareWidget feed={feed} bookId={12} />);
  buttonOf(screen, state.liked ? "取消点赞" : "点赞").click();
  // The line break ties the number to the end of its line.
  await expect.poll(() => screen.innerText).toContain(`${count}\n`);
  const path = `/ugc/video/v1/digg/${state.liked ? "cancel" : "digg"}/`;
  await expect.poll(() => phone.requests.some((request) => request.path === path)).toBe(true);
});
