import type { ReactNode } from "react";
import { CustomActivityIndicator } from "@/common/component/custom_activity_indicator";
import { SimpleButton } from "@/common/component/customized_button";
import { applyTextScaleFactor } from "@/common/component/text_scale";
import { asset, Images } from "@/common/constant/images";
import { homeKey } from "@/common/util/home_key";
import { pageInFront } from "@/common/util/route_utils";
import { Box, Row } from "@/toolkit/layout";
import type { OverlayEntry } from "@/toolkit/overlay";
import { Text } from "@/toolkit/text";
import { Timer } from "@/toolkit/timer";
import { useViewContext, type ViewContext } from "@/toolkit/view_context";

/** A quick answer needs no sign that it is on its way. */
const signPause = 400;
const longestSign = 30_000;

interface ToastOptions {
  duration?: number | undefined;
  icon?: ReactNode;
}

interface HudOptions extends ToastOptions {
  /** Whether the page takes no touches meanwhile. */
  modal?: boolean | undefined;
  /** Shows a button that also closes the page of `context`. */
  closeBtn?: boolean | undefined;
  context?: ViewContext | undefined;
}

let shown: { entry: OverlayEntry; timer: Timer | undefined } | undefined;

/** What the app says over the screen. A new display takes the place of the one before. */
export const QZToast = {
  longShowDuration: 2000,
  middleShowDuration: 1500,
  shortShowDuration: 1000,

  get isVisible(): boolean {
    return shown !== undefined;
  },

  /** A short text that goes by itself and lets touches through. */
  showToast(text: string, { duration, icon }: ToastOptions = {}): void {
    show(<Message text={text} icon={icon} />, duration ?? QZToast.middleShowDuration);
  },

  showErrorToast(text: string, { duration }: { duration?: number } = {}): void {
    QZToast.showToast(text, { duration });
  },

  showNetworkErrorToast(options: { duration?: number } = {}): void {
    QZToast.showErrorToast("网络请求失败", options);
  },

  showCopySuccessToast(options: { duration?: number } = {}): void {
    QZToast.showToast("复制成功", options);
  },

  /** Stays until `dismissHud`, unless it has a duration or is not modal. */
  showHud(text: string, options: HudOptions = {}): void {
    const { modal = true, duration, icon, closeBtn = false, context } = options;
    const message = <Message text={text} icon={icon} />;
    const time = modal ? duration : (duration ?? QZToast.middleShowDuration);
    show(
      <>
        {modal ? <div className="fill">{message}</div> : message}
        {closeBtn && <CloseButton context={context} />}
      </>,
      time,
    );
  },

  /** Answers how to take this very display away. It goes with the page that waits. */
  showProgressHud(text: string, options: Omit<HudOptions, "icon"> = {}): () => void {
    const icon = <CustomActivityIndicator radius={10} lineWidth={2} />;
    QZToast.showHud(text, { ...options, icon });
    const own = shown;
    const hide = () => {
      if (shown === own) QZToast.dismissHud();
    };
    void pageInFront()?.popped.then(hide);
    return hide;
  },

  /** Says after a moment that something is on its way, if `isWanted` then. */
  async whileLoading<T>(work: Promise<T>, isWanted: () => boolean): Promise<T> {
    let hideHud = () => {};
    const sign = Timer.once(signPause, () => {
      const options = { modal: false, duration: longestSign };
      if (isWanted()) hideHud = QZToast.showProgressHud("加载中", options);
    });
    try {
      return await work;
    } finally {
      sign.cancel();
      hideHud();
    }
  },

  /** Shows a view of the caller's until `dismissHud`; the page takes no touches meanwhile. */
  showCenterView(view: ReactNode, options: { closeBtn?: boolean; context?: ViewContext } = {}) {
    const { closeBtn = false, context } = options;
    show(
      <>
        <CenteredView>{view}</CenteredView>
        {closeBtn && <CloseButton context={context} />}
      </>,
      undefined,
    );
  },

  dismissHud(): void {
    shown?.timer?.cancel();
    shown?.entry.remove();
    shown = undefined;
  },
};

function show(view: ReactNode, duration: number | undefined): void {
  QZToast.dismissHud();
  const entry = homeKey.context?.overlay.insert(applyTextScaleFactor(view));
  if (!entry) return;
  const timer = duration === undefined ? undefined : Timer.once(duration, QZToast.dismissHud);
  shown = { entry, timer };
}

function Message({ text, icon }: { text: string; icon?: ReactNode }) {
  return (
    <div className="place-center" role="status">
      <Row maxWidth={310} radius={6} color={0xd8000000} padding={{ horizontal: 20, vertical: 12 }}>
        {icon && (
          <Box width={20} height={20} margin={{ right: 8 }}>
            {icon}
          </Box>
        )}
        <Box maxWidth={icon ? 240 : 270}>
          <Text size={14} weight={400} color={0xffffffff} align="center">
            {text}
          </Text>
        </Box>
      </Row>
    </div>
  );
}

function CenteredView({ children }: { children: ReactNode }) {
  const { padding } = useViewContext().screen;
  return (
    <div className="fill">
      <Box height="100%" padding={padding} align="center">
        {children}
      </Box>
    </div>
  );
}

function CloseButton({ context }: { context: ViewContext | undefined }) {
  const { top, left } = useViewContext().screen.padding;
  const close = () => {
    QZToast.dismissHud();
    context?.route?.close();
  };
  return (
    <Box left={left} top={top}>
      <SimpleButton width={35} height={35} label="关闭" onPressed={close}>
        {asset(Images.closeIcon)}
      </SimpleButton>
    </Box>
  );
}
