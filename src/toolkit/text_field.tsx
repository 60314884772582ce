import { createRef, type KeyboardEvent, type MouseEvent, type ReactNode } from "react";
import { css } from "@/toolkit/color";
import { afterFrame } from "@/toolkit/frame";
import { State } from "@/toolkit/state";
import { type TextStyle, textStyle } from "@/toolkit/text";

interface TextFieldProps extends TextStyle {
  /** The text at first; later ones are set by `text`. */
  initialText?: string | undefined;
  placeholder?: string | undefined;
  placeholderColor?: number | undefined;
  /** What the field is for, when no placeholder says it. */
  label?: string | undefined;
  keyboard?: "text" | "number" | "decimal" | "phone" | undefined;
  /** What the keyboard's last key says. */
  action?: "done" | "send" | "search" | "next" | undefined;
  align?: "left" | "center" | "right" | undefined;
  maxLength?: number | undefined;
  /** The most lines that show at once; a field of one line takes no line ends. */
  maxLines?: number | undefined;
  caretColor?: number | undefined;
  autofocus?: boolean | undefined;
  enabled?: boolean | undefined;
  /** Cleans what is typed; it gets the text before, inside and after the selection by turns. */
  formatter?: ((text: string) => string) | undefined;
  onChanged?: ((text: string) => void) | undefined;
  onSubmitted?: ((text: string) => void) | undefined;
  onFocusChanged?: ((hasFocus: boolean) => void) | undefined;
}

/** Between the field and the keyboard. */
const spaceBelow = 16;
const keyboards = { text: "text", number: "numeric", decimal: "decimal", phone: "tel" } as const;

/**
 * Where the learner types. Its look is the caller's: it has no frame and no room of its own. It
 * takes its taps as a `Tap` does.
 */
export class TextField extends State<TextFieldProps> {
  private readonly element = createRef<HTMLInputElement & HTMLTextAreaElement>();
  private toldText = "";

  get text(): string {
    return this.element.current?.value ?? this.props.initialText ?? "";
  }

  set text(text: string) {
    if (!this.element.current || this.text === text) return;
    this.element.current.value = text;
    this.tell();
  }

  get hasFocus(): boolean {
    return this.element.current !== null && document.activeElement === this.element.current;
  }

  /** The keyboard comes up with it. */
  focus(): void {
    this.element.current?.focus({ preventScroll: true });
  }

  blur(): void {
    this.element.current?.blur();
  }

  select(start: number, end = start): void {
    this.element.current?.setSelectionRange(start, end);
  }

  /** Puts a text in place of what is selected. */
  insert(text: string): void {
    const field = this.element.current;
    if (!field) return;
    field.setRangeText(text, field.selectionStart ?? 0, field.selectionEnd ?? 0, "end");
    this.edit();
  }

  protected override initState(): void {
    this.toldText = this.props.initialText ?? "";
    if (this.props.autofocus) queueMicrotask(() => this.mounted && this.focus());
  }

  override componentDidMount(): void {
    super.componentDidMount();
    this.grow();
    const animation = this.context.route?.animation;
    animation?.addStatusListener(this.showAboveKeyboard);
    this.own(() => animation?.removeStatusListener(this.showAboveKeyboard));
  }

  protected override didChangeDependencies(): void {
    afterFrame(this.showAboveKeyboard);
  }

  /** Makes room for the keyboard in the list around the field that has the focus. */
  private readonly showAboveKeyboard = (): void => {
    const { route, screen } = this.context;
    const field = this.element.current;
    const list = field?.closest<HTMLElement>(".scroll-view");
    const app = field?.closest(".app")?.getBoundingClientRect();
    // What moves in is measured once it is in place.
    const isInPlace = !route || route.animation.status === "completed";
    if (!field || !list || !app || !this.hasFocus || !isInPlace) return;
    const edge = app.bottom - screen.keyboardHeight - spaceBelow;
    const covered = list.getBoundingClientRect().bottom - edge;
    const room = screen.keyboardHeight > 0 ? Math.max(covered, 0) : 0;
    list.style.setProperty("--keyboard-room", `${room}px`);
    const hidden = field.getBoundingClientRect().bottom - edge;
    if (room > 0 && hidden > 0) list.scrollBy({ top: hidden, behavior: "smooth" });
  };

