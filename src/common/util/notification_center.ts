import type { User } from "@/common/model/user";
import { Stream, type Subscription } from "@/toolkit/stream";

/** The app's events, and what each brings along. */
interface Events {
  accountInfoChange: User;
  appStarDialogFinished: null;
  /** The app is in front again after more than a minute: another day may have begun. */
  appReturned: null;
  balanceChangeWhenNotLogin: null;
  bottomSheetGestureEnd: null;
  /** The ids of the courses. */
  buyOrRedeemCourse: string[];
  /** The service has the result of a dubbing, perhaps long after its page has gone. */
  challengePassed: null;
  /** Whether the plan is another one. */
  chatPlanChanged: boolean;
  current_topic_changed: null;
  endVideoChat: null;
  enterFirstHierarchy: null;
  enterWordTab: null;
  /** The id of the other one. */
  friendshipChanged: string;
  /** The id of the course. */
  gotoClass: string;
  /** Whether there is a live quiz. */
  heroEventsFetched: boolean;
  hero_countdown: null;
  hero_finish: null;
  hero_start: null;
  imLoginStatusChange: boolean;
  improvedCountChanged: null;
  leaveFirstHierarchy: null;
  loginStatusChange: boolean;
  matchFailedNotification: null;
  messageUnreadCount: number;
  payResult: string;
  recentMissionsChanged: null;
  recentTopicsChanged: null;
  refreshHomePage: null;
  startNotification: null;
  /** The index of the tab. */
  tabBarItemDoubleTap: number;
  updateLearningRecord: { login_status_change: boolean };
  updatePlanShareContent: null;
}

type EventName = keyof Events;

interface CustomNotification<N extends EventName = EventName> {
  readonly name: N;
  readonly data: Events[N] | null;
}

type Handler<N extends EventName> = (notification: CustomNotification<N>) => void;

/**
 * The app's named events. A handler runs after the code that posted the event; an event that
 * nobody observes yet is lost.
 */
export class NotificationCenter {
  static readonly instance = new NotificationCenter();

  private readonly channels = new Map<EventName, Stream<CustomNotification>>();
  private readonly registrations = new Map<object, Subscription[]>();

  private constructor() {}

  /** The caller cancels the subscription itself. */
  addObserverForName<N extends EventName>(name: N, handler: Handler<N>): Subscription {
    const channel = this.channels.get(name) ?? new Stream<CustomNotification>();
    this.channels.set(name, channel);
    return channel.listen(handler as Handler<EventName>);
  }

  /** The handler stays until `removeObserver(observer)`. */
  addObserverWithName<N extends EventName>(observer: object, name: N, handler: Handler<N>): void {
    const subscriptions = this.registrations.get(observer) ?? [];
    this.registrations.set(observer, subscriptions);
    subscriptions.push(this.addObserverForName(name, handler));
  }

  removeObserver(observer: object): void {
    for (const subscription of this.registrations.get(observer) ?? []) subscription.cancel();
    this.registrations.delete(observer);
  }

  postNotificationWithName<N extends EventName>(
    name: N,
    { data }: { data?: Events[N] | null } = {},
  ): void {
    this.channels.get(name)?.add({ name, data: data ?? null });
  }
}
