/*
 * Holds callers back until the id can be expected. On iOS the constructor listens for one event,
 * and the callers share its completer; elsewhere the completer stays unused and each call waits a
 * fixed time, chosen by a stored mark. The platform must be known before the instance is first
 * read.
 */
import { deviceIdEvents } from "@/channels/device_id";
import { phoneStore } from "@/common/util/learner";
import { Completer } from "@/toolkit/completer";
import { platform } from "@/toolkit/platform";
import { wait } from "@/toolkit/timer";

const firstTimeKey = "first_time_install";
const firstWait = 2500;
const laterWait = 100;
const longestWait = 5000;

/** The first requests of an installation wait here until the phone has its id. */
export class DIDListenerPlugin {
  private static existing: DIDListenerPlugin | undefined;

  static get instance(): DIDListenerPlugin {
    return (DIDListenerPlugin.existing ??= new DIDListenerPlugin());
  }

  private readonly idKnown = new Completer();

  private constructor() {
    if (!platform.isIOS) return;
    // Bounds the wait when no event comes: after 5000 ms the callers go on without one.
    void wait(longestWait).then(() => this.idKnown.complete());
    const events = deviceIdEvents.stream.listen(
      () => {
        this.idKnown.complete();
        events.cancel();
      },
      () => {},
    );
  }

  async waitingForFetchingDid(): Promise<void> {
    if (platform.isIOS) {
      await this.idKnown.promise;
      return;
    }
    const store = await phoneStore();
    const isFirst = store.getBool(firstTimeKey) ?? true;
    await wait(isFirst ? firstWait : laterWait);
    // Stored after the wait, so a first start that is broken off within its 2500 ms waits long
    // again.
    if (isFirst) await store.setBool(firstTimeKey, false);
  }
}
