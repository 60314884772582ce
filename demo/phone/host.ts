import { deviceEvents } from "@/channels/device";
import { imChannel } from "@/channels/im";
import { reachabilityEvents } from "@/channels/reachability";
import {
  type EventChannel,
  HostError,
  type HostFailure,
  type MethodChannel,
  type MethodHandlers,
  type Surface,
} from "@/toolkit/channel";
import { Completer } from "@/toolkit/completer";
import { type LifecycleState, platformEvents, type ScreenState } from "@/toolkit/platform_channel";
import { Stream } from "@/toolkit/stream";
import { wait } from "@/toolkit/timer";
import { HeroEvent } from "../service/hero_event";
import { clockAhead, nowMs, setClockAhead } from "../service/now";
import { partnerScript } from "../service/partner_script";
import { store } from "../service/store";
import { type Answerer, type AppCall, appLine } from "./app_line";
import type { Frame } from "./frame";
import type { AppRequest, Responder, ScriptedReply } from "./http";
import type { ImTricks } from "./im_tricks";
import { note } from "./journal";
import { closeOverApp } from "./over_app";
import { ServiceLine } from "./service_line";
import { resetStorage } from "./storage";
import { Surfaces } from "./surfaces";

type Methods<M> = { [K in keyof M]: (args: never) => unknown };
type Handler = (args: unknown) => unknown;
/** `real` gets what the phone itself answers. */
type Answer = (args: unknown, real: () => Promise<unknown>) => unknown;

/** As the app counts them. */
export const connections = ["none", "wifi", "mobile"] as const;
type Connection = (typeof connections)[number];

const platformKey = "phone/platform";
const textScaleKey = "phone/text_scale";
const delayKey = "phone/delay";
const lossKey = "phone/loss";
const closedKey = "phone/app_closed";

/** The host of the app in a browser, with the tricks that a tester plays on it. */
export class Phone implements Answerer {
  readonly calls: AppCall[] = [];
  readonly requests: AppRequest[] = [];
  readonly responses = new Map<string, Responder>();
  readonly surfaces = new Surfaces();
  /** The app fills it. Without a frame it is not in the page until somebody puts it there. */
  readonly screen: HTMLElement;
  /** Settles at once, or when the home screen's icon is tapped. */
  readonly appOpened: Promise<void>;
  readonly line = new ServiceLine(() => this.connection !== "none");
  /** Tells that the app is shown again. */
  readonly resumed = new Stream<void>();
  /** What partners do in the messenger. */
  im!: ImTricks;
  /** What the partners of calls do. */
  readonly partner = partnerScript;
  connection: Connection = "wifi";
  lifecycleState: LifecycleState = "resumed";
  /** How many replies of the service and of the messenger are still on their way. */
  repliesToCome = 0;
  private keyboardHeight = 0;
  private readonly handlers = new Map<string, Record<string, Handler>>();
  private readonly answers = new Map<string, Answer>();

  constructor(readonly frame: Frame | undefined) {
    this.screen = frame?.screen ?? document.createElement("div");
    frame?.setPlatform(this.platform);
    this.appOpened = this.openApp();
  }

  get platform(): "android" | "ios" {
    return localStorage.getItem(platformKey) === "ios" ? "ios" : "android";
  }

  set platform(platform: "android" | "ios") {
    localStorage.setItem(platformKey, platform);
  }

  get textScale(): number {
    return Number(localStorage.getItem(textScaleKey) ?? 1);
  }

  set textScale(scale: number) {
    localStorage.setItem(textScaleKey, String(scale));
    this.tellScreen();
  }

  /** By how many milliseconds each reply of the service and of the messenger is late. */
  get delay(): number {
    return Number(localStorage.getItem(delayKey));
  }

  set delay(time: number) {
    localStorage.setItem(delayKey, String(time));
  }

  /** Of so many replies of the service one never arrives; 0 for none. */
  get loss(): number {
    return Number(localStorage.getItem(lossKey));
  }

  set loss(each: number) {
    localStorage.setItem(lossKey, String(each));
  }

  /** Holds a reply back for as long as `delay` says. */
  async late<T>(reply: T | Promise<T>): Promise<T> {
    this.repliesToCome++;
    try {
      return await reply;
    } finally {
      if (this.delay > 0) await wait(this.delay);
      this.repliesToCome--;
    }
  }

  /** By how many milliseconds the service's clock is ahead of the phone's. */
  get serviceAhead(): number {
    return clockAhead();
  }

  set serviceAhead(time: number) {
    setClockAhead(time);
  }

  /** Sets the service's clock so that the next live quiz starts in so many milliseconds. */
  startQuizIn(time: number): void {
    this.serviceAhead += HeroEvent.nextAfter(nowMs()).startTime - time - nowMs();
  }

