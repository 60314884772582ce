import type { ImEvent } from "@/channels/im";
import type { DataOf, PathOf } from "@/channels/service/route";
import { SettingManager } from "@/common/manager/setting_manager";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { type DeviceInfo, DevicePlugin } from "@/common/plugin/device_plugin";
import { askFor, get } from "@/common/util/http_util";
import { phoneStore, protectStored } from "@/common/util/learner";
import { NotificationCenter } from "@/common/util/notification_center";
import { Retries } from "@/common/util/retries";
import { LocalSemaphore } from "@/common/util/semaphore";
import { androidOptions, iosOptions } from "@/im/manager/im_options";
import { Alog } from "@/packages/zr_alog/alog";
import { IMClient } from "@/packages/zr_im/im_client";
import { Completer } from "@/toolkit/completer";
import { asText, isMap } from "@/toolkit/json";
import { platform } from "@/toolkit/platform";
import { textOf } from "@/toolkit/text_of";
import { wait, within } from "@/toolkit/timer";

const tokenKey = "QZ_IM_TOKEN_";
const settingsPatience = 2000;
const tokenRequests = 8;
const tokenPause = 600;
const loginAttempts = 5;
const loginPause = 1000;
const deviceQuestions = 3;
const devicePatience = 5000;
const longestPause = 60_000;
/** How long a search or a call may have to wait for the messenger. */
const callPatience = 10_000;

protectStored(tokenKey);

const tag = "QZIMManager";
export const imLog = {
  info: (message: string) => void Alog.info(tag, message),
  error: (message: string) => void Alog.error(tag, message),
};

/**
 * Who is signed in to the messenger: the account's user, or a guest. Only this signs in and out
 * there, holds the token and writes `IMClient.userId`. What others keep of a session they drop at
 * the event "imLoginStatusChange", whose data tells whether a new one has begun.
 */
export abstract class IMSession {
  /** Settled by the sign-in; a sign-out begins a new one. */
  loginCompleter = new Completer();

  /** Settled once the messenger takes calls. */
  protected readonly initialised = this.initialise();
  private isSignedIn = false;
  /** Aborted when another account, or none, takes the place of this one. */
  private account = new AbortController();
  /** Signing in and out is done one after the other. */
  private readonly turn = new LocalSemaphore(1);
  private signingIn: Promise<boolean> | undefined;
  /** The messenger may still have the session of who was here before. */
  private hasOldSession = true;
  private readonly retries = new Retries(longestPause);
  /** The account for which a new token is being fetched. */
  private renewing: AbortSignal | undefined;

  protected constructor() {
    void this.signInGuest();
  }

  /** Takes a text of pushed messages and answers the host. */
  protected abstract onMessage(text: string): string;

  get isLogin(): boolean {
    return this.isSignedIn;
  }

  /** To be called before the account is loaded, whose sign-in it waits for. */
  listenAccountState(): void {
    NotificationCenter.instance.addObserverWithName(this, "loginStatusChange", () => {
      imLog.info("登录态变化，切换IM账号");
      this.account.abort();
      this.account = new AbortController();
      void this.reLogin();
    });
    platform.isInForeground.listen((isInForeground) => isInForeground && this.signInNow());
  }

  /**
   * For what is nothing without messages, as a search or a call: tries at once to sign in where that
   * has failed. Answers whether the user is signed in, after `patience` at the latest.
   */
  async waitForLogin(patience = callPatience): Promise<boolean> {
    this.signInNow();
    await Promise.race([this.loginCompleter.promise, wait(patience)]);
    return this.isSignedIn;
  }

  /** Answers whether the user is signed in now. Who asks meanwhile gets the same answer. */
  login(): Promise<boolean> {
    this.signingIn ??= this.turn
      .run(() => this.signIn())
      .finally(() => {
        this.signingIn = undefined;
      });
    return this.signingIn;
  }

