import { onTestFinished, vi } from "vitest";
import { type RtcEvent, rtcEvents } from "@/channels/rtc";
import type { MessageType } from "@/channels/service/messages";
import { VideoChatScheduler } from "@/chat/manager/video_chat_scheduler";
import { MyVideoPlayerController } from "@/common/util/my_video_player_controller";
import { checkNeedSupplement } from "@/common/util/upper_services";
import { DuetEffectManager } from "@/course/manager/duet_effect_manager";
import { RecordSentenceLevel } from "@/course/model/speech_result";
import { RecorderPlugin } from "@/course/plugin/recorder_plugin";
import { IMManager } from "@/im/manager/im_manager";
import { Message } from "@/packages/zr_im/model/im_message";
import type { VideoStatusListener } from "@/packages/zr_video_player_qz/video_player_value";
import { isMap, type JsonMap } from "@/toolkit/json";

interface Sent {
  path: string;
  params: JsonMap;
}

type Reply = (params: JsonMap) => unknown;

const lineOf = (role: string, index: number) => ({
  English: `Line ${index}.`,
  Chinese: `第${index}句`,
  Role: role,
  Vid: `vid-${index}`,
  Duration: 5000,
});

/** The service as a call knows it: each path has its data. */
const service: Record<string, Reply> = {
  "/qz_rtc/v1/dialogue": ({ tid = "7" }) => ({
    Role: "B",
    TargetUserRole: "A",
    Topics: [{ TId: tid, NameCh: "咖啡", Dialogue: ["A", "B", "A", "B"].map(lineOf) }],
  }),
  "/api/v1/game/start": () => ({ id: "g1" }),
  "/api/v1/game/end": () => ({ star: 1, topic_star: 1 }),
  "/api/v1/game/topic/mget": () => ({ 7: { star: 0 } }),
};

/** All that the phone answers to other calls. */
const phone: JsonMap = {
  directories: { documents: "/d", temporary: "/t" },
  permissionStatus: "granted",
  initRtcLocalView: true,
};

/**
 * A call on a phone that only notes what it is asked, with a clock that stands still. The replies
 * of the service can be changed: one may come later, one that throws is a failure, and an error is
 * a refusal.
 */
