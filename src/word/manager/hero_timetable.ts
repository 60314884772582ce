import type { HeroQuestions } from "@/word/model/hero_question";

/** When each question of an event starts and ends, on the service's clock. */
export class HeroTimetable {
  private readonly starts: number[] = [];

  constructor(private readonly event: HeroQuestions) {}

  /** Behind the last question stands the time at which no more answers are taken. */
  startOf(index: number): number {
    return this.starts[index] ?? 0;
  }

  endOf(index: number): number {
    return this.startOf(index) + (this.event.questions[index]?.duration ?? 0);
  }

  /** Sets the start of a question. The later ones move with it. */
  move(index: number, start: number): void {
    const { questions, extraTime } = this.event;
    this.starts[index] = start;
    for (let place = index; place < questions.length; place++) {
      this.starts[place + 1] = this.endOf(place) + extraTime;
    }
  }
}
