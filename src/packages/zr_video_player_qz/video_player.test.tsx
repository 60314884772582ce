/*
 * Drives controllers, the picture and the preloader against the demo phone, which records each
 * channel call and plays films in real video elements. One phone serves all the tests, so its call
 * list is emptied before each, and a test that changes the network or an answer puts it back when
 * it finishes. Events arrive on their own time, so most states are polled for and not read at
 * once.
 */
import { beforeAll, beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { videoEventsOf, videoPlayerChannel } from "@/channels/video_player";
import { VideoPlayer } from "@/packages/zr_video_player_qz/video_player";
import { VideoPlayerController } from "@/packages/zr_video_player_qz/video_player_controller";
import type { VideoStatusListener } from "@/packages/zr_video_player_qz/video_player_value";
import { VideoPreloader } from "@/packages/zr_video_player_qz/video_preloader";
import { State, ViewKey } from "@/toolkit/state";
import { nextFrame, showApp } from "@/toolkit/testing";
import { type Phone, startPhone } from "../../../demo/phone/phone";

// Nine seconds, 540 × 960.
const film = "feed-market";

let phone: Phone;
beforeAll(async () => {
  phone = await startPhone({ frame: false });
});
beforeEach(() => void (phone.calls.length = 0));

/**
 * The controller module sends "init" once, so it would show up only in whichever test happens to
 * run first.
 */
const sent = () => phone.calls.map(({ method }) => method).filter((method) => method !== "init");

function playerOf(videoId: string, listener: VideoStatusListener = {}): VideoPlayerController {
  const player = VideoPlayerController.videoId(videoId);
  player.addStatusListener(listener);
  // Registered at creation, so the player also goes when an expectation fails halfway.
  onTestFinished(() => player.dispose());
  return player;
}

/** The phone's own player behind a controller. */
function elementOf({ textureId = 0 }: VideoPlayerController): HTMLVideoElement {
  const element = phone.surfaces.textures.get(textureId);
  if (!(element instanceof HTMLVideoElement)) throw new Error(`No player ${textureId}`);
  return element;
}

const becomes = (player: VideoPlayerController, state: string) =>
  expect.poll(() => player.value.playbackState).toBe(state);
/**
 * The duration comes with the "initialized" event, which may arrive after initialize() has ended.
 */
const isReady = (player: VideoPlayerController) =>
  expect.poll(() => player.value.duration).toBeDefined();

test("what is asked of a player before it is there reaches it in the same order", async () => {
  const player = playerOf(film);
  void player.setVolume(1.5);
  void player.setLooping(true);
  void player.play();
  // Both values change at once, with the volume clamped from 1.5 to 1, although nothing has been
  // sent yet.
  expect(player.value).toMatchObject({ volume: 1, isLooping: true });
  await player.initialize();
  await isReady(player);
  const first = ["create", "setVolume", "setLooping", "play"];
  // The last two are sent by the controller itself: on "initialized" it repeats the looping and
  // then the volume.
  expect(sent()).toEqual([...first, "setLooping", "setVolume"]);

  void player.seekTo(100);
  void player.pause();
  // With the player there and its video known, a command reaches the channel before its first
  // await, so nothing has to be awaited here.
  expect(sent().slice(-2)).toEqual(["seekTo", "pause"]);
});

test("a film is sought, played and paused", async () => {
  const player = playerOf(film);
  void player.initialize();
  expect(await player.seekTo(2000.7)).toBe(true);
  // The host gets whole milliseconds: 2000.7 is cut to 2000.
  expect(phone.calls.at(-1)?.args).toEqual({ textureId: player.textureId, location: 2000 });
  expect(player.value).toMatchObject({ duration: 9000, size: { width: 540, height: 960 } });

  await player.play();
  await becomes(player, "playing");
  await expect.poll(() => player.value.position).toBeGreaterThan(2100);
  await player.pause();
  await becomes(player, "paused");

  // Moments outside the film are clamped to its ends: -5 becomes 0 and 60 000 becomes the
  // duration, 9000.
  await player.seekTo(-5);
  expect(player.value.position).toBe(0);
  await player.seekTo(60_000);
  expect(player.value.position).toBe(9000);
});

test("a film can start in its middle before anything is known of it", async () => {
  const player = playerOf(film);
  void player.initialize();
  // Unlike seekTo, this waits only for the player to be created and not for its duration.
  await player.playWithStartTime(4000);
  await becomes(player, "playing");
  expect(elementOf(player).currentTime).toBeGreaterThanOrEqual(4);
});

test("a film goes on where it was in the form for another connection", async () => {
  const player = playerOf(film);
  await player.initialize();
  await player.playWithStartTime(4000);
  await becomes(player, "playing");
  await player.configResolution(1);
  await expect.poll(() => player.value.size?.width).toBe(270);
  const element = elementOf(player);
  // Beyond the 4 seconds it started from, so the change of resolution did not send it back to the
  // start.
  await expect.poll(() => element.currentTime).toBeGreaterThan(4.1);
  expect(element.paused).toBe(false);
});

test("a looped film goes on from its start, another one ends", async () => {
  const ends: boolean[] = [];
  const player = playerOf(film, { onCompleted: (isLoop) => ends.push(isLoop) });
  void player.setLooping(true);
  await player.initialize();
  // Starts 200 ms before the end of the nine seconds, so the film soon comes round.
  await player.playWithStartTime(8800);
  await expect.poll(() => ends).toEqual([true]);
  // Playing began at 8800, so a position below 5000 shows that the film has started over.
  await expect.poll(() => player.value.position).toBeLessThan(5000);
  expect(player.value.playbackState).toBe("playing");

  await player.setLooping(false);
  await player.seekTo(8800);
  await becomes(player, "stopped");
  expect(ends).toEqual([true, false]);
  expect(player.value.position).toBe(0);
});

test("without a network only a film that was fetched before is played", async () => {
  // Has to come before the network goes, as this is what fetches the film.
  VideoPreloader.preloadByVideoIdAndUrls("lesson-hello");
  phone.network("none");
  onTestFinished(() => phone.network("wifi"));
  const onFailed = vi.fn<(code: number, message: string) => void>();
  const refused = playerOf("lesson-coffee", { onFailed });
  void refused.initialize();
  void refused.play();
  await expect.poll(() => onFailed).toHaveBeenCalledTimes(1);
  expect(refused.value.errorDescription).toContain("No network");

  const fetched = playerOf("lesson-hello");
  void fetched.initialize();
  void fetched.play();
  await becomes(fetched, "playing");
});

test("a film that breaks off fails once, however the host tells it", async () => {
  const onFailed = vi.fn<(code: number, message: string) => void>();
  const player = playerOf(film, { onFailed });
  await player.initialize();
  await player.play();
  await becomes(player, "playing");
  const events = videoEventsOf(player.textureId ?? 0);
  // Both reports concern one failure. The first sets the controller's hasFailed, and the second is
  // dropped because no command or other event came between them.
  phone.emit(events, { event: "playbackState", state: "error" });
  phone.emitError(events, { code: "player", details: { code: 1002 } });
  await becomes(player, "stopped");
  expect(onFailed).toHaveBeenCalledTimes(1);
});

class Stage extends State<{ player: VideoPlayerController }> {
  /**
   * The prop gives only the first player; after that show() decides, so one VideoPlayer can be
   * handed another controller without a new stage.
   */
  player: VideoPlayerController | undefined = this.props.player;

  show(player: VideoPlayerController | undefined): void {
    this.setState(() => (this.player = player));
  }

  protected build() {
    return (
      <div style={{ width: 300, height: 300 }}>
        {this.player && <VideoPlayer controller={this.player} fit="cover" />}
      </div>
    );
  }
}

test("a film fills its place, and plays on in silence while it has none", async () => {
  const player = playerOf(film);
  void player.initialize();
  await player.play();
  await becomes(player, "playing");
  const element = elementOf(player);
  // No surface shows the film yet, so the phone keeps it muted though it plays.
  await expect.poll(() => element.muted).toBe(true);

  const stage = new ViewKey<Stage>();
  await showApp(<Stage viewKey={stage} player={player} />);
  await expect.poll(() => element.muted).toBe(false);
  const { x, y, width, height } = element.getBoundingClientRect();
  // To cover 300 × 300, a film of 540 × 960 is 300 wide and 300 × 960 / 540 = 533 high. Centred,
  // its top lies at (300 - 533.3) / 2, which rounds to -117.
  expect([x, y, width, height].map(Math.round)).toEqual([0, -117, 300, 533]);

  stage.state?.show(undefined);
  await expect.poll(() => element.muted).toBe(true);
  const left = element.currentTime;
  await expect.poll(() => element.currentTime).toBeGreaterThan(left);
  expect(player.value.playbackState).toBe("playing");
});

test("the next film takes the place of one of the same form", async () => {
  const first = playerOf(film);
  await first.initialize();
  await isReady(first);
  const stage = new ViewKey<Stage>();
  const { screen } = await showApp(<Stage viewKey={stage} player={first} />);
  expect(screen.querySelector("video")).toBe(elementOf(first));

  const next = playerOf("feed-rain");
  stage.state?.show(next);
  await nextFrame();
  // The next player has no texture yet, so the placeholder is shown and not the last picture of
  // the first film.
  expect(screen.querySelector("video")).toBeNull();
  await next.initialize();
  // The ratio is the same as before, so only the changed texture makes the picture build again.
  await expect.poll(() => screen.querySelector("video")).toBe(elementOf(next));
});

test("a player that the phone refuses ends, and so does one that was never asked for", async () => {
  phone.answer(videoPlayerChannel.name, "create", () => {
    throw { code: "full" };
  });
  onTestFinished(() => phone.reset());
  const refused = playerOf(film);
  const played = refused.play();
  await expect(refused.initialize()).rejects.toMatchObject({ code: "full" });
  // A failed creation still releases the waiting commands, so play() ends without having reached
  // the host.
  await played;

  const unused = playerOf(film);
  const sought = unused.seekTo(100);
  // Without initialize() there is no creation to wait for, so the waiting seek is let go with
  // false.
  unused.dispose();
  expect(await sought).toBe(false);
  // Neither play, seekTo nor dispose was sent, as no player ever had a texture.
  expect(sent()).toEqual(["create"]);
});
