import {
  type EventChannel,
  HostError,
  type HostFailure,
  type MethodChannel,
  type MethodHandlers,
  type Surface,
} from "@/toolkit/channel";
import { type LifecycleState, platformEvents, type ScreenState } from "@/toolkit/platform_channel";
import { store } from "../service/store";
import { type Answerer, type AppCall, appLine } from "./app_line";
import { followBrowser, keyboardHeight } from "./browser";
import { channels } from "./channels";
import { Frame } from "./frame";
import type { AppRequest, Responder, ScriptedReply } from "./http";
import { note } from "./journal";
import { tellReachability } from "./reachability";
import { finishReset, resetStorage } from "./storage";
import { Surfaces } from "./surfaces";

declare global {
  interface Window {
    phone?: Phone;
    /** Runs before the app starts. */
    phoneSetup?: (phone: Phone) => unknown;
  }
}

type Methods<M> = { [K in keyof M]: (args: never) => unknown };
type Answer = (args: unknown) => unknown;
type Connection = "none" | "wifi" | "mobile";

const platformKey = "phone/platform";
const textScaleKey = "phone/text_scale";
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
  connection: Connection = "wifi";
  lifecycleState: LifecycleState = "resumed";
  private readonly handlers = new Map<string, Record<string, Answer>>();
  private readonly answers = new Map<string, Answer>();

  constructor(readonly frame: Frame | undefined) {
    this.screen = frame?.screen ?? document.createElement("div");
    this.appOpened = this.openApp();
    for (const serve of channels) serve(this);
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

  get screenState(): ScreenState {
    return {
      padding: this.frame?.insets ?? { top: 0, right: 0, bottom: 0, left: 0 },
      keyboardHeight: keyboardHeight(),
      textScale: this.textScale,
      accessibleNavigation: false,
    };
  }

  tellScreen(): void {
    this.emit(platformEvents, { type: "screen", screen: this.screenState });
  }

  lifecycle(state: LifecycleState): void {
    this.lifecycleState = state;
    this.emit(platformEvents, { type: "lifecycle", state });
  }

  network(connection: Connection): void {
    this.connection = connection;
    tellReachability(this);
  }

  /** The back key: what the app does not use ends it. */
  async back(): Promise<void> {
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
    this.handlers.set(channel.name, handlers as Record<string, Answer>);
  }

  answer(channel: string, method: string, value: unknown): void {
    this.answers.set(`${channel} ${method}`, functionOf(value));
  }

  respond(route: string, reply: ScriptedReply | Responder): void {
    this.responses.set(route, functionOf(reply));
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
    const { channel, method, args } = call;
    const handler =
      this.answers.get(`${channel} ${method}`) ?? this.handlers.get(channel)?.[method];
    if (handler) return handler(args);
    console.warn(`The phone does not answer: ${channel} ${method}`);
    throw new HostError({ code: "unimplemented", message: `${channel} ${method}` });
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
    await store.forget();
    await resetStorage();
  }

  private async openApp(): Promise<void> {
    if (!this.frame || !sessionStorage.getItem(closedKey)) return;
    await this.frame.showHome();
    sessionStorage.removeItem(closedKey);
  }
}

export async function startPhone({ frame = true } = {}): Promise<Phone> {
  if (frame) await finishReset();
  const phone = new Phone(frame ? new Frame() : undefined);
  appLine.connect(phone);
  if (frame) followBrowser(phone);
  window.phone = phone;
  await window.phoneSetup?.(phone);
  return phone;
}

function functionOf<A, R>(value: R | ((args: A) => R)): (args: A) => R {
  return typeof value === "function" ? (value as (args: A) => R) : () => value;
}

function nameOf(channel: { name: string } | string): string {
  return typeof channel === "string" ? channel : channel.name;
}
