/*
 * Joins the areas into one Hono app. A request waits until the store is loaded, passes
 * `answerOnce` and reaches the area whose route matches, and its reply waits for the store to be
 * saved. Hono runs what matches in the order of registration, so both `use` calls have to stay
 * above the routes. The areas are mounted at the root, since their routes already carry full
 * paths.
 */
import { Hono } from "hono";
import { answerOnce } from "./answer_once";
import { calls } from "./calls";
import { challenge } from "./challenge";
import { chatPlan } from "./chat_plan";
import { course } from "./course";
import { deck } from "./deck";
import { dialogues } from "./dialogues";
import { download } from "./download";
import { effects } from "./effects";
import { feedback } from "./feedback";
import { gameRoutes } from "./games";
import { hero } from "./hero";
import { identity } from "./identity";
import { im } from "./im";
import { location } from "./location";
import { pay } from "./pay";
import { pictures } from "./pictures";
import { profile } from "./profile";
import { redeem } from "./redeem";
import { rtc } from "./rtc";
import { settings } from "./settings";
import { share } from "./share";
import { shortVideos } from "./short_videos";
import { speech } from "./speech";
import { store } from "./store";
import { study } from "./study";
import { terms } from "./terms";
import { topics } from "./topics";
import { user } from "./user";
import { website } from "./website";
import { words } from "./words";

/** Where the app finds the service; all these hosts are this one program. */
export const serviceHosts: ReadonlySet<string> = new Set([
  "api.mirelo.example",
  "settings.mirelo.example",
  "feed.mirelo.example",
  "ugc.mirelo.example",
  "feedback.mirelo.example",
  "www.mirelo.example",
  "carrier.mirelo.example",
  "cdn1.mirelo.example",
  "cdn2.mirelo.example",
  "cdn3.mirelo.example",
]);

interface Sent {
  /** What the request uploads: WebKit cannot read the files in a `Request` of its own page. */
  form?: FormData | undefined;
}

/** Each area of the service has a file with its routes. */
export const service = new Hono<{ Bindings: Sent | undefined }>();

service.use(async ({ env, req }, next) => {
  // Hono's `parseBody` looks in this cache before it reads the request, so the areas get an
  // uploaded form without knowing of the detour.
  if (env?.form) req.bodyCache.formData = env.form;
  // Handlers read their tables without waiting, so the data has to be there before the first of
  // them runs.
  await store.load();
  await next();
  // They do not wait for what they write either; the reply is held until this resolves.
  await store.saved();
});
service.use(answerOnce);
service.route("/", user);
service.route("/", terms);
service.route("/", pay);
service.route("/", redeem);
service.route("/", profile);
service.route("/", settings);
service.route("/", share);
service.route("/", course);
service.route("/", challenge);
service.route("/", words);
service.route("/", shortVideos);
service.route("/", hero);
service.route("/", rtc);
service.route("/", calls);
service.route("/", dialogues);
service.route("/", deck);
service.route("/", study);
service.route("/", chatPlan);
service.route("/", topics);
service.route("/", gameRoutes);
service.route("/", im);
service.route("/", location);
service.route("/", website);
service.route("/", pictures);
service.route("/", effects);
service.route("/", speech);
service.route("/", feedback);
service.route("/", identity);
service.route("/", download);
// `context.notFound()` inside an area ends here too, such as for an unknown withdrawal.
service.notFound((context) => {
  console.warn(`The service has no ${context.req.method} ${context.req.path}`);
  return context.text("Not found", 404);
});