  private signInNow(): void {
    this.retries.reset();
    if (!this.isSignedIn) void this.login();
  }

  /** For whoever is here now the former session is over at once, however long the messenger takes. */
  private async reLogin(): Promise<void> {
    const { signal } = this.account;
    this.hasOldSession = true;
    this.retries.reset();
    if (this.isSignedIn) {
      this.isSignedIn = false;
      this.loginCompleter = new Completer();
      this.tell(false);
    }
    await this.initialised;
    await this.turn.run(async () => {
      // Another account has a run of its own, and an earlier run may have signed this one in.
      if (!signal.aborted && !this.isSignedIn) await this.signIn();
    });
  }

  private async endOldSession(): Promise<void> {
    this.hasOldSession = (await IMClient.isLogined()) === true;
    if (!this.hasOldSession) return;
    const isDone = (await IMClient.logout().catch(() => false)) === true;
    imLog.info(`IM退出登录${isDone}`);
    this.hasOldSession = !isDone;
  }

  private async initialise(): Promise<void> {
    const options = platform.isIOS ? iosOptions((await deviceInfo()).deviceID) : androidOptions;
    IMClient.init({ options: JSON.stringify(options) }).catch((error: unknown) => {
      imLog.error(`IM初始化异常 ${textOf(error)}`);
    });
    IMClient.configure({
      onMessage: (text) => (this.hasOldSession ? "" : this.onMessage(text)),
      onEvent: (event) => this.onEvent(event),
    });
  }

  /** An account's user signs in with the account. */
  private async signInGuest(): Promise<void> {
    await UserAccountManager.instance.loginStatusReady.promise;
    if (!UserAccountManager.instance.isLogin) await this.reLogin();
  }

  private async signIn(): Promise<boolean> {
    const { signal } = this.account;
    const isDone = await this.attempt().catch((error: unknown) => {
      imLog.error(`IM登录异常 ${textOf(error)}`);
      return false;
    });
    if (!this.isSignedIn) void this.signInLater(signal);
    return isDone;
  }

  private async signInLater(account: AbortSignal): Promise<void> {
    // Another account has tries of its own.
    if (account.aborted) return;
    await this.retries.next();
    if (!account.aborted && !this.isSignedIn) void this.login();
  }

  private async attempt(): Promise<boolean> {
    const isDone = await this.forAccount(async (account) => {
      await this.initialised;
      // A sign-in that was given up may have been done after all, for whoever was here then.
      if (!this.isSignedIn) await this.endOldSession();
      await UserAccountManager.instance.loginStatusReady.promise;
      await Promise.race([SettingManager.instance.fetchCompleter?.promise, wait(settingsPatience)]);
      imLog.info("IM开始登录");
      const userId = await findUserId(account);
      account.throwIfAborted();
      IMClient.userId = userId;
      if (!userId) return false;
      const isThere = this.isSignedIn && (await IMClient.isLogined()) === true;
      return isThere || signInWithToken(userId, account);
    });
    if (!isDone) return false;
    imLog.info("IM登录成功");
    this.hasOldSession = false;
    if (this.isSignedIn) return true;
    this.isSignedIn = true;
    this.loginCompleter.complete();
    this.tell(true);
    return true;
  }

  /** Answers nothing once the account has changed: `work` throws then, at its next step. */
  private async forAccount<T>(work: (account: AbortSignal) => Promise<T>): Promise<T | undefined> {
    const { signal } = this.account;
    try {
      const result = await work(signal);
      return signal.aborted ? undefined : result;
    } catch (error) {
      if (signal.aborted) return undefined;
      throw error;
    }
  }

  private onEvent(event: ImEvent | null): void {
    if (!isMap(event)) return;
    imLog.info(`收到native事件，${event.method}`);
    if (event.method === "im_event_token_invalid") void this.renewToken();
  }

