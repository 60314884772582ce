/*
 * Runs one quiz event for one player as a chain of phases timed on the service's clock. The
 * questions are fetched first, load works out where the event stands, and from there open,
 * endTime, reveal and flip plan one another through the agenda until the last question goes
 * through close and showResult. Replies come in beside that chain through ask, so a verdict or
 * statistics may arrive in a later phase than the one that asked. Fields such as hasRevival,
 * comingPackets and openAnswers hold what has come, or is still awaited, until it can be shown.
 */
import { HeroAgenda } from "@/word/manager/hero_agenda";
import { bringHeroAnswer } from "@/word/manager/hero_answer_post";
import type { HeroGamePorts, HeroGameView } from "@/word/manager/hero_game_ports";
import { HeroGameReport } from "@/word/manager/hero_game_report";
import { HeroTimetable } from "@/word/manager/hero_timetable";
import type { HeroEvent } from "@/word/model/hero_event";
import {
  type HeroAnswerResponse,
  type HeroAnswerStatistics,
  type HeroQuestion,
  type HeroQuestions,
  noChoice,
} from "@/word/model/hero_question";
import type { HeroRedPacket } from "@/word/model/hero_red_packet";

type HeroPhase =
  | "loading"
  /** Of past questions, before the first one. */
  | "review"
  | "open"
  | "revealed"
  /** The next card takes the place of the current one. */
  | "flipping"
  /** The count-down before the last answer is shown. */
  | "closing"
  | "over";

const flipTime = 400;
/** So much a reply may say otherwise because of its way here. */
const tripTime = 150;
/**
 * Serves twice: the review music stops this long before the first question, and the last answer is
 * held back this long.
 */
const countDownTime = 3000;
/**
 * Counted from the start of close, like countDownTime, so the last answer stands for 6500 - 3000 =
 * 3500 before the result is due.
 */
const resultDelay = 6500;
const tune = "hero_bgm.mp3";

/** One event as a player lives through it. It draws nothing: a page shows what it says. */
export class HeroGame {
  phase: HeroPhase = "loading";
  questions: HeroQuestions | undefined;
  /** The place of the current question. */
  index = 0;
  /** When the review or the time for answering is over, on the service's clock. */
  endsAt = 0;
  /** The player can no longer answer. */
  isWatching = false;
  /** The player's revival cards. */
  cards = 0;
  online = 1;
  heroes = 1;
  fails = 0;
  /** To be shown until `packetDone`. */
  redPackets: readonly HeroRedPacket[] = [];
  /** To be shown until `revivalDone`. */
  showRevival = false;
  /** Who only watches has tapped an option. */
  showWatchTip = false;
  tappedOption: number | undefined;

  private readonly agenda: HeroAgenda;
  private readonly report: HeroGameReport;
  /**
   * Set in load and unset before it, so whatever reads it may run only once the questions are
   * there. The phase check in select keeps taps out until then.
   */
  private times!: HeroTimetable;
  private dropFlip: (() => void) | undefined;
  private dropWatchTip: (() => void) | undefined;
  /**
   * A revival whose verdict came before the answer was shown; showAnswer plays it out.
   */
  private hasRevival = false;
  private comingPackets: readonly HeroRedPacket[] = [];
  /**
   * Answers posted whose verdict or failure is still awaited. The result waits until this is 0.
   */
  private openAnswers = 0;
  private isResultDue = false;
  private isEnded = false;

  constructor(
    readonly event: HeroEvent,
    private readonly ports: HeroGamePorts,
    private readonly view: HeroGameView,
  ) {
    this.agenda = new HeroAgenda(ports, () => view.changed());
    // Bound because HeroGameReport takes the function out of its object and calls it bare, which
    // would lose its this.
    const report = ports.report.bind(ports);
    this.report = new HeroGameReport({ eventId: event.id, enterFrom: ports.enterFrom, report });
  }

  get current(): HeroQuestion | undefined {
    return this.questions?.questions[this.index];
  }

  /** How the visit went, for the report on its end. */
  get leaveType(): string {
    return this.report.result ?? this.questions?.type ?? "only_watch";
  }

  start(): void {
    const { service } = this.ports;
    this.ask(
      service.questions(this.event.id),
      (reply) => this.load(reply),
      () => this.giveUp("获取活动信息失败，请稍后重试"),
    );
    // Without a failure handler the count simply stays 0, and takeVerdict then passes over any
    // revival.
    this.ask(service.cardInfo(), ({ cardCount = 0 }) => (this.cards = cardCount));
  }

  /** Catches up with the clock. To be called when the page is seen again. */
  advance(): void {
    this.agenda.advance();
  }

