import { QZCircleAvatar } from "@/common/component/qz_circle_avatar";
import { dark, grey, pale, white } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { lengthText } from "@/common/util/date_text";
import { FriendPhotoWidget } from "@/im/component/friend_photo_widget";
import type { FriendInfo } from "@/im/model/friend_info";
import { Image } from "@/toolkit/image";
import { Box, Column, Row, Stack } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";

const cardWidth = 190;

const constellations = [
  ...["白羊座", "金牛座", "双子座", "巨蟹座", "狮子座", "处女座"],
  ...["天秤座", "天蝎座", "射手座", "摩羯座", "水瓶座", "双鱼座"],
];

interface VideoChatInviteCardProps {
  avatar: string | undefined;
  sendBySelf: boolean;
  /** Known once the call has ended. */
  chatTime: number | undefined;
  startVideoChat: () => void;
}

/** An invitation to a call, or how long the call was. */
export function VideoChatInviteCard(props: VideoChatInviteCardProps) {
  const { avatar, sendBySelf, chatTime, startVideoChat } = props;
  const invitation = sendBySelf ? "邀请对方闪聊" : "邀请你闪聊";
  return (
    <Tap width={cardWidth} height={252} feedback={false} onTap={startVideoChat}>
      <Stack height="100%" color={pale}>
        {avatar && <FriendPhotoWidget photoUrl={avatar} />}
        <Column left={0} top={0} right={0} bottom={0} color={0x99000000}>
          <Box flex={86} />
          <Text size={chatTime === undefined ? 20 : 24} color={white}>
            {chatTime === undefined ? invitation : lengthText(chatTime)}
          </Text>
          <Box flex={76} />
          <Row
            width={cardWidth - 40}
            height={42}
            radius={21}
            color={0x4dffffff}
            main="center"
            gap={4}
          >
            <Image name="images/chat/ic_like_each_im.png" width={22} />
            <Text size={17} weight={QZFonts.medium} color={white}>
              发起闪聊
            </Text>
          </Row>
          <Box flex={20} />
        </Column>
      </Stack>
    </Tap>
  );
}

/** Who has become a friend. */
export function FriendInfoCard({ userInfo }: { userInfo: FriendInfo | undefined }) {
  const photo = userInfo?.avatar ?? userInfo?.pictures[0];
  const constellation = constellations[(userInfo?.constellation ?? 0) - 1];
  const facts = [userInfo?.nickName, userInfo?.age, constellation];
  return (
    <Box width={cardWidth} color={white}>
      <Box height={cardWidth} color={pale}>
        {photo && <FriendPhotoWidget photoUrl={photo} />}
      </Box>
      <Column padding={{ left: 8, top: 8, right: 8, bottom: 10 }} cross="start" gap={4}>
        <Text size={14} weight={QZFonts.medium} color={dark} maxLines={1}>
          {facts.filter((fact) => fact !== undefined).join(" · ")}
        </Text>
        <Text size={14} color={grey} maxLines={1}>
          {userInfo?.signature || "Ta很懒，还没添加个性签名"}
        </Text>
      </Column>
    </Box>
  );
}

interface LikeEachOtherTitleProps {
  friendAvatar: string | undefined;
  myAvatar: string;
  text: string;
}

/** Says above the friend's card how the two have met. */
export function LikeEachOtherTitle({ friendAvatar, myAvatar, text }: LikeEachOtherTitleProps) {
  return (
    <Column padding={{ bottom: 24 }} gap={10}>
      <Stack width={96} height={56}>
        <Box right={0} top={2}>
          <QZCircleAvatar radius={26} avatarUrl={myAvatar} />
        </Box>
        <Box left={0} top={0}>
          <QZCircleAvatar radius={26} avatarUrl={friendAvatar} borderWidth={2} />
        </Box>
      </Stack>
      <Text size={15} weight={QZFonts.medium} color={dark}>
        {text}
      </Text>
    </Column>
  );
}