  /** The messenger stays silent until it has one. */
  private async renewToken(): Promise<void> {
    const { userId } = IMClient;
    const { signal } = this.account;
    if (!userId || this.renewing === signal) return;
    this.renewing = signal;
    await this.forAccount(async (account) => {
      for (const retries = new Retries(longestPause); ; await retries.next()) {
        const token = await fetchToken(userId, account);
        const answer = token && IMClient.renewToken(token).catch(() => false);
        if (token && (await answer) !== false) return;
      }
    }).finally(() => {
      if (this.renewing === signal) this.renewing = undefined;
    });
  }

  private tell(isLogin: boolean): void {
    NotificationCenter.instance.postNotificationWithName("imLoginStatusChange", { data: isLogin });
  }
}

async function findUserId(account: AbortSignal): Promise<string | undefined> {
  const { isLogin, user } = UserAccountManager.instance;
  // Her record is on its way.
  if (isLogin && !user) return undefined;
  let userId = user?.userId;
  if (!isLogin) {
    userId = await fetchText("/qz_rtc/v1/im_uid", "uid", account);
    imLog.info(`用户未登录，获取im_uid用于登录IM : ${userId ?? null}`);
    if (!userId) return undefined;
  }
  return idOf(userId) ?? idOf((await deviceInfo()).userID);
}

/** Nothing where the host does not say it: the messenger can do without. */
async function deviceInfo(): Promise<DeviceInfo> {
  for (let question = 1; question <= deviceQuestions; question++) {
    if (question > 1) await wait(loginPause);
    const answer = within(devicePatience, DevicePlugin.instance.getDeviceInfo());
    const info = await answer.catch(() => undefined);
    if (info) return info;
  }
  return {};
}

const idOf = (text = "") => (/^[1-9]\d*$/.test(text) ? text : undefined);

/** With the token of the last time, or with a new one when that is refused. */
async function signInWithToken(userId: string, account: AbortSignal): Promise<boolean> {
  imLog.info("IM开始获取token");
  const stored = (await phoneStore()).getString(tokenKey + userId);
  if (stored) {
    const isDone = await loginWithRetry(userId, stored, account);
    imLog.info(`local token 登录${isDone}`);
    if (isDone) return true;
  }
  const token = await fetchToken(userId, account);
  if (!token) return false;
  const isDone = await loginWithRetry(userId, token, account);
  imLog.info(`server token 登录${isDone}`);
  return isDone;
}

/** A refusal is final, an error is not. */
async function loginWithRetry(
  userId: string,
  token: string,
  account: AbortSignal,
): Promise<boolean> {
  for (let attempt = 1; attempt <= loginAttempts; attempt++) {
    if (attempt > 1) await wait(loginPause);
    account.throwIfAborted();
    const isDone = await IMClient.login({ userId, token }).catch(() => undefined);
    if (isDone !== undefined) return isDone === true;
  }
  return false;
}

async function fetchToken(userId: string, account: AbortSignal): Promise<string | undefined> {
  for (let request = 1; request <= tokenRequests; request++) {
    if (request > 1) await wait(tokenPause);
    account.throwIfAborted();
    const token = await fetchText("/qz_rtc/v1/im_token", "token", account);
    if (!token) continue;
    imLog.info("token获取成功");
    void (await phoneStore()).setString(tokenKey + userId, token);
    return token;
  }
  return undefined;
}

/** Throws as soon as the account has changed: the next one waits for its turn. */
async function fetchText<P extends PathOf<"GET">>(
  path: P,
  name: keyof DataOf<"GET", P>,
  account: AbortSignal,
): Promise<string | undefined> {
  const reply = askFor(get, path, (data) => {
    const text = asText(data[name]);
    return text ? { text } : undefined;
  });
  const gone = new Completer<string>();
  account.addEventListener("abort", () => gone.complete(""), { once: true });
  const found = await Promise.race([reply, gone.promise]);
  account.throwIfAborted();
  return typeof found === "string" ? undefined : found.text;
}
