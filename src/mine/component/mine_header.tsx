/*
 * Draws the learner's avatar, name and English title inside one large tap area. Taps on the inner
 * parts have handlers of their own, and the rest of the area goes to the callback passed in. Name
 * and avatar come from the props, while the title reads the shared level state.
 */
import type { ReactNode } from "react";
import { englishLevelState } from "@/chat/component/topic/english_level_services";
import { QZCircleAvatar } from "@/common/component/qz_circle_avatar";
import { yellow } from "@/common/constant/colors";
import { defaultAvatarUrl, type User } from "@/common/model/user";
import { uploadAvatar } from "@/mine/util/upload_avatar";
import { Box, Column, Row, Stack } from "@/toolkit/layout";
import { State } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";

interface MineHeaderProps {
  isLogin: boolean;
  user: User | null;
  /** A tap that nothing inside takes. */
  onTap: () => void;
}

const avatarSize = 72;

/** Who the learner is, and the way to change that. */
export function MineHeader({ isLogin, user, onTap }: MineHeaderProps) {
  // An empty nickname also gives way to the greeting, because of `||`. When signed out, the user
  // is ignored even if one is still passed in.
  const name = isLogin ? user?.nickname || "Hi，QZ 同学" : "登录";
  // A null user counts as needing nothing, so the upload label waits until the user is there.
  const needsAvatar = isLogin && (user?.isDefaultAvatar ?? false);
  return (
    <Tap label={isLogin ? "编辑资料" : "登录"} feedback={false} onTap={onTap}>
      <Row gap={16} padding={{ horizontal: 20, top: 8, bottom: 24 }}>
        <Stack width={avatarSize} height={avatarSize}>
          <Tap label="头像" onTap={needsAvatar ? uploadAvatar : onTap}>
            <QZCircleAvatar
              radius={avatarSize / 2}
              avatarUrl={(isLogin && user?.avatar) || defaultAvatarUrl}
            />
          </Tap>
          {needsAvatar && <UploadLabel />}
        </Stack>
        <Column flex={1} cross="start">
          <Text size={22} weight={600} maxLines={1}>
            {name}
          </Text>
          <EnglishTitle />
        </Column>
      </Row>
    </Tap>
  );
}

/**
 * Indexed by level: 3 gives 进阶. Level 0 is never looked up, since build returns before that, and a
 * level past the end, such as 7, takes the last title.
 */
const titles = ["萌新", "萌新", "小白", "进阶", "优秀", "高手", "王者"];

/** None until the learner's level is known. */
class EnglishTitle extends State {
  protected build(): ReactNode {
    const { userEnglishLevel: level } = englishLevelState;
    const showRules = async () => {
      const cards = await import("@/chat/component/topic/english_level_cards");
      void cards.showEnglishLevelCards();
    };
    if (level === 0) return null;
    return (
      <Tap padding={{ vertical: 4 }} onTap={() => void showRules()}>
        <Text size={14} maxLines={1}>
          当前头衔：{titles[level] ?? titles.at(-1)}（查看规则）
        </Text>
      </Tap>
    );
  }
}

/**
 * Hangs 6 below the avatar's box, so it overlaps the edge of the picture.
 */
function UploadLabel() {
  return (
    <Box left={0} right={0} bottom={-6} align="center">
      <Tap radius={9} color={yellow} onTap={uploadAvatar}>
        <Box height={18} padding={{ horizontal: 6 }} align="center">
          <Text size={11} weight={600}>
            上传头像
          </Text>
        </Box>
      </Tap>
    </Box>
  );
}
