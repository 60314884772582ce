import { type ReactNode, useState } from "react";
import { CustomizedButton } from "@/common/component/customized_button";
import { CustomProgressSegment } from "@/common/component/progress_bar";
import { dark, grey } from "@/common/constant/colors";
import type { CreditAwardLevel } from "@/mine/model/credit_info";
import { Image } from "@/toolkit/image";
import { Box, Column, Row, Stack } from "@/toolkit/layout";
import { Pager } from "@/toolkit/pager";
import { Span, Text } from "@/toolkit/text";

const orange = 0xffff8a00;

interface CreditRewardCardProps {
  levels: readonly CreditAwardLevel[];
  /** Shown when there are no levels. */
  placeholder: ReactNode;
  onChat: () => void;
}

/** What the learner can still earn today. */
export function CreditRewardCard({ levels, placeholder, onChat }: CreditRewardCardProps) {
  const [current, setCurrent] = useState(0);
  return (
    <Stack height={98} radius={8} color={0xffffffff} shadow={{ color: 0x1a000000, blur: 12, y: 2 }}>
      {levels.length === 0 ? (
        <Box height="100%" align="center">
          {placeholder}
        </Box>
      ) : (
        <>
          <Pager
            itemCount={levels.length}
            onPageChanged={setCurrent}
            itemBuilder={(index) => {
              const level = levels[index];
              return level && <RewardItem level={level} onChat={onChat} />;
            }}
          />
          <div
            style={{ position: "absolute", left: 0, right: 0, bottom: 8, pointerEvents: "none" }}
          >
            <Row main="center">
              <CustomProgressSegment
                total={levels.length}
                progress={current + 1}
                progressColor={0xfff8ca09}
                indicatorWidth={12}
                indicatorHeight={4}
              />
            </Row>
          </div>
        </>
      )}
    </Stack>
  );
}

function RewardItem({ level, onChat }: { level: CreditAwardLevel; onChat: () => void }) {
  const { amount = 0, needChatCount = "" } = level;
  const isReached = needChatCount === "0";
  return (
    <Row gap={12} padding={{ top: 16, horizontal: 16 }}>
      <Stack width={41} height={48}>
        <Image name="images/credit/ic_credit_reward.png" width={41} height={48} />
        <div className="place-center" style={{ textShadow: "0 0 4px #ff8a00" }}>
          <Text family="DINCondensed" weight={700} size={18} color={0xffffffff}>
            {amount}
          </Text>
        </div>
      </Stack>
      <Column flex={1} cross="start" gap={4}>
        <Text size={15} weight={600} color={dark} maxLines={1}>
          {level.level} <Span color={orange}>{`+${amount} 分`}</Span>
        </Text>
        <Text size={12} color={grey}>
          {isReached ? (
            "已获得"
          ) : (
            <>
              还差 <Span color={orange}>{`${needChatCount} `}</Span>次闪聊可获得
            </>
          )}
        </Text>
      </Column>
      <CustomizedButton.mainYellowStyle
        width={82}
        height={32}
        title={isReached ? "已获得" : "去闪聊"}
        titleStyle={{ size: 14 }}
        enabled={!isReached}
        onTap={onChat}
      />
    </Row>
  );
}
