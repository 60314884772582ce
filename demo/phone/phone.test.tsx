/*
 * Exercises the phone from the app's side: calls go in through the app's channels, while the phone
 * object changes answers, sends events and shows what it has recorded. Platform, text scale and
 * the service's clock outlast a new start, so the tests that change them end with a reset. Where
 * events are expected, a test lets a microtask pass before it cancels its subscription or looks at
 * the result.
 */
import { expect, onTestFinished, test, vi } from "vitest";
import { page } from "vitest/browser";
import { networkChannel } from "@/channels/network";
import { secGuardChannel } from "@/channels/sec_guard";
import { urlLauncherChannel } from "@/channels/url_launcher";
import { EventChannel, HostError, messenger, MethodChannel } from "@/toolkit/channel";
import { filesChannel } from "@/toolkit/files_channel";
import { platformChannel, platformEvents } from "@/toolkit/platform_channel";
import { accounts } from "../service/accounts";
import { now, nowMs } from "../service/now";
import { Push } from "../service/push";
import { Frame } from "./frame";
import { startPhone } from "./phone";

const start = () => startPhone({ frame: false });

/**
 * Without a type or body the key is left out altogether, so the recorded request has empty headers
 * and a null body.
 */
const send = (method: string, path: string, more: { body?: string; type?: string } = {}) =>
  networkChannel.invoke("send", {
    method,
    url: `https://api.mirelo.example${path}`,
    ...(more.type && { headers: { "Content-Type": more.type } }),
    ...(more.body && { body: new TextEncoder().encode(more.body) }),
  });

/**
 * A missing reply decodes to an empty text, which JSON.parse refuses, so the test fails here.
 */
const jsonOf = (reply: { body?: Uint8Array } | null) =>
  JSON.parse(new TextDecoder().decode(reply?.body)) as unknown;

test("the phone answers the app's calls, and says which ones it cannot answer", async () => {
  const phone = await start();
  expect(await platformChannel.invoke("start")).toMatchObject({
    platform: "android",
    lifecycle: "resumed",
  });

  // Keeps the expected warning out of the console and records it for the check below.
  const warning = vi.spyOn(console, "warn").mockImplementation(() => {});
  const unknown = new MethodChannel<{ fly(args: { to: string }): void }>("wings");
  await expect(unknown.invoke("fly", { to: "moon" })).rejects.toMatchObject({
    code: "unimplemented",
  });
  expect(warning).toHaveBeenCalledWith("The phone does not answer: wings fly");
  warning.mockRestore();
  // A call is recorded even when nothing answers it.
  expect(phone.calls.at(-1)).toEqual({ channel: "wings", method: "fly", args: { to: "moon" } });
});

test("a tester's answer replaces the phone's until the reset", async () => {
  const phone = await start();
  phone.answer("platform", "permissionStatus", "denied");
  expect(await platformChannel.invoke("permissionStatus", { permission: "photos" })).toBe("denied");

  // A function is called with the app's arguments, and a plain object it throws reaches the app as
  // a HostError with the same code, message and details.
  phone.answer("platform", "permissionStatus", (args: unknown) => {
    throw { code: "broken", message: "No luck", details: args };
  });
  const failed = platformChannel.invoke("permissionStatus", { permission: "photos" });
  await expect(failed).rejects.toEqual(
    new HostError({ code: "broken", message: "No luck", details: { permission: "photos" } }),
  );

  await phone.reset();
  expect(await platformChannel.invoke("permissionStatus", { permission: "photos" })).toBe(
    "granted",
  );
});

test("a tester holds back or changes what the phone itself answers, and takes that back", async () => {
  const phone = await start();
  const permission = () => platformChannel.invoke("permissionStatus", { permission: "photos" });
  // The second argument fetches the phone's own answer, here "granted", so a tester can wrap it
  // instead of replacing it.
  const undo = phone.answer("platform", "permissionStatus", async (args, real) => [
    args,
    await real(),
  ]);
  expect(await permission()).toEqual([{ permission: "photos" }, "granted"]);

  const undoNext = phone.answer("platform", "permissionStatus", "denied");
  // Taking back the older answer leaves the newer one in force. Once that goes too, the phone's
  // own answer returns, not the older one.
  undo();
  expect(await permission()).toBe("denied");
  undoNext();
  expect(await permission()).toBe("granted");
});