  /** To be called when the phone may have slept: the service's reply sets the clock right. */
  wake(): void {
    if (this.phase === "over") return;
    // The network may wake later than the app.
    const tryAgain = () => this.agenda.plan(this.ports.now() + 1000, () => this.wake());
    this.ask(this.ports.service.questions(this.event.id), () => this.advance(), tryAgain);
  }

  /**
   * Takes the first tap on an open question and ignores later ones. A choice is stored before it
   * is posted, which also keeps endTime from posting noChoice for the same question.
   */
  select(option: number): void {
    const { current, phase } = this;
    if (phase !== "open" || !current) return;
    if (this.isWatching) {
      this.refuse(option);
    } else if (current.userSelect === undefined) {
      current.userSelect = option;
      this.ports.sound("hero_select_option.mp3", 0.7);
      this.post(current, option);
    }
    this.view.changed();
  }

  packetDone(): void {
    this.redPackets = [];
    this.showResult();
    this.view.changed();
  }

  revivalDone(): void {
    this.showRevival = false;
    this.view.changed();
  }

  /** To be called when the page goes. */
  end(): void {
    this.isEnded = true;
    this.agenda.end();
    this.ports.music(null);
  }

  /** Replies that come after the end do nothing. */
  private ask<T>(
    request: Promise<T | string>,
    take: (reply: T) => void,
    onFailure?: (text: string) => void,
  ): void {
    // A string stands for failure, so T must not itself be a string. The view is told after either
    // outcome, which is why the handlers given to ask need not do it.
    void request.then((reply) => {
      if (this.isEnded) return;
      if (typeof reply === "string") onFailure?.(reply);
      else take(reply);
      this.view.changed();
    });
  }

  private giveUp(text: string): void {
    this.view.toast(text);
    this.view.leave();
  }

  private load(reply: HeroQuestions): void {
    if (!reply.isStarted) return this.giveUp("活动未开始，请稍后重试");
    const { questions, curSequence, remainTime = 1, timestamp = this.ports.now() } = reply;
    this.questions = reply;
    this.isWatching = reply.watchBattle;
    this.online = reply.onlineCnt;
    this.heroes = reply.heroCnt;
    this.fails = reply.failCnt;
    // The service may name a place past the end: index 12 of 10 questions becomes 9, the last one.
    this.index = Math.min(reply.index, questions.length - 1);
    const reviewTime = reply.historyWrongQuestions?.totalDisplayTime ?? 0;
    // Only an event still before its first question gets a review. With a timestamp of 50000 and a
    // display time of 8000, the current question is set to start at 58000.
    const lead = curSequence === 0 ? Math.max(reviewTime, 0) : 0;
    this.times = new HeroTimetable(reply);
    this.times.move(this.index, timestamp + lead);
    if (lead > 0) {
      this.review();
    } else {
      this.ports.music(tune);
      // Joining after the answering time goes straight to reveal and past endTime, so no noChoice
      // is posted for a question the player never saw open.
      if (remainTime <= 0 || curSequence > questions.length) this.reveal();
      else this.open();
    }
    if (reply.index === 0) this.pollOnline();
    this.view.loaded();
  }

  private get nextStart(): number {
    return this.times.startOf(this.index + 1);
  }

  private get isLast(): boolean {
    return this.index + 1 === this.questions?.questions.length;
  }

  private get isNextStarted(): boolean {
    return this.ports.now() >= this.nextStart;
  }

  private review(): void {
    this.phase = "review";
    this.endsAt = this.times.startOf(0);
    this.ports.music("hero_bgm2.mp3");
    this.agenda.plan(this.endsAt - countDownTime, () => this.ports.music(null));
    this.agenda.plan(this.endsAt, () => {
      this.ports.music(tune);
      this.open();
    });
  }

  /**
   * Asks for the online count again and again until the first question shows its answer. Until
   * then everyone online counts as a hero and nobody as failed; a count that arrives after that
   * question is left, or is not above 0, is dropped so that it can't overwrite later figures.
   */
  private pollOnline(): void {
    const first = this.current;
    this.agenda.plan(this.ports.now() + 1000, () => {
      this.ask(this.ports.service.online(this.event.id), (count) => {
        if (this.isLeft(first) || count <= 0) return;
        this.online = count;
        this.heroes = count;
        this.fails = 0;
      });
      if (!first?.showAnswer) this.pollOnline();
    });
  }

  private open(): void {
    this.phase = "open";
    this.endsAt = this.times.endOf(this.index);
    this.agenda.plan(this.endsAt, () => this.endTime());
  }

  /**
   * Closes the time for answering. A player who chose nothing still posts noChoice, so that a
   * verdict comes for this question too; one who only watches posts nothing.
   */
  private endTime(): void {
    const { current } = this;
    if (current && current.userSelect === undefined && !this.isWatching) {
      // Where the app has slept for too long, the question is lost.
      if (this.isNextStarted) {
        this.isWatching = true;
      } else {
        current.userSelect = noChoice;
        this.post(current, noChoice);
      }
    }
    this.reveal();
  }