  private changeFocus(hasFocus: boolean): void {
    if (hasFocus) this.showAboveKeyboard();
    else
      this.element.current
        ?.closest<HTMLElement>(".scroll-view")
        ?.style.removeProperty("--keyboard-room");
    this.props.onFocusChanged?.(hasFocus);
  }

  // A text that an input method still works on must not be touched.
  private onInput(isComposing: boolean): void {
    if (isComposing) this.tell();
    else this.edit();
  }

  private edit(): void {
    this.clean();
    this.tell();
  }

  // An input method ends with an event of its own, which mostly changes nothing more.
  private tell(): void {
    this.grow();
    const { text } = this;
    if (text === this.toldText) return;
    this.toldText = text;
    this.props.onChanged?.(text);
  }

  private clean(): void {
    const field = this.element.current;
    if (!field) return;
    const { formatter = (text: string) => text, maxLength = Infinity } = this.props;
    const { value, selectionStart, selectionEnd, selectionDirection } = field;
    const start = selectionStart ?? value.length;
    const end = selectionEnd ?? value.length;
    const inside = formatter(value.slice(start, end));
    const after = formatter(value.slice(end));
    // What was typed ends at the selection: a full field takes no more of it.
    const room = Math.max(maxLength - Array.from(inside + after).length, 0);
    const before = Array.from(formatter(value.slice(0, start)))
      .slice(0, room)
      .join("");
    const text = before + inside + after;
    if (text === value) return;
    field.value = text;
    const last = before.length + inside.length;
    field.setSelectionRange(before.length, last, selectionDirection ?? "none");
  }

  /** A field of several lines is as high as its text, up to its most lines. */
  private grow(): void {
    const field = this.element.current;
    const { maxLines = 1 } = this.props;
    if (!field || !this.isMultiline) return;
    const { style } = field;
    const most = maxLines * parseFloat(getComputedStyle(field).lineHeight);
    // A list at its end would jump if the field lost its room while it is measured.
    style.marginBottom = `${field.offsetHeight}px`;
    style.height = "auto";
    style.height = `${Math.min(field.scrollHeight, most)}px`;
    style.marginBottom = "";
    // The browser stops a scroll that begins while it takes the input.
    afterFrame(this.showAboveKeyboard);
  }

  private get isMultiline(): boolean {
    return (this.props.maxLines ?? 1) > 1;
  }

  private onKeyDown(event: KeyboardEvent): void {
    // Safari has ended a composition before it tells of the key that did it, whose code is 229.
    const isComposing = event.nativeEvent.isComposing || event.keyCode === 229;
    if (event.key !== "Enter" || isComposing) return;
    const { action, onSubmitted } = this.props;
    if (this.isMultiline && !action) return;
    event.preventDefault();
    onSubmitted?.(this.text);
  }

  protected build(): ReactNode {
    const { initialText, placeholder, placeholderColor, label, keyboard = "text" } = this.props;
    const { action, align, caretColor, enabled = true } = this.props;
    // Built again when the keyboard comes or goes.
    void this.context.screen.keyboardHeight;
    const style = {
      ...textStyle(this.props),
      textAlign: align,
      caretColor: caretColor === undefined ? undefined : css(caretColor),
      "--placeholder": placeholderColor === undefined ? undefined : css(placeholderColor),
    };
    const shared = {
      ref: this.element,
      className: "text-field",
      style,
      defaultValue: initialText,
      placeholder,
      "aria-label": label ?? placeholder,
      inputMode: keyboards[keyboard],
      enterKeyHint: action,
      disabled: !enabled,
      autoComplete: "off",
      spellCheck: false,
      onClick: (event: MouseEvent) => event.stopPropagation(),
      onFocus: () => this.changeFocus(true),
      onBlur: () => this.changeFocus(false),
      onKeyDown: (event: KeyboardEvent) => this.onKeyDown(event),
      onInput: (event: { nativeEvent: Event }) =>
        this.onInput((event.nativeEvent as InputEvent).isComposing),
      onCompositionEnd: () => this.edit(),
    };
    if (this.isMultiline) return <textarea rows={1} {...shared} />;
    // One line holds names, codes and numbers: nothing that a keyboard should correct.
    return <input autoCorrect="off" autoCapitalize="off" {...shared} />;
  }
}
