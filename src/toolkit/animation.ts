import { cubicBezier, spring } from "motion";
import { Completer } from "@/toolkit/completer";
import { eachFrame } from "@/toolkit/frame";
import { guarded } from "@/toolkit/guarded";

export type Curve = (progress: number) => number;

/** A cubic curve from (0, 0) to (1, 1) with two control points. */
export const cubic: (x1: number, y1: number, x2: number, y2: number) => Curve = cubicBezier;

export const Curves = {
  linear: ((progress) => progress) as Curve,
  ease: cubic(0.25, 0.1, 0.25, 1),
  easeOut: cubic(0, 0, 0.58, 1),
  easeInOut: cubic(0.42, 0, 0.58, 1),
  easeOutCubic: cubic(0.215, 0.61, 0.355, 1),
  easeOutExpo: cubic(0.19, 1, 0.22, 1),
  fastOutSlowIn: cubic(0.4, 0, 0.2, 1),
};

export type AnimationStatus = "dismissed" | "forward" | "reverse" | "completed";

/** A motion over time: where it is after `elapsed` milliseconds, and whether it has ended. */
export type Motion = (elapsed: number) => { value: number; done: boolean };

export interface SpringOptions {
  mass: number;
  stiffness: number;
  damping: number;
}

/** The motion of a spring; `velocity` is in units per second. */
export function springMotion(
  options: SpringOptions & {
    from: number;
    to: number;
    velocity: number;
    /** How near and how slow it must be to have ended. */
    restDelta?: number;
    restSpeed?: number;
  },
): Motion {
  const { from, to, restDelta = 0.001, restSpeed = 0.001, ...physics } = options;
  const generator = spring({
    ...physics,
    keyframes: [from, to],
    restDelta,
    restSpeed,
  });
  return (elapsed) => generator.next(elapsed);
}

/** What an animation drives: views that move, and other animations made from it. */
export interface Animation {
  readonly value: number;
  readonly status: AnimationStatus;
  addListener(listener: () => void): void;
  removeListener(listener: () => void): void;
}

/** `animation` seen through a curve; `reverseCurve` holds for a run that began backwards. */
export function curved(animation: Animation, curve: Curve, reverseCurve = curve): Animation {
  // A run that is turned round keeps its curve until it rests, or the value would jump.
  let runCurve: Curve | undefined;
  return {
    get value() {
      const { status, value } = animation;
      if (status === "dismissed" || status === "completed") runCurve = undefined;
      else runCurve ??= status === "reverse" ? reverseCurve : curve;
      return (runCurve ?? curve)(value);
    },
    get status() {
      return animation.status;
    },
    addListener: (listener) => animation.addListener(listener),
    removeListener: (listener) => animation.removeListener(listener),
  };
}

interface AnimationOptions {
  /** Milliseconds for the whole way from the lower to the upper bound. */
  duration?: number;
  reverseDuration?: number;
  value?: number;
  lowerBound?: number;
  upperBound?: number;
}

const flingSpring: SpringOptions = { mass: 1, stiffness: 500, damping: 2 * Math.sqrt(500) };

/**
 * Moves a value over time. A run returns a promise that ends with the run; it never ends when
 * another run, `stop`, a set value or `dispose` cuts it short.
 */
export class AnimationController implements Animation {
  duration: number;
  reverseDuration: number | undefined;
  readonly lowerBound: number;
  readonly upperBound: number;

  private current: number;
  private currentStatus: AnimationStatus;
  private reportedStatus: AnimationStatus;
  private direction: "forward" | "reverse" = "forward";
  private motion: Motion | undefined;
  /** By its own frames, so that a rest takes no time. */
  private elapsed = 0;
  private lastFrame: number | undefined;
  private isResting = false;
  private run: Completer | undefined;
  private stopFrames: (() => void) | undefined;
  private readonly listeners: (() => void)[] = [];
  private readonly statusListeners: ((status: AnimationStatus) => void)[] = [];

  constructor(options: AnimationOptions = {}) {
    this.duration = options.duration ?? 0;
    this.reverseDuration = options.reverseDuration;
    this.lowerBound = options.lowerBound ?? 0;
    this.upperBound = options.upperBound ?? 1;
    this.current = this.clamp(options.value ?? this.lowerBound);
    this.currentStatus = this.restingStatus();
    this.reportedStatus = this.currentStatus;
  }

  get value(): number {
    return this.current;
  }

  set value(value: number) {
    this.stop();
    this.current = this.clamp(value);
    this.currentStatus = this.restingStatus();
    this.tellListeners();
    this.tellStatus();
  }

  get status(): AnimationStatus {
    return this.currentStatus;
  }

  get isAnimating(): boolean {
    return this.motion !== undefined;
  }

  forward(options: { from?: number } = {}): Promise<void> {
    if (options.from !== undefined) this.value = options.from;
    this.direction = "forward";
    return this.runTo(this.upperBound, this.duration);
  }

  reverse(options: { from?: number } = {}): Promise<void> {
    if (options.from !== undefined) this.value = options.from;
    this.direction = "reverse";
    return this.runTo(this.lowerBound, this.reverseDuration ?? this.duration);
  }

