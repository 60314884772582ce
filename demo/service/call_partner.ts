import { agreed, MessageType } from "@/channels/service/messages";
import { wait } from "@/toolkit/timer";
import { dialogueOf, roles } from "./content/topic_category";
import { partnerScript } from "./partner_script";
import { findTopic } from "./topic_progress";

type Ext = Record<string, string>;

/** What the learner's phone has of the partner besides her messages. */
interface PartnerPicture {
  /** Settled when she has said it. */
  play(voice: string): Promise<void>;
  /** Tells that she can hardly be seen. */
  weaken(): void;
  close(): void;
}

interface Side {
  topic: string;
  role: string;
  /** Tells the learner something. */
  send(type: number, ext: Ext): void;
}

const passingScore = 60;
const { score, challengeOnTopic, exchangeRoles, retry, challenge } = MessageType;
const { retryWithoutSubtitle, exchangeRolesWithoutSubtitle } = MessageType;
const requests = new Set([
  ...[challengeOnTopic, exchangeRoles, retry, challenge],
  ...[retryWithoutSubtitle, exchangeRolesWithoutSubtitle],
]);

const readyTime = 1000;
/** The count before a dialogue, and the moment after it. */
const countdown = 3500;
const pause = 1500;
const breath = 700;
const thinkingTime = 2000;
const askingPeriod = 10_000;
const resendTimes = [3000, 3000, 3000, 5000, 8000, 8000];
/** After a dialogue: until she asks for another one, and until she has to go. */
const askingTime = 45_000;
const restingTime = 600_000;

export const otherRole = (role: string | undefined) => (role === roles[0] ? roles[1] : roles[0]);

/** The other side of a call: somebody who reads, listens and answers as an app would for her. */
export class CallPartner {
  role: string;
  private topic: string;
  private phase: "waiting" | "reading" | "helping" | "resting" = "waiting";
  /** Ends with each round, and what was to come in it with that. */
  private round = new AbortController();
  private rounds = 0;
  private countdownTime = Infinity;
  private index = -1;
  /** How often she has missed the line. */
  private misses = 0;
  private hidesText = false;
  /** Her last score of each line, by the line's name. */
  private readonly scores = new Map<string, Ext>();
  private readonly heard = new Set<string>();
  /** The score that the learner has not received yet. */
  private open: Ext | undefined;
  private picture: PartnerPicture | undefined;
  private isOffline = false;
  /** She thinks about what the learner would like. */
  private isAsked = false;
  /** When she last agreed to something, and what held before it, until that dialogue is over. */
  private own: { time: number; role: string; topic: string } | undefined;

  constructor(private readonly side: Side) {
    this.role = side.role;
    this.topic = side.topic;
  }

  /** The learner is in the room and sees her. */
  enter(picture: PartnerPicture): void {
    this.picture = picture;
    partnerScript.actor = this;
    this.later(readyTime, () => {
      this.tell(MessageType.ready, { ready_time: String(Date.now()), tid: this.topic });
      this.beginRound();
    });
  }

  /** The learner has gone. */
  leave(): void {
    this.round.abort();
    this.picture = undefined;
    if (partnerScript.actor === this) partnerScript.actor = undefined;
  }

  hangUp(): void {
    const { picture } = this;
    this.leave();
    picture?.close();
  }

  loseNetwork(time: number): void {
    this.isOffline = true;
    this.picture?.weaken();
    setTimeout(() => (this.isOffline = false), time);
  }

  tell(type: number, ext: Ext = {}): void {
    if (!this.isOffline) this.side.send(type, ext);
  }

  hear(type: number, ext: Ext): void {
    if (this.isOffline) return;
    if (requests.has(type)) return this.consider(type, ext);
    if (requests.has(type - agreed)) {
      // Of two agreements that cross each other the earlier one holds.
      const { own } = this;
      if (own && Number(ext.request_time) > own.time) return;
      if (own) [this.role, this.topic, this.own] = [own.role, own.topic, undefined];
      if (type === challenge + agreed) this.role = ext.role ?? this.role;
      return this.beginAgreed(type - agreed, ext);
    }
    switch (type) {
      case score:
        return this.onScore(ext);
      case MessageType.scoreReceived:
        if (ext.msg_id === this.open?.msg_id) this.open = undefined;
        return;
      case MessageType.scoreOverdue: {
        const missed = this.scores.get(ext.msg_id ?? "");
        if (missed) this.tell(score, missed);
        return;
      }
      case MessageType.helpFinished:
        return this.endHelp();
      case MessageType.playSentence:
        void this.picture?.play(this.line?.Vid ?? "");
        return;
      case MessageType.topicSwitched:
        return this.takeTopic(ext.tid);
      case MessageType.topicOfDialogue:
        // Who has begun to count first keeps her topic.
        if (Number(ext.time) < this.countdownTime) this.takeTopic(ext.tid);
        return;
      case MessageType.continueFreeChat:
        return this.rest();
    }
  }

  private get lines() {
    const topic = findTopic(this.topic);
    return topic ? dialogueOf(topic) : [];
  }

  private get line() {
    return this.lines[this.index];
  }

  /** By which both sides know the line. */
  private get lineId(): string {
    return `${this.topic}_${this.index}`;
  }

  private takeTopic(topic: string | undefined): void {
    if (topic) this.topic = topic;
  }

  private later(time: number, act: () => void): void {
    const { signal } = this.round;
    setTimeout(() => signal.aborted || act(), time);
  }

  // The dialogue.

  private endRound(): void {
    this.round.abort();
    this.round = new AbortController();
    this.open = undefined;
  }

