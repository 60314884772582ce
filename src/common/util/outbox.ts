import type { HttpHeaders } from "@/channels/network";
import type { Reply } from "@/channels/service/route";
import { isNetworkAvailable } from "@/common/plugin/reachability_plugin";
import {
  hasRecord,
  OfLearner,
  recordedStore,
  type Store,
  watchLearner,
} from "@/common/util/learner";
import { NotificationCenter } from "@/common/util/notification_center";
import { LocalSemaphore } from "@/common/util/semaphore";
import { sendUntilAnswered } from "@/common/util/send_until_answered";
import { serviceClock } from "@/common/util/service_clock";
import { Alog } from "@/packages/zr_alog/alog";
import { isMap, parseJson } from "@/toolkit/json";

const tag = "Outbox";
const longestStay = 30 * 24 * 3600 * 1000;

/** A service that comes back is not met by all that has waited at once. */
const repeats = new LocalSemaphore(1);

interface Kind<T, Data> {
  name: string;
  /** With headers by which the service knows an item that it has had already. */
  send: (item: T, headers: HttpHeaders) => Promise<Reply<Data> | string>;
  /** For what was posted before a restart, or before somebody else was here. */
  onLateReply?: (reply: Reply<Data>, item: T) => void;
}

interface Letter<T> {
  readonly id: string;
  readonly item: T;
  readonly time: number;
}

/**
 * What a learner has done, on its way to the service. It lies on the phone until that has answered,
 * so it outlives a lost network and the app.
 */
export class Outbox<T, Data> {
  private readonly underWay = new OfLearner(() => new Set<string>());

  constructor(private readonly kind: Kind<T, Data>) {
    void this.sendKept();
    const { instance: events } = NotificationCenter;
    events.addObserverForName("loginStatusChange", () => void this.sendKept());
  }

  /** Answers the service's reply, however late; undefined once the learner has gone. */
  async post(item: T): Promise<Reply<Data> | undefined> {
    const letter = { id: crypto.randomUUID(), item, time: serviceClock.now() };
    this.underWay.value.add(letter.id);
    const store = this.keep(letter);
    // Who has no record yet has no store either.
    if (hasRecord()) await store;
    return this.deliver(letter, store, true);
  }

  private async deliver(
    { id, item, time }: Letter<T>,
    store: Promise<Store>,
    isNew: boolean,
  ): Promise<Reply<Data> | undefined> {
    const isHere = watchLearner();
    const send = async () => (isHere() ? this.kind.send(item, { "x-request-id": id }) : "");
    // The phone's own clock may be wrong: then no request gets through, and all looks old.
    const isOld = () =>
      serviceClock.isKnown && serviceClock.now() - time > longestStay && isNetworkAvailable();
    let isFirst = isNew;
    const reply = await sendUntilAnswered(
      () => {
        if (!isFirst) return repeats.run(send);
        isFirst = false;
        return send();
      },
      () => isHere() && !isOld(),
    );
    // It waits until she is back, and is answered again for her.
    if (!isHere()) return undefined;
    if (!reply) void Alog.error(tag, `${this.kind.name}: given up after all this time`);
    void store.then((kept) => kept.remove(this.keyOf(id)));
    return reply;
  }

  private async keep(letter: Letter<T>): Promise<Store> {
    const store = await recordedStore();
    void store.setString(this.keyOf(letter.id), JSON.stringify(letter));
    return store;
  }

  private async sendKept(): Promise<void> {
    const isHere = watchLearner();
    const store = recordedStore();
    const kept = await store;
    if (!isHere()) return;
    const { value: underWay } = this.underWay;
    for (const key of kept.keys()) {
      const letter = key.startsWith(this.keyOf("")) && this.read(key, kept);
      if (!letter || underWay.has(letter.id)) continue;
      underWay.add(letter.id);
      void this.deliver(letter, store, false).then(
        (reply) => reply && this.kind.onLateReply?.(reply, letter.item),
      );
    }
  }

  private read(key: string, store: Store): Letter<T> | undefined {
    try {
      const letter = parseJson(store.getString(key) ?? "");
      if (isMap(letter) && typeof letter.id === "string") return letter as unknown as Letter<T>;
    } catch {}
    void Alog.error(tag, `${key} cannot be read`);
    store.remove(key);
    return undefined;
  }

  private readonly keyOf = (id: string) => `outbox/${this.kind.name}/${id}`;
}
