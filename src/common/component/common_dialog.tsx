import { CustomizedButton } from "@/common/component/customized_button";
import { QZFonts } from "@/common/constant/fonts";
import { homeKey } from "@/common/util/home_key";
import { showCommonDialog } from "@/common/util/ui_utils";
import { Box, Column, Row } from "@/toolkit/layout";
import { PopScope } from "@/toolkit/route_view";
import { Text } from "@/toolkit/text";
import { useViewContext } from "@/toolkit/view_context";

const dark = 0xff202020;

export interface CommonDialogProps {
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
  const hasButtons = buttonsText.length === 1 || buttonsText.length === 2;
  const isYellow = (index: number) => index === buttonsText.length - 1 || firstButtonIsYellow;
  return (
    <PopScope onPop={() => barrierDismissible}>
      <div className="fill" onClick={barrierDismissible ? () => route?.close() : undefined} />
      <div className="place-center">
        <Column
          width={300}
          maxHeight="85%"
          radius={12}
          color={0xffffffff}
          padding={{ vertical: 24 }}
          gap={24}
        >
          <div className="scroll-view" style={{ flexShrink: 1 }}>
            <Column width={260} gap={12}>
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
            </Column>
          </div>
          <Row width={260} gap={12}>
            {hasButtons &&
              buttonsText.map((text, index) => (
                <Box key={index} flex={1}>
                  <CustomizedButton
                    height={48}
                    buttonColor={isYellow(index) ? 0xfffde234 : 0xffeaeaea}
                    title={text}
                    titleStyle={{ color: dark, size: 16, weight: QZFonts.medium }}
                    onTap={() => choose(index)}
                  />
                </Box>
              ))}
          </Row>
        </Column>
      </div>
    </PopScope>
  );
}
