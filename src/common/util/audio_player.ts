import { MyVideoPlayerController } from "@/common/util/my_video_player_controller";
import { Alog } from "@/packages/zr_alog/alog";
import { files } from "@/toolkit/files";
import { SoundPlayer } from "@/toolkit/sound";
import { textOf } from "@/toolkit/text_of";

const tag = "audio player";
const normalVolume = 0.5;
const fullVolume = 1;

interface Callbacks {
  onStart?: (() => void) | undefined;
  onComplete?: (() => void) | undefined;
}

interface AudioOptions extends Callbacks {
  volume?: number;
}

type ErrorCallback = (code: number, message: string) => void;

interface SoundOptions {
  onComplete?: () => void;
  onError?: (message: string) => void;
  volume?: number;
}

let audioPlayer: MyVideoPlayerController | undefined;
let onCurrentComplete: (() => void) | undefined;
// After a loud playback the next ones say their volume until the normal one is back.
let needSetVolume = false;
// A file that is still looked for must not play over what was asked for later.
let playCount = 0;

/** Ends the spoken audio that plays and tells its owner. */
export function stopPlayAudio(): void {
  playCount++;
  audioPlayer?.dispose();
  audioPlayer = undefined;
  onCurrentComplete?.();
}

/** The phone stops the spoken audio for its calls and for other apps, and does not start it again. */
export const resumePlayAudio = (): void => void audioPlayer?.play();

function start(player: MyVideoPlayerController, onError?: ErrorCallback): void {
  audioPlayer = player;
  // A player that the host cannot make has no events.
  player.initialize().catch((error: unknown) => {
    void Alog.error(tag, textOf(error));
    if (player === audioPlayer) onError?.(-1, textOf(error));
  });
  void player.play();
}

function applyVolume(player: MyVideoPlayerController, volume: number): void {
  if (volume === fullVolume) needSetVolume = true;
  if (!needSetVolume) return;
  void player.setVolume(volume);
  if (volume === normalVolume) needSetVolume = false;
}

/** Plays a word's pronunciation. */
export function playAudioById(
  item: { readonly audioId?: string | undefined } | undefined,
  { onStart, onComplete }: Callbacks = {},
): void {
  stopPlayAudio();
  if (!item?.audioId) return;
  const player = MyVideoPlayerController.videoId(item.audioId);
  player.setStatusListener({
    onPlayingCallBack: () => onStart?.(),
    onCompleted: () => onComplete?.(),
  });
  start(player);
  onCurrentComplete = onComplete;
}

export function playAudioByIdStr(
  aid: string | undefined,
  options: AudioOptions & { onError?: ErrorCallback } = {},
): void {
  const { onStart, onComplete, onError, volume = normalVolume } = options;
  stopPlayAudio();
  if (!aid) {
    void Alog.error(tag, "aid is empty");
    onError?.(-1, "aid is empty");
    onComplete?.();
    return;
  }
  const player = MyVideoPlayerController.videoId(aid);
  applyVolume(player, volume);
  const completeOnce = () => {
    if (onCurrentComplete !== completeOnce) return;
    onCurrentComplete = undefined;
    onComplete?.();
  };
  onCurrentComplete = completeOnce;
  player.setStatusListener({
    onPlayingCallBack: () => onStart?.(),
    onCompleted: completeOnce,
    onFailed: (code, message) => onError?.(code, message),
  });
  start(player, onError);
}

/** Plays a recording. `onComplete` also follows when it cannot be played. */
export async function playLocalAudio(
  path: string | undefined,
  { onStart, onComplete, volume = normalVolume }: AudioOptions = {},
): Promise<void> {
  stopPlayAudio();
  const asked = playCount;
  const finish = () => onComplete?.();
  if (!path || !(await files.exists(path)) || asked !== playCount) return finish();
  const player = MyVideoPlayerController.file(path);
  applyVolume(player, volume);
  player.setStatusListener({
    onPlayingCallBack: () => onStart?.(),
    onCompleted: finish,
    onFailed: finish,
  });
  start(player, finish);
  onCurrentComplete = onComplete;
}

/** Plays one of the app's own sounds as a player, which the caller owns if it waits for the end. */
export async function playAssetsSound(
  asset: string,
  { onComplete, onError, volume }: SoundOptions = {},
): Promise<MyVideoPlayerController> {
  const player = MyVideoPlayerController.asset(asset);
  player.setStatusListener({
    onCompleted: onComplete ?? (() => player.dispose()),
    onFailed: (_, message) => onError?.(message),
  });
  await player.initialize();
  if (volume !== undefined) await player.setVolume(volume);
  await player.play();
  return player;
}

/** The sound of a right or a wrong answer. */
export function playSoundEffect(isCorrect: boolean, options?: SoundOptions): SoundPlayer | null {
  return playSound(isCorrect ? "learn_qa_correct.mp3" : "learn_qa_error.mp3", options);
}

export function playSpecificSoundEffect(
  resource: string,
  options?: SoundOptions,
): SoundPlayer | null {
  return playSound(resource, options);
}

/** Plays until the caller stops the answered player. */
export function playSpecificSoundEffectLoop(
  resource: string,
  options?: Omit<SoundOptions, "onComplete">,
): SoundPlayer | null {
  return playSound(resource, { ...options, loop: true });
}

/** Short sounds play beside each other and beside the spoken audio. */
export function playSound(
  path: string,
  options: SoundOptions & { loop?: boolean } = {},
): SoundPlayer | null {
  const { loop = false, onComplete, onError, volume = loop ? normalVolume : fullVolume } = options;
  void Alog.info(tag, `play sound:${path}, loop:${loop}`);
  if (!path) {
    onError?.("cache or path is null");
    return null;
  }
  const finish = () => {
    onComplete?.();
    void Alog.info(tag, `play sound complete:${path}`);
  };
  const player = new SoundPlayer(path, { loop, volume, onComplete: finish });
  player.play().catch((error: unknown) => onError?.(textOf(error)));
  return player;
}
