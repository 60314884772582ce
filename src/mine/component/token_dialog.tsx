/*
 * Shows a card with a picture, a text and a button, and turns what the learner does into the
 * answer of a promise. `showTokenDialog` opens it with the context of `homeKey`, so callers need
 * none of their own. The card then closes its own route, with a value for the offer and without
 * one for the close row.
 */
import { CloseRow } from "@/common/component/close_row";
import { CustomizedButton } from "@/common/component/customized_button";
import { dark, yellow } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { SettingManager } from "@/common/manager/setting_manager";
import { showCommonDialog } from "@/common/util/dialog_queue";
import { homeKey } from "@/common/util/home_key";
import { AdvancedImage } from "@/packages/zr_image/advanced_image";
import { Box, Column } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { useViewContext } from "@/toolkit/view_context";

interface TokenDialogProps {
  imageUrl?: string | undefined;
  text?: string | undefined;
  /** The route is closed with it when the card is tapped. */
  buttonTitle: string;
}

/**
 * Width of the card, and also the height of its square picture.
 */
const width = 300;

/** Offers what a copied code or link leads to. Answers `buttonTitle` when the learner wants it. */
export function showTokenDialog(props: TokenDialogProps): Promise<string | null> {
  // A tap beside the card does not close it, so the offer is not lost by a stray touch. A route
  // closed without a value gives null.
  const child = <TokenDialog {...props} />;
  return showCommonDialog<string>({ context: homeKey.context, barrierDismissible: false, child });
}

function TokenDialog({ imageUrl, text, buttonTitle }: TokenDialogProps) {
  // This is the context inside the dialog, so its route is the dialog's own, and closing it
  // settles the promise that `showTokenDialog` returned.
  const { route } = useViewContext();
  // The title itself is the answer, so a caller can compare the result with the `buttonTitle` it
  // passed in.
  const choose = () => route?.close(buttonTitle);
  return (
    <div className="place-center">
      <Column width={width} gap={8}>
        <CloseRow onTap={() => route?.close()} />
        <Tap label={buttonTitle} feedback={false} onTap={choose}>
          <Column width={width} radius={12} clip color={0xffffffff}>
            <AdvancedImage
              url={imageUrl}
              width={width}
              height={width}
              fit="cover"
              useNativeDecode={SettingManager.instance.useNativeImageDecoder}
            />
            <Box width="100%" padding={{ top: 32, horizontal: 15 }}>
              <Text size={16} color={dark} align="center">
                {text ?? " "}
              </Text>
            </Box>
            <Box width="100%" padding={{ top: 32, bottom: 24, horizontal: 15 }}>
              <CustomizedButton
                height={48}
                buttonColor={yellow}
                title={buttonTitle}
                titleStyle={{ size: 16, weight: QZFonts.medium, color: dark }}
                onTap={choose}
              />
            </Box>
          </Column>
        </Tap>
      </Column>
    </div>
  );
}
