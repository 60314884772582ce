import { DialogButtons, DialogCard } from "@/common/component/dialog_card";
import { dark } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { showCommonDialog } from "@/common/util/dialog_queue";
import { homeKey } from "@/common/util/home_key";
import { PopScope } from "@/toolkit/route_view";
import { Text } from "@/toolkit/text";
import { useViewContext } from "@/toolkit/view_context";

interface CommonDialogProps {
  title?: string | undefined;
  description?: string | undefined;
  /** One or two. */
  buttonsText: readonly string[];
  /** Run after the dialog has closed, each for the button at its place. */
  onButtonsClick?: readonly ((() => void) | undefined)[] | undefined;
  barrierDismissible?: boolean | undefined;
  firstButtonIsYellow?: boolean | undefined;
}

/** Says something from outside of a page. Answers the text of the tapped button; null without one. */
export function showGeneralDialog(props: CommonDialogProps): Promise<string | null> {
  return showCommonDialog<string>({ context: homeKey.context, child: <CommonDialog {...props} /> });
}

/** A plain dialog. Its route is closed with the text of the tapped button. */
export function CommonDialog(props: CommonDialogProps) {
  const { title, description, buttonsText, onButtonsClick = [] } = props;
  const { barrierDismissible = true, firstButtonIsYellow = false } = props;
  const { route } = useViewContext();
  const choose = (index: number) => {
    route?.close(buttonsText[index]);
    onButtonsClick[index]?.();
  };
  const dismiss = () => {
    if (barrierDismissible && !route?.isNew) route?.close();
  };
  const hasButtons = buttonsText.length === 1 || buttonsText.length === 2;
  const content = (
    <>
      {title !== undefined && (
        <Text size={18} weight={QZFonts.medium} color={dark} align="center">
          {title}
        </Text>
      )}
      {description !== undefined && (
        <Text size={16} color={dark} align="center">
          {description}
        </Text>
      )}
    </>
  );
  return (
    <PopScope onPop={() => barrierDismissible}>
      <div className="fill" onClick={dismiss} />
      <div className="place-center">
        <DialogCard content={content}>
          <DialogButtons
            texts={hasButtons ? buttonsText : []}
            firstIsYellow={firstButtonIsYellow}
            onTap={choose}
          />
        </DialogCard>
      </div>
    </PopScope>
  );
}