test("events reach the app while it listens, also those of a phone started later", async () => {
  await start();
  const events: unknown[] = [];
  // Subscribed while the first phone runs; the event below comes from the second.
  const subscription = platformEvents.stream.listen((event) => events.push(event));
  const phone = await start();
  phone.lifecycle("paused");
  // Delivery needs this turn: cancelling right after the call could lose the event.
  await Promise.resolve();
  subscription.cancel();
  // Sent after the cancellation, so it must not show up in the list.
  phone.lifecycle("resumed");
  await Promise.resolve();
  expect(events).toEqual([{ type: "lifecycle", state: "paused" }]);

  const errors: unknown[] = [];
  const meter = new EventChannel<number>("meter").stream.listen(
    () => {},
    (error) => errors.push(error),
  );
  // The plain object arrives at the error listener as a HostError, as with a failed call.
  phone.emitError("meter", { code: "worn" });
  await Promise.resolve();
  meter.cancel();
  expect(errors).toEqual([new HostError({ code: "worn" })]);
});

test("the phone calls the app and gets its answer or its error", async () => {
  const phone = await start();
  let closes = true;
  // The handler reads the variable at each call, so the answer can change without a new handler.
  platformChannel.handle({ back: () => closes });
  expect(await phone.call("platform", "back")).toBe(true);
  closes = false;
  // The app now answers false; the key press must still end without an error.
  await phone.back();
  // The app has no handler for this channel, which the caller learns as a rejection.
  await expect(phone.call("piano", "play")).rejects.toMatchObject({ code: "unhandled" });
});

test("the back key closes what the phone shows over the app, and not the page below", async () => {
  const phone = await start();
  const closePage = vi.fn<() => boolean>(() => true);
  platformChannel.handle({ back: closePage });
  // Not awaited yet, because the answer comes only when the view closes.
  const passed = secGuardChannel.invoke("showVerificationView", { errorCode: 1 });
  await expect.element(page.getByText("安全验证")).toBeVisible();
  // The first press closes the view, which answers false, and the app's own handler stays
  // untouched. With nothing left on top, the second press reaches the app.
  await phone.back();
  expect(await passed).toBe(false);
  expect(closePage).not.toHaveBeenCalled();
  await phone.back();
  expect(closePage).toHaveBeenCalledOnce();
});

test("only an iPhone opens the store by an address", async () => {
  const phone = await start();
  const canOpen = () =>
    urlLauncherChannel.invoke("canOpenURL", { url: "itms-apps://store.example/app" });
  expect(await canOpen()).toBe(false);
  phone.platform = "ios";
  expect(await canOpen()).toBe(true);
  // Puts the platform back, which would otherwise still be "ios" for the tests that follow.
  await phone.reset();
});

test("platform and text scale last until the reset, which empties all storage", async () => {
  const phone = await start();
  phone.platform = "ios";
  phone.textScale = 1.5;
  await filesChannel.invoke("write", { path: "/documents/a.txt", bytes: new Uint8Array([1]) });
  // A second start stands for loading the phone anew; both settings must have survived it.
  const next = await start();
  expect([next.platform, next.textScale]).toEqual(["ios", 1.5]);

  await next.reset();
  expect([next.platform, next.textScale]).toEqual(["android", 1]);
  expect(await filesChannel.invoke("exists", { path: "/documents/a.txt" })).toBe(false);
});

test("a request reaches the service and its reply comes back", async () => {
  const phone = await start();
  const reply = await send("GET", "/qz_user/v1/update_info?channel=web");
  expect(reply).toMatchObject({
    status_code: 200,
    headers: { "content-type": "application/json" },
  });
  expect(jsonOf(reply)).toMatchObject({ code: 0, msg: "success", data: { status: 1 } });
  // Compared as a whole: the query is split off the path, and exactly one request has been noted.
  expect(phone.requests).toEqual([
    {
      method: "GET",
      path: "/qz_user/v1/update_info",
      query: { channel: "web" },
      headers: {},
      body: null,
    },
  ]);

  phone.network("none");
  // A plain send keeps status 0, while an upload turns it into 600.
  expect(await send("GET", "/qz_user/v1/update_info")).toEqual({
    status_code: 0,
    error_message: "No network",
  });
});

test("a tester sees what a request carries and answers it", async () => {
  const phone = await start();
  phone.respond("POST /words", ({ body }) => ({ status: 503, body: { got: body } }));

  // The content type decides how the body is read: as JSON the script gets an object, not the
  // text.
  const json = await send("POST", "/words", { type: "application/json", body: '{"word":"cat"}' });
  expect(json?.status_code).toBe(503);
  expect(jsonOf(json)).toEqual({ got: { word: "cat" } });

  // The charset after the type must not hinder the reading. %E7%8C%AB is 猫 in UTF-8, and the
  // number stays the text "1".
  const type = "application/x-www-form-urlencoded; charset=utf-8";
  const form = await send("POST", "/words", { type, body: "word=%E7%8C%AB&n=1" });
  expect(jsonOf(form)).toEqual({ got: { word: "猫", n: "1" } });
});

