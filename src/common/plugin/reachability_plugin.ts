import { reachabilityChannel, reachabilityEvents } from "@/channels/reachability";
import { Completer } from "@/toolkit/completer";
import { Stream, type Subscription } from "@/toolkit/stream";
import { Timer } from "@/toolkit/timer";

/** The host sends these numbers. */
export enum NetworkStatus {
  notReachable,
  reachableViaWiFi,
  reachableViaWWAN,
}

/** How the phone is connected. */
export class ReachabilityPlugin {
  static readonly instance = new ReachabilityPlugin();

  /** The last known status; unset until the first one is read. */
  networkStatus: NetworkStatus | undefined;
  /** How many have come since the app started. */
  connections = 0;

  private changes: Subscription | undefined;

  readonly onReachabilityChanged: Stream<NetworkStatus> = new Stream({
    onListen: () => {
      this.changes = reachabilityEvents.stream.listen(
        (value) => {
          const status = parseStatusValue(value);
          if (status !== NetworkStatus.notReachable) this.connections++;
          this.onReachabilityChanged.add(status);
        },
        (error) => this.onReachabilityChanged.addError(error),
      );
    },
    onCancel: () => this.changes?.cancel(),
  });

  private constructor() {}

  /** Calls `callback` whenever the phone gets another connection, not for the one it has. */
  whenConnected(callback: () => void): Subscription {
    return this.onReachabilityChanged.listen((status) => {
      if (status !== NetworkStatus.notReachable) callback();
    });
  }

  /** Settles with the next connection, or after `patience`; answers whether there was one. */
  async nextConnection(patience = Infinity): Promise<boolean> {
    const ended = new Completer<boolean>();
    const connections = this.whenConnected(() => ended.complete(true));
    const timer = Timer.once(patience, () => ended.complete(false));
    const isConnected = await ended.promise;
    connections.cancel();
    timer.cancel();
    return isConnected;
  }

  /** Asks the host. */
  async currentReachabilityStatus(): Promise<NetworkStatus> {
    return parseStatusValue(await reachabilityChannel.invoke("currentReachabilityStatus"));
  }

  /** Keeps `networkStatus` current from now on. */
  async listenNetStatusChange(): Promise<void> {
    this.onReachabilityChanged.listen((status) => {
      this.networkStatus = status;
    });
    const first = await this.currentReachabilityStatus();
    // A change may have come meanwhile.
    this.networkStatus ??= first;
  }
}

export function parseStatusValue(value: unknown): NetworkStatus {
  if (!Number.isInteger(value)) return NetworkStatus.notReachable;
  return Math.min(Math.max(Number(value), 0), NetworkStatus.reachableViaWWAN);
}

/** Also true while nothing is known. */
export function isNetworkAvailable(): boolean {
  return ReachabilityPlugin.instance.networkStatus !== NetworkStatus.notReachable;
}

export function isNetworkNotAvailable(): boolean {
  return !isNetworkAvailable();
}
