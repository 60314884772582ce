import type { ReactNode } from "react";
import { applyTextScaleFactor } from "@/common/component/text_scale";
import { DevicePlugin } from "@/common/plugin/device_plugin";
import { homeKey } from "@/common/util/home_key";
import { watchLearner } from "@/common/util/learner";
import { locationCheck } from "@/common/util/location_check";
import { LocalSemaphore } from "@/common/util/semaphore";
import type { Showing, ShowOwner } from "@/common/util/show_owner";
import { Alog } from "@/packages/zr_alog/alog";
import { type Animation, cubic, curved, Curves } from "@/toolkit/animation";
import { Completer } from "@/toolkit/completer";
import { measureText } from "@/toolkit/measure";
import { platform } from "@/toolkit/platform";
import { DialogRoute, PopupRoute, type Route } from "@/toolkit/route";
import { Screen } from "@/toolkit/screen";
import { wait } from "@/toolkit/timer";
import type { ViewContext } from "@/toolkit/view_context";

const dialogSemaphore = new LocalSemaphore(1);

/** Set while a dialog or popup of the queue is up or a dialog waits for its turn. */
export let dialogCompleter: Completer | undefined;

class Turn {
  readonly ended = new Completer();
  private readonly isHere = watchLearner();

  constructor(
    readonly route: Route,
    readonly mustBeAnswered = false,
    private readonly isOfPhone = mustBeAnswered,
  ) {}

  /** What was asked for one learner is nothing for the next. */
  get isWanted(): boolean {
    return this.isOfPhone || this.isHere();
  }
}

/** The dialogs and popups of the queue, beginning with the one that is up. */
const turns = new Set<Turn>();

/** The dialogs over the queue. */
const forced = new Set<Turn>();

const defaultBarrierColor = 0x99000000;

interface ShowOptions {
  context: ViewContext | undefined;
  barrierColor?: number | undefined;
  owner?: ShowOwner | undefined;
}

interface DialogOptions extends ShowOptions {
  child?: ReactNode;
  builder?: ((context: ViewContext) => ReactNode) | undefined;
  barrierDismissible?: boolean | undefined;
  /** Shows the dialog at once, over whatever is up. */
  forceShow?: boolean | undefined;
  /** Pages that open meanwhile wait for the answer instead of closing the dialog. */
  mustBeAnswered?: boolean | undefined;
  /** Whoever uses the phone is to see it, as all that must be answered. */
  isOfPhone?: boolean | undefined;
}

/** Whether a dialog would be shown: there is a page, and the app is not about to end. */
export function canShowDialog(): boolean {
  return homeKey.context !== undefined && !locationCheck.showingExitDialog;
}

/**
 * Shows dialogs one at a time, in the order in which they were asked for. Answers what the dialog
 * was closed with, and null when it was closed without a value or not shown.
 */
export async function showCommonDialog<T>(options: DialogOptions): Promise<T | null> {
  const { context, child, builder, forceShow = false, mustBeAnswered = false, owner } = options;
  if (!context || locationCheck.showingExitDialog) {
    void Alog.error("showCommonDialog", "null context found!");
    return null;
  }
  const route = new DialogRoute<T>({
    builder: () => applyTextScaleFactor(child ?? builder?.(context)),
    barrierColor: options.barrierColor ?? defaultBarrierColor,
    barrierDismissible: options.barrierDismissible ?? true,
    barrierLabel: "关闭",
    duration: 150,
  });
  const turn = new Turn(route, mustBeAnswered, options.isOfPhone);
  const showing: Showing = {};
  owner?.add(showing);
  const show = () => push(context, route, showing);
  try {
    await pushPromptGone();
    if (forceShow) return await overQueue(turn, show);
    dialogCompleter ??= new Completer();
    return await inTurn(turn, show);
  } finally {
    owner?.remove(showing);
  }
}

interface PopupOptions extends ShowOptions {
  builder: (context: ViewContext) => ReactNode;
  /** Whether the popup takes its turn among the dialogs. */
  barrier?: boolean | undefined;
}

/** Shows a view that rises from the bottom edge. */
export async function showPopup<T>(options: PopupOptions): Promise<T | null> {
  const { context, builder, barrier = true, barrierColor = defaultBarrierColor, owner } = options;
  if (!context) return null;
  const route = new CommonPopupRoute<T>({
    builder: (popupContext) => applyTextScaleFactor(builder(popupContext)),
    barrierColor,
    barrierLabel: "关闭",
  });
  const showing: Showing = {};
  owner?.add(showing);
  try {
    if (!barrier) return await push(context, route, showing);
    await pushPromptGone();
    return await inTurn(new Turn(route), () => {
      dialogCompleter ??= new Completer();
      return push(context, route, showing);
    });
  } finally {
    owner?.remove(showing);
  }
}

