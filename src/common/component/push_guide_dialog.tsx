import { CloseRow } from "@/common/component/close_row";
import { CustomizedButton } from "@/common/component/customized_button";
import { dark } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { SettingManager } from "@/common/manager/setting_manager";
import { AdvancedImage } from "@/packages/zr_image/advanced_image";
import { Image } from "@/toolkit/image";
import { Box, Column, Stack } from "@/toolkit/layout";
import { platform } from "@/toolkit/platform";
import { Text } from "@/toolkit/text";
import { useViewContext } from "@/toolkit/view_context";

interface PushGuideDialogProps {
  imageUrl?: string | undefined;
  text: string;
  subText: string;
  /** The route is closed with it when the button is tapped. */
  buttonTitle: string;
  buttonListener: () => void;
  onClose?: () => void;
  /** Shows nothing where the picture will be. */
  isLinkDialog?: boolean;
}

const width = 300;
const pictureHeight = 168;

/** Invites the learner to do something, such as to allow notifications. */
export function PushGuideDialog(props: PushGuideDialogProps) {
  const { imageUrl, text, subText, buttonTitle, buttonListener, onClose, isLinkDialog } = props;
  const { route } = useViewContext();
  const close = () => {
    onClose?.();
    route?.close();
  };
  const choose = () => {
    route?.close(buttonTitle);
    buttonListener();
  };
  return (
    <div className="place-center">
      <Column width={width} gap={12}>
        <CloseRow onTap={close} />
        <Column width={width} radius={12} color={0xffffffff} clip padding={{ bottom: 24 }}>
          <Stack width={width} height={pictureHeight}>
            {!isLinkDialog && (
              <Image
                name={`images/push_guide_${platform.isIOS ? "ios" : "android"}.png`}
                width={width}
                height={pictureHeight}
              />
            )}
            {imageUrl && (
              <Box left={0} top={0}>
                <AdvancedImage
                  url={imageUrl}
                  width={width}
                  height={pictureHeight}
                  fit="cover"
                  useNativeDecode={SettingManager.instance.useNativeImageDecoder}
                />
              </Box>
            )}
          </Stack>
          <Column width={260} gap={12} padding={{ vertical: 24 }}>
            <Text size={18} weight={QZFonts.medium} color={dark} align="center">
              {text}
            </Text>
            <Text size={16} color={0xff6f6f6f} lineHeight={1.3} align="center">
              {subText}
            </Text>
          </Column>
          <CustomizedButton.mainYellowStyle
            width={260}
            height={48}
            title={buttonTitle}
            onTap={choose}
          />
        </Column>
      </Column>
    </div>
  );
}
