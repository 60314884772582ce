/*
 * Draws a partner's card and, as a separate component, the two buttons that judge it. Neither
 * holds state: `friendInfo` says which picture is up, and the buttons report a boolean. The parent
 * has to connect the answer with the card on show.
 */
import { FriendInfoWidget, RoundRect } from "@/chat/component/partner/friend_info_widget";
import { ScaleAniButton } from "@/common/component/scale_ani_button";
import { pale } from "@/common/constant/colors";
import { FriendPhotoWidget } from "@/im/component/friend_photo_widget";
import type { FriendInfo } from "@/im/model/friend_info";
import { Image } from "@/toolkit/image";
import { Box, Row, Stack } from "@/toolkit/layout";
import { Text } from "@/toolkit/text";

/** Somebody to talk to, as the deck shows her. */
export function AsyncMatchCard({ friendInfo }: { friendInfo: FriendInfo }) {
  const { pictures, pictureIndex } = friendInfo;
  // An index past the end falls back to the first picture: with 3 pictures, index 5 shows number
  // 0. With no pictures it is undefined, and the pale background stays.
  const photo = pictures[pictureIndex] ?? pictures[0];
  // The order is the stacking: photo, shade, badge, then details. The shade darkens only the lower
  // half, behind the light text. The badge gives the number of pictures and is left out for a
  // single one.
  return (
    <Stack width="100%" height="100%" radius={15.6} color={pale} clip>
      {photo !== undefined && (
        <div className="fill">
          <FriendPhotoWidget photoUrl={photo} />
        </div>
      )}
      <div
        className="fill"
        style={{ background: "linear-gradient(transparent 50%, rgb(0 0 0 / 80%))" }}
      />
      {pictures.length > 1 && (
        <Box left={16} top={16}>
          <RoundRect height={26} color={0x33000000}>
            <Image name="images/chat/ic_photo.png" width={16} />
            <Box width={4} />
            <Text size={16} family="DINAlternate" color={0xe6ffffff}>
              {pictures.length}
            </Text>
          </RoundRect>
        </Box>
      )}
      <Box left={16} right={16} bottom={54}>
        <FriendInfoWidget friendInfo={friendInfo} inMatchCard />
      </Box>
    </Stack>
  );
}

interface AsyncMatchButtonsProps {
  /** Told whether it is a like. */
  onLikeOrDislikeTap: (like: boolean) => void;
}

/**
 * Shared, so that both buttons react alike.
 */
const buttonMotion = { scaleRate: 0.9, duration: 100 };

export function AsyncMatchButtons({ onLikeOrDislikeTap }: AsyncMatchButtonsProps) {
  // The spacers share what the two 90 px pictures leave. At a width of 375 that is 195, exactly 72
  // + 51 + 72, and other widths keep the proportion.
  return (
    <Row width="100%">
      <Box flex={72} />
      <ScaleAniButton {...buttonMotion} label="不喜欢" onTap={() => onLikeOrDislikeTap(false)}>
        <Image name="images/chat/ic_dislike.png" width={90} height={90} />
      </ScaleAniButton>
      <Box flex={51} />
      <ScaleAniButton {...buttonMotion} label="喜欢" onTap={() => onLikeOrDislikeTap(true)}>
        <Image name="images/chat/ic_like.png" width={90} height={90} />
      </ScaleAniButton>
      <Box flex={72} />
    </Row>
  );
}
