import { MessageType } from "@/channels/service/messages";
import { addFriends, fillChat } from "../service/crowd";
import { welcome } from "../service/first_chats";
import { say } from "../service/partners";
import { people } from "../service/people";
import { store } from "../service/store";
import { invite, notify, tell } from "../service/tell";

interface Messenger {
  /** Whose messages the phone shows. */
  user(): string;
  endToken(): void;
}

/** What partners do when a tester wants it. Each trick settles once its messages are on their way. */
export class ImTricks {
  constructor(private readonly messenger: Messenger) {}

  say(partner: string, text: string): Promise<void> {
    return this.act((user) => say(partner, user, text));
  }

  /** One of the messages that are no text, as 20014, a mutual like, or 20015, the end of it. */
  tell(partner: string, type: number, ext?: Record<string, string>): Promise<void> {
    return this.act((user) => tell(partner, user, type, { ext }));
  }

  request(person: string): Promise<void> {
    return this.tell(person, MessageType.friendRequest);
  }

  invite(person: string): Promise<void> {
    return this.act((user) => invite(person, user));
  }

  /**
   * In `ext` are "buttons", "schema" and what else a notice can have. Other types are what else the
   * service says, as 20023, a dialog, or 20020, which ends a call.
   */
  notice(text: string, ext?: Record<string, string>, type?: number): Promise<void> {
    return this.act((user) => notify(user, text, { ext, type }));
  }

  /** 0 offline, 1 online, 2 in a call. */
  async online(person: string, state: number): Promise<void> {
    await store.load();
    const known = people.get(person);
    if (known) people.put({ ...known, state });
  }

  /** Adds `count` messages to a chat, all of them read. */
  async fill(user: string, partner: string, count: number): Promise<void> {
    await store.load();
    welcome(user);
    fillChat(user, partner, count);
    await store.saved();
  }

  /** Adds `count` new people with whom the user has written. */
  async befriend(user: string, count: number): Promise<void> {
    await store.load();
    welcome(user);
    addFriends(user, count);
    await store.saved();
  }

  /** The messenger no longer takes the token, and asks for another. */
  refuseToken(): void {
    this.messenger.endToken();
  }

  private async act(act: (user: string) => unknown): Promise<void> {
    await store.load();
    const user = this.messenger.user();
    welcome(user);
    act(user);
    await store.saved();
  }
}
