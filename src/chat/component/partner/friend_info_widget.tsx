/*
 * Draws a person as a column: the name inside the online status widget, a row of labels for
 * English level, age and constellation, and the signature or a stock sentence in its place. Each
 * label depends on its own piece of data, and the row goes when none is there. A tap on the level
 * label loads the level cards and opens them at that level.
 */
import type { ReactNode } from "react";
import { white } from "@/common/constant/colors";
import { currentSceneName } from "@/common/util/common_page_observer";
import { OnlineStatusWidget } from "@/im/component/online_status_widget";
import type { FriendInfo } from "@/im/model/friend_info";
import { Image } from "@/toolkit/image";
import { Box, Column, Row } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";

interface FriendInfoWidgetProps {
  friendInfo: FriendInfo;
  textColor?: number;
  /** On a card the state is known already; elsewhere it is asked for again and again. */
  inMatchCard: boolean;
}

/**
 * The position is the meaning: entry 0 belongs to constellation 1 and entry 11 to constellation
 * 12, so the order must stay. The number is the ground colour of the label, alpha first.
 */
const signs: readonly (readonly [string, number])[] = [
  ["白羊座", 0xfffe4b56],
  ["金牛座", 0xff46bf34],
  ["双子座", 0xffd57900],
  ["巨蟹座", 0xff808d9a],
  ["狮子座", 0xffffc100],
  ["处女座", 0xffff6f92],
  ["天秤座", 0xff008c18],
  ["天蝎座", 0xff008d6b],
  ["射手座", 0xfff97b1e],
  ["摩羯座", 0xffa54ccb],
  ["水瓶座", 0xff7d68ff],
  ["双鱼座", 0xff2183e8],
];

/** Who somebody is: name, labels and signature. */
export function FriendInfoWidget(props: FriendInfoWidgetProps) {
  const { friendInfo, textColor = white, inMatchCard } = props;
  const { userId, nickName, age, constellation, englishLevel, signature } = friendInfo;
  // Constellations count from 1. A missing one or 0 reads index -1, and 13 reads index 12; both
  // give undefined, and the label is left out.
  const sign = signs[(constellation ?? 0) - 1];
  // Has to name the same three conditions as the labels below, or a row with its top margin would
  // stay without content. Without an age the sex icon moves up beside the name, so it needs no
  // row.
  const hasLabels = age !== undefined || sign !== undefined || englishLevel > 0;
  return (
    <Column cross="start" width="100%">
      <OnlineStatusWidget userId={userId} constantCheck={!inMatchCard}>
        <Row gap={4}>
          <Box flex={1}>
            <Text size={28} weight={600} color={textColor} maxLines={1}>
              {nickName}
            </Text>
          </Box>
          {age === undefined && <Image name={friendInfo.sexIcon} width={20} tint={textColor} />}
        </Row>
      </OnlineStatusWidget>
      {hasLabels && (
        <Row margin={{ top: 4 }} gap={6}>
          {englishLevel > 0 && (
            <LevelTag
              level={englishLevel}
              enterFrom={inMatchCard ? "spoken_English" : "detail_page"}
            />
          )}
          {age !== undefined && (
            <RoundRect height={20} color={friendInfo.sexColor}>
              <Image name={friendInfo.sexIcon} width={14} />
              <Text size={14} color={white}>
                {age}
              </Text>
            </RoundRect>
          )}
          {sign && (
            <RoundRect height={20} color={sign[1]}>
              <Text size={14} color={white}>
                {sign[0]}
              </Text>
            </RoundRect>
          )}
        </Row>
      )}
      <Box height={englishLevel > 0 ? 5 : 8} />
      <Text size={14} color={textColor} maxLines={3}>
        {signature || "Ta很懒，还没添加个性签名"}
      </Text>
    </Column>
  );
}

function LevelTag({ level, enterFrom }: { level: number; enterFrom: string }) {
  const open = async () => {
    // On this page the tap does nothing.
    if (currentSceneName() === "ProfileSupplementPage") return;
    const cards = await import("@/chat/component/topic/english_level_cards");
    // Levels begin at 1 and the cards at 0: level 3 opens card 2.
    void cards.showEnglishLevelCards({ initIndex: level - 1, enterFrom });
  };
  return (
    <Tap label="英文头衔" onTap={() => void open()}>
      <Image name={`images/level/tag${level}.png`} height={32} />
    </Tap>
  );
}

interface RoundRectProps {
  height: number;
  color: number;
  children: ReactNode;
}

/** A label with a few words. */
export function RoundRect({ height, color, children }: RoundRectProps) {
  return (
    <Row height={height} padding={{ horizontal: 6 }} radius={4} color={color} gap={2}>
      {children}
    </Row>
  );
}
