import type { ReactNode } from "react";
import { applyTextScaleFactor } from "@/common/component/text_scale";
import { DevicePlugin } from "@/common/plugin/device_plugin";
import { homeKey } from "@/common/util/home_key";
import { watchLearner } from "@/common/util/learner";
import { locationCheck } from "@/common/util/location_check";
import { LocalSemaphore } from "@/common/util/semaphore";
import type { Showing, ShowOwner } from "@/common/util/show_owner";
import { Alog } from "@/packages/zr_alog/alog";
import { type Animation, cubic, curved } from "@/toolkit/animation";
import { Completer } from "@/toolkit/completer";
import { platform } from "@/toolkit/platform";
import { DialogRoute, PopupRoute, type Route } from "@/toolkit/route";
import type { ViewContext } from "@/toolkit/view_context";

const dialogSemaphore = new LocalSemaphore(1);

/** Set while a dialog or popup of the queue is up or a dialog waits for its turn. */
export let dialogCompleter: Completer | undefined;

class Turn {
  readonly ended = new Completer();
  /** Whether the next one waits for it. */
  holdsQueue = false;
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
  turn.holdsQueue = true;
  try {
    return turn.isWanted ? await show() : null;
  } finally {
    endTurn(turn);
    turn.ended.complete();
  }
}

function endTurn(turn: Turn): void {
  turns.delete(turn);
  if (!turn.holdsQueue) return;
  turn.holdsQueue = false;
  dialogCompleter?.complete();
  dialogCompleter = undefined;
  dialogSemaphore.signal();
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

/** For a page that comes to lie over the dialog that is up: whatever is asked there must not wait. */
export function freeQueueForPage(): void {
  const up = [...turns].find(({ holdsQueue }) => holdsQueue);
  if (up) endTurn(up);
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
