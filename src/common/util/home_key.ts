import { Completer } from "@/toolkit/completer";
import { type State, ViewKey } from "@/toolkit/state";

/** The main page, as far as others need it. */
export interface Home extends State {
  readonly selectedIndex: number;
  changeSelectedIndex(index: number): Promise<void>;
  changeSelectedIndexByPush(index: number): Promise<void>;
  setBadge(badge: { tabIndex: number; badgeCount: number }): void;
}

/** The index of the tab "消息". */
export const messagesTab = 3;

/** Reaches the one main page, and through its context the app's navigator. */
export const homeKey = new ViewKey<Home>();

/** Settled once the main page is on the screen and others can open over it. */
export const homeShown = new Completer();
