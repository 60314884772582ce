/*
 * Draws the step in which a learner hands in a real photo: a title, one tappable card and a line
 * of hints. The card shows either the photo there is or a drawn figure that invites one, decided
 * by `photo` alone. Nothing is kept here: a tap goes out through `onTap`, and a changed photo has
 * to come back in through the props.
 */
import { grey, white } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { Gender } from "@/common/model/user";
import { SectionTitle } from "@/mine/component/supplement_steps";
import { AdvancedImage } from "@/packages/zr_image/advanced_image";
import { Image } from "@/toolkit/image";
import { Box, Row, Stack } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";

interface PhotoStepProps {
  /** The address of the photo that there is. */
  photo: string | undefined;
  gender: Gender | undefined;
  /**
   * Called for a tap anywhere on the card, whether a first photo is to be added or an old one
   * replaced.
   */
  onTap: () => void;
}

export function PhotoStep({ photo, gender, onTap }: PhotoStepProps) {
  return (
    <>
      <SectionTitle>上传真实照片</SectionTitle>
      <Box padding={{ vertical: 16 }} align="center">
        <Tap label={photo ? "更换照片" : undefined} onTap={onTap}>
          <Stack width={249} height={333} radius={16} color={0xfff3f5fa} clip>
            {photo ? <Photo address={photo} /> : <Placeholder gender={gender} />}
          </Stack>
        </Tap>
      </Box>
      <Text size={12} color={grey} align="center">
        * 五官清晰正面照 * 不使用背影照 * 不使用明星照
      </Text>
    </>
  );
}

/** As high as the card; what stands out at the sides is cut off. */
function Photo({ address }: { address: string }) {
  // The box reaches two card widths past either side, so it is five cards wide (5 × 249 = 1245)
  // and centres the image in that space. A wide photo can thus keep its full height with its
  // middle in view.
  return (
    <>
      <Box left="-200%" right="-200%" top={0} bottom={0} align="center">
        <AdvancedImage url={address} height="100%" fit="cover" />
      </Box>
      <Row
        right={12}
        bottom={12}
        height={28}
        radius={14}
        color={0x99000000}
        padding={{ horizontal: 10 }}
        gap={4}
      >
        <div style={{ rotate: "45deg" }}>
          <Image name="images/ic_tab_refresh.png" width={14} height={14} />
        </div>
        <Text size={14} color={white}>
          更换
        </Text>
      </Row>
    </>
  );
}

function Placeholder({ gender }: { gender: Gender | undefined }) {
  // Only `Gender.boy` gets the man; every other value, `undefined` included, gets the woman.
  const figure = gender === Gender.boy ? "man" : "woman";
  return (
    <>
      <Image name={`images/ic_${figure}_body.png`} left={0} bottom={0} width={249} height={269} />
      <Row left={0} right={0} bottom={0} height={52} main="center" color={0x80000000} gap={8}>
        <Image name="images/ic_camera.png" width={21} height={21} />
        <Text size={18} weight={QZFonts.medium} color={white}>
          添加本人真实照片
        </Text>
      </Row>
    </>
  );
}
