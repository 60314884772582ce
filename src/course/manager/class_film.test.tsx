import { expect, onTestFinished, test, vi } from "vitest";
import { videoPlayerChannel } from "@/channels/video_player";
import { ClassFilm } from "@/course/manager/class_film";
import { wait } from "@/toolkit/timer";
import { startPhone } from "../../../demo/phone/phone";

test("a film that broke off is played also when it was asked for again while it rested", async () => {
  const phone = await startPhone({ frame: false });
  const film = new ClassFilm();
  onTestFinished(() => film.dispose());
  film.play("lesson-hello", 0);
  await expect.poll(() => film.position).toBeGreaterThan(0);
  const [element] = phone.surfaces.textures.values();
  (element as HTMLVideoElement).src = "data:video/mp4,";
  await expect.poll(() => film.isLoading.value).toBe(true);
  film.setResting(true);
  film.play("lesson-hello", 3000);
  // By then it would have been fetched again.
  await wait(2500);
  film.setResting(false);
  await expect.poll(() => film.position).toBeGreaterThan(3000);
  expect(film.isLoading.value).toBe(false);
});

test("a film that was still on its way when a call came plays after it", async () => {
  const phone = await startPhone({ frame: false });
  const film = new ClassFilm();
  onTestFinished(() => film.dispose());
  const endCall = phone.answer(videoPlayerChannel.name, "playWithStartTime", null);
  film.play("lesson-hello", 0);
  film.setResting(true);
  const starts = () => phone.calls.filter(({ method }) => method === "playWithStartTime");
  await expect.poll(starts).toHaveLength(1);
  endCall();
  film.setResting(false);
  await expect.poll(() => film.position).toBeGreaterThan(0);
});

test("a film that was still on its way when a call came is not heard, though another is wanted by now", async () => {
  const phone = await startPhone({ frame: false });
  const film = new ClassFilm();
  onTestFinished(() => film.dispose());
  film.play("lesson-hello", 0);
  film.setResting(true);
  film.play("lesson-coffee", 0);
  const state = () => film.shown.value?.value.playbackState;
  await expect.poll(state).toBe("paused");
  const [element] = phone.surfaces.textures.values();
  expect((element as HTMLVideoElement).paused).toBe(true);
});

test("a film that is over stays so when its bar is drawn to the very end", async () => {
  await startPhone({ frame: false });
  const film = new ClassFilm();
  onTestFinished(() => film.dispose());
  const onComplete = vi.fn<() => void>();
  film.onComplete = onComplete;
  film.play("lesson-hello", 8000);
  await expect.poll(() => onComplete.mock.calls).toHaveLength(1);
  await expect.poll(() => film.shown.value?.value.playbackState).toBe("stopped");
  const { position } = film;
  film.play("lesson-hello", position);
  await wait(500);
  expect(onComplete).toHaveBeenCalledTimes(2);
  expect(film.position).toBe(position);
});
