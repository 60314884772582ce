import { createRef, type RefObject } from "react";
import type { AnimationController } from "@/toolkit/animation";

interface Point {
  x: number;
  y: number;
}

const origin: Point = { x: 0, y: 0 };
const slideTime = 250;
const flickSpeed = 200;
const farEnough = 0.4;

const clamp = (value: number) => Math.min(Math.max(value, 0), 1);

/**
 * Where the card on top of a deck is: under a finger, on its way out or back in its place. It moves
 * what the references name, and builds nothing.
 */
export class CardMotion {
  readonly deck = createRef<HTMLDivElement>();
  readonly topCard = createRef<HTMLDivElement>();
  readonly underCard = createRef<HTMLDivElement>();
  readonly likeStamp = createRef<HTMLDivElement>();
  readonly dislikeStamp = createRef<HTMLDivElement>();
  /** From the choice to the next card. */
  isThrowing = false;
  private offset = origin;
  private from = origin;
  private to = origin;
  /** Where the finger holds the card, in shares of its size. */
  private hold: Point | undefined;

  constructor(
    private readonly slide: AnimationController,
    private readonly stamp: AnimationController,
  ) {
    slide.addListener(() => {
      const { from, to } = this;
      const { value } = slide;
      this.moveTo({ x: from.x + (to.x - from.x) * value, y: from.y + (to.y - from.y) * value });
    });
    stamp.addListener(() => this.place());
  }

  private get width(): number {
    return this.deck.current?.offsetWidth ?? 1;
  }

  /** To the right is a like. */
  get isLike(): boolean {
    return this.offset.x > 0;
  }

  get isAtRest(): boolean {
    return !this.isThrowing && this.offset === origin;
  }

  /** A finger has come down there. */
  grab(place: Point): void {
    this.hold = place;
  }

  moveBy({ x, y }: Point): void {
    if (this.hold) this.moveTo({ x: this.offset.x + x, y: this.offset.y + y });
  }

  private moveTo(offset: Point): void {
    this.offset = offset;
    this.place();
  }

  /** Whether a finger that lets go at this speed throws the card out. */
  isThrownAt(speed: number): boolean {
    const { x } = this.offset;
    return x !== 0 && (Math.abs(x) > farEnough * this.width || Math.abs(speed) > flickSpeed);
  }

  /** Stamps the card, as a button does before the card goes. */
  async showChoice(isLike: boolean): Promise<void> {
    this.isThrowing = true;
    this.hold = undefined;
    this.offset = this.to = { x: isLike ? 1 : -1, y: 0 };
    await this.stamp.forward({ from: 0 });
  }

  slideBack(): Promise<void> {
    return this.run(origin);
  }

  slideOut(): Promise<void> {
    const { x, y } = this.offset;
    const end = x < 0 ? -this.width : this.width;
    return this.run({ x: end, y: (end * y) / x });
  }

  private async run(to: Point): Promise<void> {
    this.isThrowing = true;
    this.from = this.offset;
    this.to = to;
    const way = Math.abs(to.x - this.from.x) || Math.abs(to.y - this.from.y);
    this.slide.duration = Math.floor((slideTime * way) / this.width);
    await this.slide.forward({ from: 0 });
  }

  /** The card on top, perhaps another one, is in its place. */
  settle(): void {
    this.hold = undefined;
    this.isThrowing = false;
    this.offset = this.from = this.to = origin;
    this.stamp.value = 0;
  }

  /** Puts everything where the card on top has it. */
  place(): void {
    const { offset, hold, width } = this;
    const rate = offset.x / width;
    const lean = hold ? 1 - 2 * hold.y : 0.6;
    const top = this.topCard.current;
    if (top) {
      top.style.transformOrigin = hold ? `${hold.x * 100}% ${hold.y * 100}%` : "";
      top.style.opacity = "1";
      top.style.transform = `translate(${offset.x}px, ${offset.y}px) rotate(${(rate / 3) * lean}rad)`;
    }
    const under = this.underCard.current;
    if (under) {
      const near = clamp(Math.abs(rate));
      under.style.transform = `scale(${0.9 + 0.1 * near})`;
      under.style.opacity = String(0.6 + 0.4 * near);
    }
    const stamped = this.isThrowing && !hold ? this.stamp.value : 0;
    const show = (stamp: RefObject<HTMLDivElement | null>, side: number) => {
      const opacity = Math.max(this.to.x * side > 0 ? stamped : 0, clamp(8 * rate * side));
      if (stamp.current) stamp.current.style.opacity = String(opacity);
    };
    show(this.likeStamp, 1);
    show(this.dislikeStamp, -1);
  }
}
