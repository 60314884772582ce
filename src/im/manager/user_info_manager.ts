import { ConfigManager } from "@/common/manager/config_manager";
import { SimpleLruMap } from "@/common/util/lru_map";
import { NotificationCenter } from "@/common/util/notification_center";
import { Retries } from "@/common/util/retries";
import type { FriendInfo, UserStatus } from "@/im/model/friend_info";
import { getUserOnlineStatus, getUsersInfo } from "@/im/util/im_http_util";
import { Live } from "@/toolkit/live";
import { Timer } from "@/toolkit/timer";

type Ids = readonly string[];

const capacity = 1000;
const defaultValidity = 30_000;

/** Undefined until something is known. */
class Entry<T> extends Live<T | undefined> {
  /** When it was last put there. */
  time = -Infinity;

  get isFollowed(): boolean {
    return this.readers.size > 0;
  }
}

class UserCache<T> {
  // A view that shows somebody who has to go asks for them again.
  private readonly entries = new SimpleLruMap<string, Entry<T>>(capacity, {
    doBeforeRemoved: (entry) => entry.changed(),
  });

  entryOf(userId: string): Entry<T> {
    let entry = this.entries.get(userId);
    if (!entry) this.entries.add(userId, (entry = new Entry<T>(undefined)));
    return entry;
  }

  put(userId: string, value: T): void {
    const entry = this.entryOf(userId);
    const isOutdated = entry.time === -Infinity;
    entry.time = performance.now();
    if (isOutdated && value === entry.value) entry.changed();
    else entry.value = value;
  }

  /** Answers who is on screen. */
  outdate(): Ids {
    const { keys } = this.entries;
    for (const userId of keys) this.entryOf(userId).time = -Infinity;
    return keys.filter((userId) => this.entryOf(userId).isFollowed);
  }
}

/** Makes one request of what is asked for within a moment. */
class Batch {
  private ids: string[] = [];
  /** What could not be had: somebody may wait for it. */
  private readonly missed = new Set<string>();
  private readonly retries = new Retries();

  constructor(private readonly fetch: (ids: Ids) => Promise<unknown>) {}

  add(id: string): void {
    const { ids } = this;
    if (ids.includes(id)) return;
    if (ids.length === 0) {
      Timer.once(0, () => {
        this.ids = [];
        void this.run(ids);
      });
    }
    ids.push(id);
  }

  private async run(ids: Ids): Promise<void> {
    if (await this.fetch(ids)) {
      this.retries.reset();
    } else {
      for (const id of ids) this.missed.add(id);
      await this.retries.next();
    }
    for (const id of this.missed) this.add(id);
    this.missed.clear();
  }
}

/**
 * What is known of other users: their profiles and whether they are online. It belongs to no
 * account and outlives a sign-out. A profile is shared by all who ask for it.
 *
 * `userInfo` and `userStatus` answer at once what is there. A view that asks in `build` is built
 * again when that very user's profile or state comes or changes, and by nothing else.
 */
export class UserInfoManager {
  static readonly instance = new UserInfoManager();

  private readonly profiles = new UserCache<FriendInfo>();
  private readonly states = new UserCache<UserStatus>();
  private readonly wantedProfiles = new Batch((userIds) => this.fetchUserInfoList(userIds));
  private readonly wantedStates = new Batch((userIds) => this.fetchUserStatusList(userIds));

  private constructor() {
    // The clock may have stood still while the phone slept.
    NotificationCenter.instance.addObserverWithName(this, "appReturned", () => {
      for (const userId of this.states.outdate()) this.wantedStates.add(userId);
    });
  }

  /** Has a missing profile fetched, together with the others of the moment. */
  userInfo(
    userId: string | undefined,
    { asyncEnabled = true }: { asyncEnabled?: boolean } = {},
  ): FriendInfo | undefined {
    if (!userId) return undefined;
    const info = this.profiles.entryOf(userId).value;
    if (!info && asyncEnabled) this.wantedProfiles.add(userId);
    return info;
  }

  /**
   * An outdated state is answered, too, while a new one is fetched. Without `asyncEnabled` it counts
   * as unknown, and the view that asks has to fetch the new one and build itself again.
   */
  userStatus(
    userId: string | undefined,
    { asyncEnabled = true }: { asyncEnabled?: boolean } = {},
  ): UserStatus | undefined {
    if (!userId) return undefined;
    const state = this.states.entryOf(userId);
    const status = state.value;
    const validity = ConfigManager.instance.config?.userStatusValidInterval ?? defaultValidity;
    if (performance.now() - state.time < validity) return status;
    if (!asyncEnabled) return undefined;
    this.wantedStates.add(userId);
    return status;
  }

  addUserInfo(info: FriendInfo): void {
    // Only a mutual like tells it.
    info.targetUserId ??= this.profiles.entryOf(info.userId).value?.targetUserId;
    this.profiles.put(info.userId, info);
  }

  addUserStatus(userId: string, status: UserStatus): void {
    this.states.put(userId, status);
  }

  // These always ask the service, and answer undefined when it fails.

  async fetchUserInfo(userId: string | undefined): Promise<FriendInfo | undefined> {
    return userId ? (await this.fetchUserInfoList([userId]))?.[0] : undefined;
  }

  async fetchUserStatus(userId: string | undefined): Promise<UserStatus | undefined> {
    return userId ? (await this.fetchUserStatusList([userId]))?.get(userId) : undefined;
  }

  async fetchUserInfoList(userIds: Ids): Promise<FriendInfo[] | undefined> {
    const found = await getUsersInfo({ userIds });
    if (typeof found === "string") return undefined;
    const infos = [...found.values()];
    for (const info of infos) {
      this.addUserInfo(info);
      this.addUserStatus(info.userId, info.onlineStatus);
    }
    return infos;
  }

  async fetchUserStatusList(userIds: Ids): Promise<Map<string, UserStatus> | undefined> {
    const found = await getUserOnlineStatus({ userIds });
    if (typeof found === "string") return undefined;
    for (const [userId, status] of found) this.addUserStatus(userId, status);
    return found;
  }

  /** Also finds users by encoded ids. Nothing of it is kept; it is empty when the service fails. */
  async fetchHybridUserInfoList(
    userIds: readonly (string | undefined)[],
    { encodeUserIds = [] }: { encodeUserIds?: readonly (string | undefined)[] } = {},
  ): Promise<Map<string, FriendInfo>> {
    const found = await getUsersInfo({ userIds, encodeUserIds });
    return typeof found === "string" ? new Map() : found;
  }
}