  /** `duration` is that of this run; without it the way takes its share of the controller's. */
  animateTo(target: number, options: { duration?: number; curve?: Curve } = {}): Promise<void> {
    this.direction = target < this.current ? "reverse" : "forward";
    return this.runTo(this.clamp(target), this.duration, options);
  }

  /** Runs from the lower to the upper bound again and again, or there and back. */
  repeat(options: { reverse?: boolean; period?: number } = {}): Promise<void> {
    const period = options.period ?? this.duration;
    const range = this.upperBound - this.lowerBound;
    const offset = range === 0 ? 0 : ((this.current - this.lowerBound) / range) * period;
    this.direction = "forward";
    return this.animateWith((elapsed) => {
      const rounds = (elapsed + offset) / period;
      const progress = rounds % 1;
      const backwards = options.reverse === true && Math.floor(rounds) % 2 === 1;
      const value = this.lowerBound + range * (backwards ? 1 - progress : progress);
      return { value, done: false };
    });
  }

  /** Springs to the end that `velocity` (in values per second) points to. */
  fling(velocity = 1): Promise<void> {
    this.direction = velocity < 0 ? "reverse" : "forward";
    const to = velocity < 0 ? this.lowerBound : this.upperBound;
    const options = { from: this.current, to, velocity, restDelta: 0.01, restSpeed: Infinity };
    return this.animateWith(springMotion({ ...flingSpring, ...options }), to);
  }

  /** Follows `motion`, and rests at `target` when that is given and the motion has ended. */
  animateWith(motion: Motion, target?: number): Promise<void> {
    this.stop();
    const run = new Completer();
    this.run = run;
    this.elapsed = 0;
    this.lastFrame = undefined;
    this.motion = (elapsed) => {
      const step = motion(elapsed);
      return step.done && target !== undefined ? { value: target, done: true } : step;
    };
    this.currentStatus = this.direction;
    this.updateFrames();
    this.tellStatus();
    return run.promise;
  }

  stop(): void {
    this.motion = undefined;
    this.run = undefined;
    this.updateFrames();
  }

  rest(): void {
    this.isResting = true;
    this.updateFrames();
  }

  goOn(): void {
    this.isResting = false;
    this.updateFrames();
  }

  reset(): void {
    this.value = this.lowerBound;
  }

  dispose(): void {
    this.stop();
    this.listeners.length = 0;
    this.statusListeners.length = 0;
  }

  addListener(listener: () => void): void {
    this.listeners.push(listener);
  }

  removeListener(listener: () => void): void {
    removeFirst(this.listeners, listener);
  }

  addStatusListener(listener: (status: AnimationStatus) => void): void {
    this.statusListeners.push(listener);
  }

  removeStatusListener(listener: (status: AnimationStatus) => void): void {
    removeFirst(this.statusListeners, listener);
  }

  private runTo(
    target: number,
    fullDuration: number,
    options: { duration?: number; curve?: Curve } = {},
  ): Promise<void> {
    const from = this.current;
    const range = this.upperBound - this.lowerBound;
    const share = range === 0 ? 0 : Math.abs(target - from) / range;
    const duration = from === target ? 0 : (options.duration ?? fullDuration * share);
    const curve = options.curve ?? Curves.linear;
    if (duration > 0) {
      return this.animateWith((elapsed) => {
        const progress = Math.min(elapsed / duration, 1);
        return { value: from + (target - from) * curve(progress), done: progress === 1 };
      }, target);
    }
    this.stop();
    this.current = target;
    this.currentStatus = this.endStatus();
    if (from !== target) this.tellListeners();
    this.tellStatus();
    return Promise.resolve();
  }

  private updateFrames(): void {
    const wanted = this.motion !== undefined && !this.isResting;
    if (wanted && !this.stopFrames) this.stopFrames = eachFrame((time) => this.step(time));
    if (!wanted && this.stopFrames) {
      this.stopFrames();
      this.stopFrames = undefined;
      this.lastFrame = undefined;
    }
  }

  private step(time: number): void {
    if (!this.motion) return;
    this.elapsed += time - (this.lastFrame ?? time);
    this.lastFrame = time;
    const { value, done } = this.motion(this.elapsed);
    const run = this.run;
    this.current = this.clamp(value);
    if (done) {
      this.stop();
      this.currentStatus = this.endStatus();
    }
    this.tellListeners();
    this.tellStatus();
    if (done) run?.complete();
  }

  private endStatus(): AnimationStatus {
    return this.current === this.lowerBound ? "dismissed" : "completed";
  }

  private restingStatus(): AnimationStatus {
    if (this.current === this.upperBound) return "completed";
    if (this.current === this.lowerBound) return "dismissed";
    return this.direction;
  }

  private clamp(value: number): number {
    return Math.min(Math.max(value, this.lowerBound), this.upperBound);
  }

  private tellListeners(): void {
    for (const listener of [...this.listeners]) {
      if (this.listeners.includes(listener)) guarded(listener);
    }
  }

  private tellStatus(): void {
    const status = this.currentStatus;
    if (status === this.reportedStatus) return;
    this.reportedStatus = status;
    for (const listener of [...this.statusListeners]) {
      if (this.statusListeners.includes(listener)) guarded(() => listener(status));
    }
  }
}

function removeFirst<T>(list: T[], item: T): void {
  const index = list.indexOf(item);
  if (index >= 0) list.splice(index, 1);
}