  private beginRound({ hidesText = false } = {}): void {
    this.endRound();
    this.rounds++;
    this.phase = "waiting";
    this.index = -1;
    this.hidesText = hidesText;
    this.scores.clear();
    this.heard.clear();
    this.countdownTime = Date.now();
    const time = String(this.countdownTime);
    this.tell(MessageType.topicOfDialogue, { tid: this.topic, time });
    this.later(countdown, () => {
      this.phase = "reading";
      this.nextLine();
    });
  }

  private nextLine(): void {
    this.index++;
    this.misses = 0;
    if (this.line) this.takeTurn();
    else this.rest();
  }

  private takeTurn(): void {
    if (this.line?.Role === this.role) this.later(breath, () => void this.read());
    else this.listen();
  }

  private async read(): Promise<void> {
    const { line, index, misses, round } = this;
    const reading = partnerScript.readingOf(index, misses);
    if (!line || reading === "silent") return;
    await this.picture?.play(line.Vid);
    await wait(breath);
    if (!round.signal.aborted) this.onRead(reading);
  }

  private onRead(points: number): void {
    const isPassed = points >= passingScore;
    this.misses = isPassed ? 0 : this.misses + 1;
    // Who began without the text may try once more.
    const extra = this.hidesText ? 1 : 0;
    const needHelp = this.misses === 2 + extra;
    const failed = this.misses === 4 + extra;
    const ext = {
      score: String(points),
      index: String(this.index),
      need_help: String(needHelp),
      failed: String(failed),
      msg_id: `${this.lineId}_${this.misses}`,
    };
    this.scores.set(this.lineId, ext);
    this.open = ext;
    this.sendOpen(ext);
    if (isPassed) this.later(pause, () => this.nextLine());
    else if (failed) this.later(pause, () => this.rest());
    else if (needHelp) this.askForHelp();
    else this.later(pause, () => void this.read());
  }

  private sendOpen(ext: Ext, times = 0): void {
    if (this.open !== ext) return;
    this.tell(score, ext);
    const time = resendTimes[times];
    if (time) this.later(time, () => this.sendOpen(ext, times + 1));
  }

  /** Asks for a score that does not come, until it does. */
  private listen(patience = (this.line?.Duration ?? 0) + thinkingTime): void {
    const { lineId, heard } = this;
    const { size } = heard;
    this.later(patience, () => {
      if (heard.size !== size) return;
      this.tell(MessageType.scoreOverdue, { msg_id: lineId });
      this.listen(askingPeriod);
    });
  }

  private onScore({ msg_id: id = "", index, ...ext }: Ext): void {
    const line = Number(index ?? this.index);
    // What comes too early is not answered, so that it comes again.
    if (this.heard.has(id) || this.phase !== "reading" || line > this.index) return;
    this.heard.add(id);
    this.tell(MessageType.scoreReceived, { msg_id: id });
    if (line < this.index) return;
    if (Number(ext.score) >= passingScore) this.later(pause, () => this.nextLine());
    else if (ext.failed === "true") this.later(pause, () => this.rest());
    else if (ext.need_help === "true") this.help();
    else this.listen();
  }

  // Help: both hear how the line sounds, and who has missed it reads it again.

  private help(): void {
    this.phase = "helping";
    this.later(2 * (this.line?.Duration ?? 0), () => this.endHelp());
  }

  private askForHelp(): void {
    this.phase = "helping";
    this.later(thinkingTime, () => this.tell(MessageType.playSentence));
    this.later(thinkingTime + (this.line?.Duration ?? 0), () => {
      this.tell(MessageType.helpFinished);
      this.endHelp();
    });
  }

  private endHelp(): void {
    if (this.phase !== "helping") return;
    this.phase = "reading";
    this.takeTurn();
  }

  // What comes after it.

  private rest(): void {
    this.endRound();
    this.phase = "resting";
    this.own = undefined;
    const wishes = [exchangeRolesWithoutSubtitle, exchangeRoles, retryWithoutSubtitle, retry];
    const wish = wishes[(this.rounds - 1) % wishes.length] ?? retry;
    this.later(askingTime, () => this.tell(wish));
    this.later(restingTime, () => this.hangUp());
  }

  private consider(type: number, ext: Ext): void {
    // Who agreed to two things would begin another round than the learner.
    if (this.isAsked || this.phase === "waiting") return;
    if (partnerScript.answerTo(type) === "ignore") return;
    this.isAsked = true;
    const { rounds } = this;
    // The dialogue may end meanwhile, but not the call. The learner may have agreed to hers first.
    setTimeout(() => {
      this.isAsked = false;
      if (!this.picture || rounds !== this.rounds) return;
      const { tid = "", star = "", role = "" } = ext;
      const answer: Record<number, Ext> = {
        [challengeOnTopic]: { tid, star },
        [challenge]: { star, role },
      };
      this.own = { time: Date.now(), role: this.role, topic: this.topic };
      this.tell(type + agreed, { ...answer[type], request_time: String(this.own.time) });
      if (type === challenge) this.role = otherRole(role);
      this.beginAgreed(type, ext);
    }, thinkingTime);
  }

  private beginAgreed(type: number, { tid, star }: Ext): void {
    if (type === challengeOnTopic) this.takeTopic(tid);
    if (type === exchangeRoles || type === exchangeRolesWithoutSubtitle)
      this.role = otherRole(this.role);
    const isWithoutText = type === retryWithoutSubtitle || type === exchangeRolesWithoutSubtitle;
    this.beginRound({ hidesText: isWithoutText || (!!star && Number(star) % 3 === 0) });
  }
}