test("a tester changes the service's own reply, and takes that back", async () => {
  const phone = await start();
  const route = "/qz_user/v1/valid_location";
  const undo = phone.respond(`GET ${route}`, async (_, real) => {
    // The real reply comes with its body already parsed, so one field can be changed and the rest
    // kept.
    const reply = await real();
    return { ...reply, status: 201, body: { ...(reply.body as object), msg: "changed" } };
  });
  const changed = await send("GET", route);
  expect([changed?.status_code, jsonOf(changed)]).toEqual([
    201,
    { code: 0, msg: "changed", data: { valid: true } },
  ]);
  undo();
  expect(jsonOf(await send("GET", route))).toMatchObject({ msg: "success" });

  // Handing the real reply through must leave a body that is not JSON, and its type, as they were.
  phone.respond("GET /avatar/10001.svg", (_, real) => real());
  const picture = await send("GET", "/avatar/10001.svg");
  expect(picture?.headers).toMatchObject({ "content-type": "image/svg+xml" });
  expect(new TextDecoder().decode(picture?.body)).toContain("<svg");
});

test("what the service sends of itself arrives in order, late, twice or never", async () => {
  const phone = await start();
  const greeting = new Push<string>("greeting");
  let heard: string[] = [];
  phone.line.receive(greeting, (text, account) => heard.push(`${account} ${text}`));
  const say = (...texts: string[]) => texts.forEach((text) => greeting.send("12", text));
  // Empties the list as it reads it, so each check sees only what came since the last one.
  const news = () => {
    const latest = heard;
    heard = [];
    return latest;
  };

  say("hello");
  phone.line.push("greeting", "13", "from the tester");
  // Only the latest message comes again, which is the tester's and not the service's greeting.
  phone.line.repeat();
  expect(news()).toEqual(["12 hello", "13 from the tester", "13 from the tester"]);

  phone.line.hold();
  // Of the three messages the first is dropped for good, while the other two wait. The line still
  // counts as open, since holding back is not a disconnection.
  phone.line.drop();
  say("lost", "late", "later");
  expect([news(), phone.line.isOpen]).toEqual([[], true]);
  phone.line.release();
  expect(news()).toEqual(["12 late", "12 later"]);

  phone.line.cut();
  say("while the line is away");
  phone.network("none");
  // The line has two reasons to be closed, the cut and the missing network. Mending removes just
  // one, so it stays closed until the network is back, and then delivers what was sent meanwhile
  // in order.
  phone.line.mend();
  say("without a network");
  expect([news(), phone.line.isOpen]).toEqual([[], false]);
  phone.network("mobile");
  expect(news()).toEqual(["12 while the line is away", "12 without a network"]);
});

test("what a request brings about arrives after its reply", async () => {
  const phone = await start();
  const greeting = new Push<string>("greeting");
  const heard: string[] = [];
  phone.line.receive(greeting, (text) => heard.push(text));
  // Sends the greeting in the midst of handling the request, when the service looks up the
  // account, and thus before there is a reply.
  vi.spyOn(accounts, "get").mockImplementationOnce(() => void greeting.send("12", "welcome"));
  await send("GET", "/qz_user/v1/profile");
  // Entered once the reply is here; a greeting that overtook it would stand first in the list.
  heard.push("reply");
  await expect.poll(() => heard).toEqual(["reply", "welcome"]);
});

test("the service's clock goes apart from the phone's until the reset", async () => {
  const phone = await start();
  const hour = 3_600_000;
  phone.serviceAhead = -hour;
  // Reads the value back and adds to it: -1 hour plus 3 hours gives 2 hours ahead.
  phone.serviceAhead += 3 * hour;
  const next = await start();
  expect(next.serviceAhead).toBe(2 * hour);
  // The two clocks are read one after the other, so a little difference is allowed.
  expect(Math.abs(nowMs() - Date.now() - 2 * hour)).toBeLessThan(1000);
  // The one clock counts seconds and the other milliseconds, hence the factor and the wider
  // margin.
  expect(Math.abs(now() * 1000 - nowMs())).toBeLessThan(2000);
  await next.reset();
  expect(next.serviceAhead).toBe(0);
});

test("the app learns how much room the keyboard takes, and that it has gone", async () => {
  const phone = await start();
  const heights: number[] = [];
  const subscription = platformEvents.stream.listen((event) => {
    // Other platform events may pass by; only those about the screen carry a height.
    if (event.type === "screen") heights.push(event.screen.keyboardHeight);
  });
  phone.keyboard(300);
  // An app that starts while the keyboard is up learns its height from the first answer, without
  // an event.
  expect(await platformChannel.invoke("start")).toMatchObject({ screen: { keyboardHeight: 300 } });
  phone.keyboard(0);
  await Promise.resolve();
  subscription.cancel();
  expect(heights).toEqual([300, 0]);
});