  /**
   * Answers a watcher's tap with the error sound, a mark on the option for 300 and a tip for 2000.
   * While the tip is up, further taps do nothing.
   */
  private refuse(option: number): void {
    if (this.showWatchTip) return;
    const now = this.ports.now();
    this.playVerdict(false);
    this.tappedOption = option;
    this.showWatchTip = true;
    this.agenda.plan(now + 300, () => (this.tappedOption = undefined));
    this.dropWatchTip = this.agenda.plan(now + 2000, () => (this.showWatchTip = false));
  }

  private playVerdict(isRight: boolean): void {
    this.ports.sound(isRight ? "learn_qa_correct.mp3" : "learn_qa_error.mp3", 0.7);
  }

  private post(question: HeroQuestion, choice: number): void {
    const { ports, agenda, index, times } = this;
    // Counts the current question as well: at index 2 of 10 the sequence is 3 and questionsLeft is
    // 8.
    const questionsLeft = (this.questions?.questions.length ?? 0) - index;
    const answer = { eventId: this.event.id, sequence: index + 1, choice, questionsLeft };
    const verdict = bringHeroAnswer({
      agenda,
      now: () => ports.now(),
      opensAt: times.startOf(index),
      // Read anew at each call, since takeStatistics may move the next start while the answer is
      // still under way.
      closesAt: () => times.startOf(index + 1),
      isConnected: () => ports.isConnected(),
      send: () => ports.service.answer(answer),
    });
    this.openAnswers++;
    // Lowers the count before the outcome is handled and tries the result afterwards, because a
    // late last verdict may be the only thing the result was waiting for.
    const settle = (run: () => void) => {
      this.openAnswers--;
      run();
      this.showResult();
    };
    this.ask(
      verdict,
      (reply) => settle(() => this.takeVerdict(question, reply)),
      (text) => settle(() => this.loseAnswer(question, text)),
    );
  }

  private loseAnswer(question: HeroQuestion, text: string): void {
    this.report.lost(question, text);
    this.view.toast("答题接口出错，进入观战模式");
    this.isWatching = true;
  }

  /** A verdict may come before the answer is shown, after it, or when the next question runs. */
  private takeVerdict(question: HeroQuestion, verdict: HeroAnswerResponse): void {
    const { answer = question.answer, isPass, isRevival, redPackets } = verdict;
    question.answer = answer;
    question.answerRight = isPass;
    if (question.userSelect === answer) this.report.right(question);
    // Reported at once, but played only when the answer is on show, as it would give the verdict
    // away earlier. Otherwise showAnswer picks it up.
    if (isRevival && this.cards > 0) {
      this.report.revived(question);
      if (question.showAnswer) this.revive();
      else this.hasRevival = true;
    }
    if (redPackets.length > 0) this.takePackets(question, redPackets);
    const isInGame = question.userSelect !== noChoice || isRevival;
    if (question.sequence === 1 && isInGame) this.report.joined();
    // While the question is still current, flip turns a failed player into a watcher. A verdict
    // that comes after that moment has to do it here.
    if (!isPass && this.isLeft(question)) this.isWatching = true;
  }

  /** From the flip on, a question is done with. */
  private isLeft(question: HeroQuestion | undefined): boolean {
    return question !== this.current || this.phase === "flipping";
  }

  private takePackets(question: HeroQuestion, packets: readonly HeroRedPacket[]): void {
    this.view.paid();
    this.report.comforted(question, packets);
    this.comingPackets = packets;
    // Before the answer is shown the packets just wait in comingPackets. Then reveal plans them,
    // or showResult brings them out after the last question.
    if (question.showAnswer) this.showPacketsSoon();
  }

  private revive(): void {
    this.hasRevival = false;
    this.cards--;
    this.showRevival = true;
    this.ports.sound("resurrection_card.mp3");
  }

  private reveal(): void {
    // Drops the planned hiding of the tip too, so that it can't cut short a tip on the next
    // question.
    this.dropWatchTip?.();
    this.showWatchTip = false;
    // The last question has no next card to flip to, so it leaves here before any flip is planned.
    if (this.isLast) return this.close();
    this.phase = "revealed";
    this.showAnswer();
    this.planFlip(flipTime);
    if (this.comingPackets.length > 0) this.showPacketsSoon();
  }

  private showAnswer(): void {
    const { current, ports } = this;
    if (!current) return;
    current.showAnswer = true;
    if (this.hasRevival) this.revive();
    // Questions that the app has slept through pass in silence.
    if (!this.isLast && this.isNextStarted) return;
    const { answerRight } = current;
    if (!this.isWatching && answerRight !== undefined) this.playVerdict(answerRight);
    // Taken before the request goes out, as the lower bound for the next start in takeStatistics.
    const sentAt = ports.now();
    this.ask(this.fetchStatistics(), (statistics) =>
      this.takeStatistics(current, statistics, sentAt),
    );
  }