  /** The learner taps the notification of today's word. */
  async openDailyWord(): Promise<void> {
    const { dailyWordLink } = await import("../service/words");
    this.emit(deviceEvents, { method: "pushWithOpenUrl", args: dailyWordLink() });
  }

  get screenState(): ScreenState {
    return {
      padding: this.frame?.insets ?? { top: 0, right: 0, bottom: 0, left: 0 },
      keyboardHeight: this.keyboardHeight || (this.frame?.browserKeyboardHeight ?? 0),
      textScale: this.textScale,
      accessibleNavigation: false,
    };
  }

  tellScreen(): void {
    this.emit(platformEvents, { type: "screen", screen: this.screenState });
  }

  /** Shows a keyboard over the lower end of the app; one of no height is gone. */
  keyboard(height: number): void {
    this.keyboardHeight = height;
    this.frame?.showKeyboard(height);
    this.tellScreen();
  }

  lifecycle(state: LifecycleState): void {
    this.lifecycleState = state;
    this.emit(platformEvents, { type: "lifecycle", state });
    if (state === "resumed") this.resumed.add();
  }

  network(connection: Connection): void {
    this.connection = connection;
    this.emit(reachabilityEvents, connections.indexOf(connection));
    this.line.deliver();
  }

  /** The back key: what the app does not use ends it. */
  async back(): Promise<void> {
    if (closeOverApp()) return;
    if (!appLine.appRuns) return;
    if (!(await this.call("platform", "back"))) this.closeApp();
  }

  /** Ends the app's process. A page of tests has none but its own, which stays. */
  closeApp(): void {
    if (!this.frame) return;
    sessionStorage.setItem(closedKey, "true");
    location.reload();
  }

  serve<M extends Methods<M>, H extends Methods<H>>(
    channel: MethodChannel<M, H>,
    handlers: MethodHandlers<M>,
  ): void {
    this.handlers.set(channel.name, handlers as Record<string, Handler>);
  }

  /** Answers in the phone's place, until the returned function is called. */
  answer(channel: string, method: string, value: Answer | {} | null | undefined): () => void {
    return put(this.answers, `${channel} ${method}`, functionOf(value));
  }

  /** Answers in the service's place, until the returned function is called. */
  respond(route: string, reply: ScriptedReply | Responder): () => void {
    return put(this.responses, route, functionOf(reply));
  }

  /** Keeps requests from the service until the returned function is called. */
  hold(route: string): () => void {
    const released = new Completer();
    this.respond(route, async (_, real) => {
      await released.promise;
      return real();
    });
    return () => released.complete();
  }

  emit<T>(channel: EventChannel<T> | string, event: NoInfer<T>): void {
    appLine.emit(nameOf(channel), event);
  }

  emitError<T>(channel: EventChannel<T> | string, error: HostFailure): void {
    appLine.emitError(nameOf(channel), error);
  }

  call(channel: string, method: string, args: unknown = null): Promise<unknown> {
    return appLine.call({ channel, method, args });
  }

  async answerCall(call: AppCall): Promise<unknown> {
    note(this.calls, call);
    const answer = this.answers.get(`${call.channel} ${call.method}`);
    const real = async () => this.ownAnswer(call);
    const reply = answer ? Promise.resolve(answer(call.args, real)) : real();
    return call.channel === imChannel.name ? this.late(reply) : reply;
  }

  fill(place: HTMLElement, surface: Surface): () => void {
    return this.surfaces.fill(place, surface);
  }

  /** A phone as new, once the page is loaded again. */
  async reset(): Promise<void> {
    this.answers.clear();
    this.responses.clear();
    this.calls.length = 0;
    this.requests.length = 0;
    this.connection = "wifi";
    this.lifecycleState = "resumed";
    this.line.reset();
    this.partner.reset();
    await resetStorage();
    await store.forget();
  }

  private ownAnswer({ channel, method, args }: AppCall): unknown {
    const handler = this.handlers.get(channel)?.[method];
    if (handler) return handler(args);
    console.warn(`The phone does not answer: ${channel} ${method}`);
    throw new HostError({ code: "unimplemented", message: `${channel} ${method}` });
  }

  private async openApp(): Promise<void> {
    if (!this.frame || !sessionStorage.getItem(closedKey)) return;
    await this.frame.showHome();
    sessionStorage.removeItem(closedKey);
  }
}

function functionOf<A extends unknown[], R>(value: R | ((...args: A) => R)): (...args: A) => R {
  return typeof value === "function" ? (value as (...args: A) => R) : () => value;
}

/** Answers how to take `value` away again, unless another has taken its place. */
function put<T>(values: Map<string, T>, key: string, value: T): () => void {
  values.set(key, value);
  return () => void (values.get(key) === value && values.delete(key));
}

function nameOf(channel: { name: string } | string): string {
  return typeof channel === "string" ? channel : channel.name;
}