const popupOpening = cubic(0.22, 1, 0.36, 1);
const popupClosing = cubic(0.48, 0.04, 0.52, 0.96);

class CommonPopupRoute<T> extends PopupRoute<T> {
  protected override get position(): Animation {
    return curved(this.animation, popupOpening, popupClosing);
  }
}

async function inTurn<T>(turn: Turn, show: () => Promise<T>): Promise<T | null> {
  turns.add(turn);
  await dialogSemaphore.wait();
  try {
    return turn.isWanted ? await show() : null;
  } finally {
    turns.delete(turn);
    turn.ended.complete();
    dialogCompleter?.complete();
    dialogCompleter = undefined;
    dialogSemaphore.signal();
  }
}

async function overQueue<T>(turn: Turn, show: () => Promise<T>): Promise<T> {
  forced.add(turn);
  try {
    return await show();
  } finally {
    forced.delete(turn);
    turn.ended.complete();
  }
}

/** Closes the dialog that is up, unless the learner must answer it. */
export function closeDialogForPage(): void {
  const [up] = turns;
  if (!up || up.mustBeAnswered) return;
  turns.delete(up);
  up.route.close();
  void Alog.info("open page", "pop dialog");
}

/** Settled with the dialog that the learner must answer before a page may open, if there is one. */
export function answerBeforePage(): Promise<void> | undefined {
  const [up] = turns;
  return [...forced, up].find((turn) => turn?.mustBeAnswered)?.ended.promise;
}

/** Ends once nothing is left that the learner must answer before a page may open. */
export async function allAnswered(): Promise<void> {
  while (answerBeforePage()) await answerBeforePage();
}

async function push<T>(context: ViewContext, route: Route<T>, showing: Showing): Promise<T | null> {
  if (showing.isCancelled) return null;
  showing.route = route;
  return (await context.navigator.push(route)) ?? null;
}

/** On iOS the system may be asking whether the app may send notifications. */
async function pushPromptGone(): Promise<void> {
  if (platform.isIOS) await DevicePlugin.instance.pushDialogCompleter?.promise;
}

/** Closes the route on top, unless it is the main page. */
export function safePopRoute(): void {
  homeKey.context?.navigator.pop();
}

export const dismissAfter = () => wait(3000);

const slideFrom = (x: number, y: number) => (value: number) => {
  const rest = (1 - Curves.fastOutSlowIn(value)) * 100;
  return { transform: `translate(${x * rest}%, ${y * rest}%)` };
};

/** Styles for `Animated` that slide bars and panels in from the side that they are named after. */
export const commonSlideLeft = slideFrom(1, 0);
export const commonSlideBottom = slideFrom(0, 1);
export const commonSlideTop = slideFrom(0, -1);

const screen = new Screen();

/** The longer side of the screen, however the phone is held. */
export const screenHeight = () => Math.max(screen.width, screen.height);
export const screenWidth = () => Math.min(screen.width, screen.height);
export const screenHeightPix = () => screenHeight() * screen.pixelRatio;
export const screenWidthPix = () => screenWidth() * screen.pixelRatio;
export const isLargeScreen = () => screenHeight() > 850;

/** The line height that Android's texts get; elsewhere that of their own style. */
export const textHeightWrapOS = () => (platform.isAndroid ? 1.25 : undefined);

/** The width of the widest word of a text. */
export function getTextWidth(text: string, fontSize: number, fontFamily?: string): number {
  const widths = text.split(/\s+/).map((word) => {
    return measureText(word, { size: fontSize, family: fontFamily }).width;
  });
  return Math.ceil(Math.min(Math.max(...widths), 800));
}

export function containsChinese(text: string | null | undefined): boolean {
  return /[一-龥]/.test(text ?? "");
}

/** Whether pages run on behind the tab bar: on phones whose screen has no home indicator. */
export function shouldFeedTabBarTransparent(bottomPadding = screen.padding.bottom): boolean {
  return platform.isIOS && bottomPadding === 0;
}

export function fixOffsetIfNeeded(originOffset: number): number {
  const { bottom } = screen.padding;
  return shouldFeedTabBarTransparent(bottom) ? originOffset + 49 + bottom : originOffset;
}