test("an upload carries texts, bytes and files, and ends after its time", async () => {
  const phone = await start();
  const path = "/documents/photo.png";
  await filesChannel.invoke("write", { path, bytes: new Uint8Array([7, 8]) });
  // A reply that never comes, so that only the timeout of 0.01 seconds can end the upload.
  phone.respond("POST /upload", () => new Promise(() => {}));
  const reply = await networkChannel.invoke("postMultiPart", {
    url: "https://api.mirelo.example/upload",
    queryMap: { kind: 2 },
    headers: { "Content-Type": null },
    stringParts: [{ key: "name", type: "string", data: "me", fileName: null, mimeType: null }],
    binaryParts: [],
    fileParts: [{ key: "photo", type: "file", data: path, fileName: "p.png", mimeType: null }],
    timeout: 0.01,
  });
  expect(reply).toEqual({ status_code: 600, error_message: "Timed out" });
  // The tester sees the number 2 as the text "2", and the parts under their keys: a text as
  // itself, a file with its name.
  expect(phone.requests[0]).toMatchObject({
    query: { kind: "2" },
    body: { name: "me", photo: { fileName: "p.png" } },
  });
});

test("an upload arrives where the browser cannot read the files in a request", async () => {
  await start();
  // Imitates such a browser by making every read of a request's bytes fail. The upload still works
  // because the form reaches the service beside the request.
  const read = vi.spyOn(Request.prototype, "arrayBuffer").mockRejectedValue(new TypeError());
  onTestFinished(() => read.mockRestore());
  const data = new Uint8Array([7, 8]);
  const reply = await networkChannel.invoke("postMultiPart", {
    url: "https://api.mirelo.example/qz_user/v1/avatar",
    queryMap: null,
    headers: null,
    stringParts: [],
    binaryParts: [
      { key: "avatar", type: "binary", data, fileName: "a.png", mimeType: "image/png" },
    ],
    fileParts: [],
    timeout: null,
  });
  const { url } = (jsonOf(reply) as { data: { url: string } }).data;
  // Fetches the picture from the address the service gave, to show that the very bytes arrived.
  const picture = await networkChannel.invoke("send", { method: "GET", url });
  expect(picture?.body).toEqual(data);
});

test("a download is kept as a file, and never outside its folder", async () => {
  await start();
  const download = (fileName: string) =>
    networkChannel.invoke("downloadFile", {
      url: "https://www.mirelo.example/avatar/10001.svg",
      fileName,
      path: "pictures",
      headers: null,
    });
  const path = (await download("deer.svg"))?.tempFilePath ?? "";
  const bytes = await filesChannel.invoke("read", { path });
  expect(new TextDecoder().decode(bytes ?? undefined)).toContain("<svg");
  // Two steps up lead out of the download folder. The code is "path" and not "download", so it is
  // the writing that is refused, not the transfer.
  await expect(download("../../documents/deer.svg")).rejects.toMatchObject({ code: "path" });
});

test("the latest place of a player's texture has its picture, then the one before again", async () => {
  const phone = await start();
  const player = document.createElement("canvas");
  // Registers the canvas under the number by which the app asks for its picture.
  phone.surfaces.textures.set(4, player);
  const [small, large] = [document.createElement("div"), document.createElement("div")];
  const leaveSmall = messenger.fill(small, { texture: 4 });
  // An element has one parent at a time, so filling the second place takes the canvas out of the
  // first.
  const leaveLarge = messenger.fill(large, { texture: 4 });
  expect(player.parentElement).toBe(large);
  // The first place is still waiting for the texture and gets the canvas back; when it leaves too,
  // the canvas hangs nowhere.
  leaveLarge();
  expect(player.parentElement).toBe(small);
  leaveSmall();
  expect(player.parentElement).toBeNull();
});

test("the home screen waits for a tap on the app's icon", async () => {
  const frame = new Frame();
  let isOpen = false;
  const opened = frame.showHome().then(() => (isOpen = true));
  // Gives a promise that settled too early the chance to set the flag, so the next check would
  // notice.
  await Promise.resolve();
  expect(isOpen).toBe(false);
  const icon = page.getByRole("button", { name: "Mirelo英语" });
  await icon.click();
  await opened;
  expect(icon.query()).toBeNull();
  // The frame was made by hand here, so the test takes it out of the page itself.
  document.querySelector(".phone")?.remove();
});