export function startTestCall() {
  vi.useFakeTimers();
  const sent: Sent[] = [];
  const events: JsonMap[] = [];
  const hostCalls: { method: string; args: unknown }[] = [];
  const replies = { ...service };
  let isOver = false;
  const answer = async ({ url, body }: { url: string; body?: Uint8Array }) => {
    const { pathname: path, searchParams } = new URL(url);
    const text = new TextDecoder().decode(body);
    const isJson = text.startsWith("{");
    const fields = isJson ? JSON.parse(text) : Object.fromEntries(new URLSearchParams(text));
    const params = { ...Object.fromEntries(searchParams), ...fields } as JsonMap;
    sent.push({ path, params });
    try {
      const data = (isOver ? {} : await replies[path]?.(params)) ?? {};
      const reply = data instanceof Error ? { code: 1, msg: data.message } : { code: 0, data };
      return { status_code: 200, body: new TextEncoder().encode(JSON.stringify(reply)) };
    } catch {
      return { status_code: 500 };
    }
  };
  window.nativeHost = {
    send: (message) => {
      if (message.type !== "call") return;
      const { id, method, args } = message;
      hostCalls.push({ method, args });
      if (method === "onEventV3") {
        const { event, extJsonStr } = args as { event: string; extJsonStr: string };
        events.push({ event, ...(JSON.parse(extJsonStr) as JsonMap) });
      }
      const isRequest = isMap(args) && typeof args.url === "string";
      const reply = isRequest ? answer(args as never) : Promise.resolve(phone[method] ?? null);
      void reply.then((value) => window.nativeHost?.receive?.({ type: "reply", id, value }));
    },
    fill: () => () => {},
  };

  const recorder = RecorderPlugin.instance;
  const read: string[] = [];
  const start = vi
    .spyOn(recorder, "startVideoChatRecording")
    .mockImplementation(({ sentence }) => void read.push(sentence));
  const end = vi.spyOn(recorder, "endRecording").mockImplementation(() => {});
  let player: VideoStatusListener | undefined;
  const played: (string | undefined)[] = [];
  vi.spyOn(MyVideoPlayerController, "videoId").mockImplementation(
    (id) =>
      ({
        setStatusListener: (listener: VideoStatusListener) => (player = listener),
        initialize: async () => true,
        play: async () => void played.push(id),
        setVolume: async () => {},
        dispose: () => {},
      }) as unknown as MyVideoPlayerController,
  );

  let onMessages: Parameters<IMManager["addMessageListener"]>[0] | undefined;
  const messenger = {
    waitForLogin: async () => true,
    addMessageListener: (listener: typeof onMessages) => {
      onMessages = listener;
      return () => (onMessages = undefined);
    },
  };
  vi.spyOn(IMManager, "instance", "get").mockReturnValue(messenger as unknown as IMManager);
  checkNeedSupplement.fill(async () => false);
  vi.spyOn(DuetEffectManager.instance, "restoreEffectAndFilterIfNeeded").mockResolvedValue(true);

  const call = new VideoChatScheduler({ refreshPage: () => {}, closePage: () => {} });
  const pass = (time: number) => vi.advanceTimersByTimeAsync(time);
  onTestFinished(async () => {
    close();
    call.dispose();
    // What is sent without end would hold up what the next test sends.
    isOver = true;
    await pass(60_000);
    vi.restoreAllMocks();
    vi.useRealTimers();
  });

  /** The page's view has a place for the pictures. */
  const close = call.pictures.open(16 / 9, { isInvited: true });
  const tell = (value: RtcEvent) =>
    window.nativeHost?.receive?.({ type: "event", channel: rtcEvents.name, value });
  return {
    call,
    messenger,
    /** Something happens in the room. */
    tell,
    /** The partner's picture appears. */
    showPartner: () => tell({ event: "userJoined", id: "9", textureId: 1 }),
    /** A message comes in, from the partner unless another sender is given. */
    async hear(
      msgType: MessageType,
      ext: Record<string, string> = {},
      fields: Partial<Message> = {},
    ): Promise<void> {
      const sender = call.partner?.userId;
      onMessages?.([new Message({ msgType, ext, sender, createdAt: Date.now(), ...fields })]);
      await pass(0);
    },
    /** Several messages come in at once. */
    async hearTogether(...messages: Partial<Message>[]): Promise<void> {
      onMessages?.(messages.map((fields) => new Message({ createdAt: Date.now(), ...fields })));
      await pass(0);
    },
    /** What the partner was told, by type. */
    told: (type: MessageType): unknown[] =>
      sent.filter(({ params }) => params.message_type === type).map(({ params }) => params.ext),
    pass,
    sent,
    /** What the phone was asked. */
    hostCalls,
    /** What analytics were told. */
    events,
    replies,
    end,
    /** The ids of what was said aloud. */
    played,
    /** The sentences that were recorded. */
    read,
    /** The score of the recording that was begun last. */
    async score(score: number): Promise<void> {
      const level = score >= 60 ? RecordSentenceLevel.middle : RecordSentenceLevel.bad;
      const result = { score, level, badWords: [], audioId: "1" };
      start.mock.lastCall?.[0].onResult?.(result);
      await pass(0);
    },
    /** It could not be scored. */
    async failScore(): Promise<void> {
      start.mock.lastCall?.[0].onFailure?.(new Error("no answer"));
      await pass(3000);
    },
    /** The voice that speaks has said its line. */
    async finishVoice(): Promise<void> {
      player?.onCompleted?.(false);
      await pass(0);
    },
    async failVoice(): Promise<void> {
      player?.onFailed?.(1, "no sound");
      await pass(0);
    },
    requests: (path: string) => sent.filter((request) => request.path === path),
  };
}
