/*
 * Covers a replayed duet with a shaded layer that acts as one large play and pause button and
 * shows the current line with its speaker. The pause state and the line are live values of the
 * DuetPlaybackManager, so the mask keeps no copy and redraws when they change. A tap only tells
 * the manager, and the picture follows from the manager's new state.
 */
import { QZCircleAvatar } from "@/common/component/qz_circle_avatar";
import { white } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import type { DuetPlaybackManager } from "@/course/manager/duet_playback_manager";
import { type Subtitle, SubtitleType } from "@/course/model/subtitle";
import { Image } from "@/toolkit/image";
import { Box, Column, Row } from "@/toolkit/layout";
import { Text } from "@/toolkit/text";
import { useLive } from "@/toolkit/view_context";

interface Person {
  name: string;
  avatar: string;
}

interface ChallengePlaybackMaskProps {
  replay: DuetPlaybackManager;
  teacher: Person;
  showEnglish: boolean;
}

const shade = "linear-gradient(transparent, #00000008, #00000080)";

/** Over the picture of a replay: a tap pauses it, and below stands who says what. */
export function ChallengePlaybackMask(props: ChallengePlaybackMaskProps) {
  const { replay, teacher, showEnglish } = props;
  const isPaused = useLive(replay.isPaused);
  const line = useLive(replay.line);
  // The rest is set in the name of "learner", and the mask itself shows the manager's overall
  // isPaused.
  const toggle = () => replay.setResting("learner", !isPaused);
  return (
    <div
      role="button"
      aria-label={isPaused ? "播放" : "暂停"}
      style={{ position: "relative", aspectRatio: "9 / 8", backgroundImage: shade }}
      onClick={toggle}
    >
      {isPaused && (
        <div className="place-center">
          <Image name="images/challenge_playback_pause.png" width={80} height={80} />
        </div>
      )}
      {line && (
        <Box left={26.5} right={26.5} bottom={21}>
          <Line line={line} teacher={teacher} showEnglish={showEnglish} />
        </Box>
      )}
    </div>
  );
}

/**
 * Everything but the replay, as the line is already read from it and Line needs no live values.
 */
interface LineProps extends Omit<ChallengePlaybackMaskProps, "replay"> {
  line: Subtitle;
}

function Line({ line: { type, english, chinese }, teacher, showEnglish }: LineProps) {
  const account = UserAccountManager.instance;
  // Only showAndRead lines belong to the learner; every other type is shown as the teacher's.
  const isLearner = type === SubtitleType.showAndRead;
  const learner = { name: account.getUserNickName(), avatar: account.getUserAvatar() };
  const { name, avatar } = isLearner ? learner : teacher;
  const align = isLearner ? "right" : "left";
  // Made once and placed on the outer side of the name: before it for the teacher on the left,
  // after it for the learner on the right.
  const picture = <QZCircleAvatar radius={12} avatarUrl={avatar} borderWidth={0.5} />;
  return (
    <Column cross={isLearner ? "end" : "start"} gap={8.5}>
      <Row gap={5}>
        {!isLearner && picture}
        <Text size={15} weight={400} color={white}>
          {name}
        </Text>
        {isLearner && picture}
      </Row>
      {showEnglish && (
        <Text size={16} weight={600} color={white} family={QZFonts.Avenir_Heavy} align={align}>
          {english}
        </Text>
      )}
      {chinese && (
        <Text size={15} weight={400} color={white} align={align}>
          {chinese}
        </Text>
      )}
    </Column>
  );
}