  private fetchStatistics(): Promise<HeroAnswerStatistics | string> {
    const { event, index, ports } = this;
    return ports.service.statistics({ eventId: event.id, sequence: index + 1 });
  }

  private takeStatistics(
    question: HeroQuestion,
    statistics: HeroAnswerStatistics,
    sentAt: number,
  ): void {
    const { answer = question.answer, onlineCnt = this.online, remainTime } = statistics;
    question.answer = answer;
    question.heroAnswerStatistics = statistics;
    this.online = onlineCnt;
    // Late statistics still fill in their own question and the online count, but must not move the
    // timetable of the question that now runs.
    if (question !== this.current) return;
    if (this.isLast) return this.showCounts();
    if (remainTime === undefined) return;
    // The reply was under way for some time, so the start lies between these two.
    const [earliest, latest] = [sentAt + remainTime, this.ports.now() + remainTime];
    // Keeps the planned start if it lies between the two bounds, else takes the nearer one. Sent
    // at 1000 with 5000 remaining and received at 1400, the bounds are 6000 and 6400: a planned
    // 7000 becomes 6400 and is moved, while 6500 differs by only 100 and stays.
    const start = Math.min(Math.max(this.nextStart, earliest), latest);
    if (Math.abs(start - this.nextStart) > tripTime) this.times.move(this.index + 1, start);
    // Replaces the flip that reveal planned, and only while the answer is up; once flipping has
    // begun, a second flip would skip a question.
    if (this.phase === "revealed") this.planFlip(flipTime + 100);
  }

  private showCounts(): void {
    const { failCnt = this.fails, heroCnt = this.heroes } =
      this.current?.heroAnswerStatistics ?? {};
    this.fails = failCnt;
    this.heroes = heroCnt;
  }

  private showPacketsSoon(): void {
    const { extraTime = 0 } = this.questions ?? {};
    this.agenda.plan(this.ports.now() + extraTime - flipTime, () => this.showPackets());
  }

  private showPackets(): void {
    // Packets can be planned and also brought out by showResult. Whichever comes first empties
    // comingPackets, so the other must not blank redPackets.
    if (this.comingPackets.length === 0) return;
    this.redPackets = this.comingPackets;
    this.comingPackets = [];
  }

  private planFlip(lead: number): void {
    this.dropFlip?.();
    this.dropFlip = this.agenda.plan(this.nextStart - lead, () => this.flip());
  }

  private flip(): void {
    // Tests for false alone: with no verdict yet the player goes on, and takeVerdict decides
    // later.
    if (this.current?.answerRight === false) this.isWatching = true;
    this.showCounts();
    this.phase = "flipping";
    const now = this.ports.now();
    // If the next question is over as well, the card is not held for flipTime, so a game that has
    // slept catches up through missed questions without a wait at each.
    const isNextOver = now >= this.times.endOf(this.index + 1);
    this.agenda.plan(isNextOver ? now : now + flipTime, () => {
      this.index++;
      this.open();
    });
  }

  /** The last answer is kept back for a moment. */
  private close(): void {
    const now = this.ports.now();
    this.phase = "closing";
    this.ports.music(null);
    this.agenda.plan(now + countDownTime, () => {
      this.phase = "revealed";
      this.showAnswer();
      this.ports.music(tune);
    });
    this.agenda.plan(now + resultDelay, () => {
      this.isResultDue = true;
      this.showResult();
    });
  }

  /** Does nothing until it is time and nothing else is to come first. */
  private showResult(): void {
    if (!this.isResultDue || this.openAnswers > 0) return;
    this.showPackets();
    // The result stays due while packets are on the page; packetDone clears them and calls this
    // method again.
    if (this.redPackets.length > 0) return;
    // Cleared before the requests go out, so that a later call can't fetch and show the result
    // twice.
    this.isResultDue = false;
    this.phase = "over";
    const { current, event, ports } = this;
    const statistics = current?.heroAnswerStatistics ?? this.fetchStatistics();
    // The joined reply is an array and never a string, so a failure of either part shows only in
    // its own entry and leaves just that figure undefined.
    this.ask(Promise.all([statistics, ports.service.reward(event.id)]), ([counts, share]) => {
      const isPass = current?.answerRight === true;
      const heroes = typeof counts === "string" ? undefined : counts.heroCnt;
      const reward = typeof share === "string" ? undefined : share;
      if (isPass) {
        this.report.passed(reward);
        this.view.paid();
      }
      this.view.showResult({ isPass, heroes, reward });
    });
  }
}
