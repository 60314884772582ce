/*
 * Sends requests through the network functions to a phone that plays the host, and compares the
 * arguments that reach it and the responses that come back. GET and POST have a plain reply
 * prepared for each test; where the host's raw reply matters, the test sets the answer of the
 * channel itself.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { downloadFile, get, post, postMultiPart } from "@/packages/zr_network/network";
import { type Phone, startPhone } from "../../../demo/phone/phone";

let phone: Phone;
beforeEach(async () => {
  phone = await startPhone({ frame: false });
  // A 404 is a response like others: get resolves with it and does not throw.
  phone.respond("GET /words", { status: 404 });
  phone.respond("POST /words", { body: {} });
});

const url = "https://api.mirelo.example/words";
/**
 * Holds the arguments of the latest call, so it must be read before another request is made.
 */
const sent = () => phone.calls.at(-1)?.args as Record<string, unknown>;
const bytes = (text: string) => new TextEncoder().encode(text);

test("a request carries no more than it was given", async () => {
  await get(url);
  expect(sent()).toEqual({ method: "GET", url });
  await post(url, { body: bytes("cat") });
  expect(sent()).toEqual({ method: "POST", url, body: bytes("cat") });
});

test.each([
  {
    name: "a map as a form",
    options: { body: { word: "猫 & cat", n: null } },
    type: "application/x-www-form-urlencoded; charset=utf-8",
    body: "word=%E7%8C%AB+%26+cat&n=null",
    bodyFields: { word: "猫 & cat", n: "null" },
  },
  {
    name: "an empty map as nothing",
    options: { body: {} },
    type: "application/x-www-form-urlencoded; charset=utf-8",
  },
  {
    name: "a text as plain text",
    options: { body: "猫" },
    type: "text/plain; charset=utf-8",
    body: "猫",
  },
])("a POST sends $name", async ({ options, type, body, bodyFields }) => {
  await post(url, options);
  // A row without body or bodyFields adds neither key, so the empty map must reach the host with
  // its content type alone. In a form, null becomes the text "null".
  expect(sent()).toEqual({
    method: "POST",
    url,
    headers: { "content-type": type },
    ...(body && { body: bytes(body) }),
    ...(bodyFields && { bodyFields }),
  });
});

test("a POST sends a map as JSON where the headers say so, and as no other type", async () => {
  await post(url, { headers: { "Content-Type": "application/json" }, body: { ids: [1] } });
  // The header keeps the spelling the caller gave it and gains the charset; a JSON body brings no
  // bodyFields.
  expect(sent()).toEqual({
    method: "POST",
    url,
    headers: { "Content-Type": "application/json; charset=utf-8" },
    body: bytes('{"ids":[1]}'),
  });
  await expect(post(url, { headers: { "content-type": "text/html" }, body: {} })).rejects.toThrow(
    "text/html",
  );
});

// A status of -1 is read as 600. Without a content type the reply counts as JSON, and a given type
// only gains the charset.
test.each([
  [{ status_code: -1 }, 600, {}],
  [{ status_code: 200, headers: {} }, 200, { "content-type": "application/json;charset=utf-8" }],
  [
    { status_code: 404, headers: { "content-type": "text/html" } },
    404,
    { "content-type": "text/html;charset=utf-8" },
  ],
])("the reply %j is read with status %i", async (reply, statusCode, headers) => {
  phone.answer("kw_network", "send", reply);
  // toMatchObject lets the response have more headers than the row names. A reply without a body
  // gives empty bytes.
  expect(await get(url)).toMatchObject({ statusCode, headers, body: new Uint8Array() });
});

test("a reply's bytes may come as a list of numbers", async () => {
  phone.answer("kw_network", "send", { status_code: 200, body: [...bytes("猫")] });
  expect((await get(url)).body).toEqual(bytes("猫"));
});

test("an upload sorts its parts and leaves the boundary to the host", async () => {
  phone.answer("kw_network", "postMultiPart", { status_code: 200, body: bytes("ok") });
  const response = await postMultiPart(url, {
    headers: {},
    parts: [
      { type: "file", key: "photo", data: "/documents/a.png", fileName: "a.png" },
      { type: "string", key: "name", data: "me" },
    ],
    timeout: 5,
  });
  expect(response.body).toEqual(bytes("ok"));
  const nothing = { fileName: null, mimeType: null };
  expect(sent()).toEqual({
    url,
    queryMap: null,
    headers: { "Content-Type": null },
    stringParts: [{ ...nothing, type: "string", key: "name", data: "me" }],
    binaryParts: [],
    fileParts: [
      { ...nothing, type: "file", key: "photo", data: "/documents/a.png", fileName: "a.png" },
    ],
    timeout: 5,
  });

  phone.answer("kw_network", "postMultiPart", { status_code: 0 });
  // For an upload 0 is an error, while the -1 that send answered above was read as a status.
  await expect(postMultiPart(url, { parts: [] })).rejects.toThrow("Invalid status code 0");
});

test("a failed download answers null", async () => {
  expect(await downloadFile(url, "words.txt")).toBeNull();
  phone.answer("kw_network", "downloadFile", {});
  expect(await downloadFile(url, "words.txt")).toBeNull();
});

test("what is never answered ends by itself, an upload later", async () => {
  const never = () => new Promise<never>(() => {});
  phone.respond("GET /words", never);
  phone.respond("POST /words", never);
  vi.useFakeTimers();
  const ended: string[] = [];
  void get(url).catch(() => ended.push("request"));
  void postMultiPart(url, { parts: [] }).catch(() => ended.push("upload"));
  // The request's limit lies within these 31 seconds, the upload's beyond them but within 121 in
  // all. The async form also lets the promise callbacks run, without which nothing would be
  // pushed.
  await vi.advanceTimersByTimeAsync(31_000);
  expect(ended).toEqual(["request"]);
  await vi.advanceTimersByTimeAsync(90_000);
  expect(ended).toEqual(["request", "upload"]);
  vi.useRealTimers();
});
