/*
 * Draws one topic tile and runs the chain of effects after a topic has been passed. The tile of
 * the current topic, if it has enough stars, drops its label in, waits, and then either unlocks
 * the next topic's tile through the scene or has the scene move on. Unlocking clears the lock,
 * plays the mask's animation and ends in showBubble, which a tap also calls. The bubble itself
 * belongs to the scene, which gets the topic and the tile's measured rect.
 */
import { createRef, type ReactNode } from "react";
import { StarWidget, yellowStarGradient } from "@/chat/component/topic/star_widget";
import type { TopicScene } from "@/chat/component/topic/topic_scene";
import { TopicStarLabel } from "@/chat/component/topic/topic_star_label";
import { GameProgressManager } from "@/chat/manager/game_progress_manager";
import type { ChatTopic } from "@/chat/model/chat_topic";
import { QZCircleAvatar } from "@/common/component/qz_circle_avatar";
import { SafeState } from "@/common/component/safe_state";
import { QZToast } from "@/common/component/toast";
import { dark, white } from "@/common/constant/colors";
import { Animated } from "@/toolkit/animated";
import { AnimationController, cubic, Curves } from "@/toolkit/animation";
import { Image } from "@/toolkit/image";
import { Box, Column, Stack } from "@/toolkit/layout";
import { Lottie } from "@/toolkit/lottie";
import { rectOf } from "@/toolkit/measure";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { Timer } from "@/toolkit/timer";

interface TopicGridItemProps {
  topic: ChatTopic;
  /**
   * Links the tiles: it finds another tile by topic id, moves to the next scene and shows the
   * bubble.
   */
  scene: TopicScene;
  /** Shows what the last dialogue has unlocked. */
  showUnlockEffect?: boolean;
}

/**
 * Shared by the picture and both masks, so that they cover it exactly.
 */
const radius = 39;
const starsToPass = 2;
/**
 * Leaves time for the label, which waits 300 and falls for 450, so it is at rest by 750.
 */
const passTime = 800;
/**
 * Comes on top of passTime, so the scene changes about 1000 ms after the effect began.
 */
const scenePause = 200;
/**
 * A fixed wait before the bubble, independent of the lock animation's length, which is known only
 * after loading.
 */
const unlockTime = 1500;

/** A topic among others: its picture, its name and its stars. */
export class TopicGridItem extends SafeState<TopicGridItemProps> {
  private readonly place = createRef<HTMLDivElement>();
  /**
   * Never reset, so the tile keeps the animated label for as long as it lives.
   */
  private hasPassed = false;
  /**
   * Stays true after the animation: the mask's last state is the full picture lying over the
   * shade.
   */
  private isUnlocking = false;

  protected override initState(): void {
    super.initState();
    const { topic, showUnlockEffect } = this.props;
    const isCurrent = GameProgressManager.instance.topic?.id === topic.id;
    // Only the current topic's tile starts the chain, so one pass doesn't set off several tiles.
    if (showUnlockEffect && isCurrent && topic.star >= starsToPass) this.showPassEffect();
  }

  private showPassEffect(): void {
    const { topic, scene } = this.props;
    this.hasPassed = true;
    this.own(
      Timer.once(passTime, () => {
        // Read when the timer fires, so a next topic that changes during the wait is respected;
        // without one the chain ends here.
        const { nextTopic } = GameProgressManager.instance;
        if (!nextTopic) return;
        const isHere = nextTopic.topCategoryName === topic.topCategoryName;
        if (isHere && !scene.needGotoNextScene) {
          // A tile that isn't mounted has no state, and then nothing is unlocked.
          scene.getKeyForTopic(nextTopic.id).state?.unlock();
        } else {
          this.own(Timer.once(scenePause, () => scene.gotoNextScene()));
        }
      }),
    );
  }

  /** The topic before it has been passed. */
  unlock(): void {
    const { topic } = this.props;
    // A topic that is already open skips the animation and goes straight to its bubble.
    if (!topic.lock) return this.showBubble();
    // The lock is cleared on the topic object itself, not on a copy. Both changes share one
    // update, so LockMask gives way to UnlockImageMask in the same redraw.
    this.setState(() => {
      topic.lock = false;
      this.isUnlocking = true;
    });
    this.own(Timer.once(unlockTime, () => this.showBubble()));
  }

  readonly showBubble = (): void => {
    const { topic, scene } = this.props;
    if (topic.lock) {
      QZToast.showToast("暂未解锁");
      return;
    }
    // Measured at the moment of showing, because paging moves the tile; with no element there is
    // no bubble.
    const rect = this.place.current && rectOf(this.place.current);
    // A tile of a page that is only half in sight has no room for a bubble.
    const isInSight = rect && rect.left >= 0 && rect.left + rect.width <= this.context.screen.width;
    // On a screen 390 wide, a tile at 300 with width 120 ends at 420 and is passed over silently.
    if (isInSight) scene.showTopicBubble(topic, rect);
  };

  protected build(): ReactNode {
    const { topic } = this.props;
    // The label is centred in a box that starts 46 from the left, which puts it 23 to the right of
    // the tile's middle.
    return (
      <Tap ref={this.place} width="100%" label={topic.name} onTap={this.showBubble}>
        <Stack height={131}>
          <Box left={0} right={0} top={4} align="center">
            <Stack width={2 * radius} height={2 * radius}>
              <QZCircleAvatar radius={radius} avatarUrl={topic.imageUrl} />
              {topic.lock && <LockMask />}
              {this.isUnlocking && <UnlockImageMask imageUrl={topic.imageUrl} />}
            </Stack>
          </Box>
          <Box left={0} right={0} top={95} padding={{ horizontal: 8 }}>
            <Text size={14} weight={600} color={dark} align="center" maxLines={1}>
              {topic.name ?? ""}
            </Text>
          </Box>
          <Box left={0} right={0} top={117} align="center">
            <StarWidget
              filledCount={topic.star}
              starSize={12}
              starGradient={yellowStarGradient}
              emptyStarColor={0x80bdbdbd}
            />
          </Box>
          <Box left={46} right={0} top={55} align="center">
            {this.hasPassed ? (
              <PassAnimatedLabel star={topic.star} />
            ) : (
              <TopicStarLabel star={topic.star} />
            )}
          </Box>
        </Stack>
      </Tap>
    );
  }
}

/**
 * Used by both masks, so the background looks the same when one replaces the other.
 */
const shade = { backdropFilter: "blur(2px)", WebkitBackdropFilter: "blur(2px)" };

function LockMask() {
  return (
    <div className="fill" style={{ ...shade, borderRadius: radius, background: "#00000099" }}>
      <Column height="100%" main="center" gap={4}>
        <Image name="images/learning_value/ic_lock_big.png" width={20} />
        <Text size={11} color={white}>
          待解锁
        </Text>
      </Column>
    </div>
  );
}

/** The lock springs open, and the picture comes out from its middle. */
class UnlockImageMask extends SafeState<{ imageUrl: string | undefined }> {
  /**
   * Has no duration yet; the Lottie supplies it on loading.
   */
  private readonly opening = this.own(new AnimationController());
  private readonly reveal = this.own(new AnimationController({ duration: 400 }));

  protected override initState(): void {
    super.initState();
    // The picture starts to come out only when the lock's animation has completed.
    this.opening.addStatusListener((status) => {
      if (status === "completed") void this.reveal.forward();
    });
  }

  protected build(): ReactNode {
    // The duration must be set before forward, or the run would not match the loaded animation.
    const open = (duration: number) => {
      this.opening.duration = duration;
      void this.opening.forward();
    };
    // Kept at 0.01 or more because keepSize divides by it; a plain 0 would give an infinite scale.
    const shareOf = (value: number) => Math.max(Curves.ease(value), 0.01);
    const grow = (value: number) => ({ transform: `scale(${shareOf(value)})` });
    // Undoes the outer scale: at a share of 0.25 the clip shrinks to a quarter and the picture
    // grows by 4, so only the round opening changes size.
    const keepSize = (value: number) => ({ transform: `scale(${1 / shareOf(value)})` });
    return (
      <div className="fill">
        <div className="fill" style={{ ...shade, borderRadius: radius, background: "#00000099" }} />
        <Animated by={this.reveal} className="fill" style={grow}>
          <Box radius={radius} clip>
            <Animated by={this.reveal} style={keepSize}>
              <QZCircleAvatar radius={radius} avatarUrl={this.props.imageUrl} />
            </Animated>
          </Box>
        </Animated>
        <div className="fill">
          <Lottie
            name="assets/lottie/unlock_mission.zip"
            width={2 * radius}
            controller={this.opening}
            onLoaded={open}
          />
        </div>
      </div>
    );
  }
}

const dropTime = 250;
const settleTime = 200;
const drop = cubic(0.4, 0, 0.68, 0.06);
const settle = cubic(0, 0, 0.58, 1);

/** The tag of a topic that has just been passed drops in, a little too deep, and settles. */
class PassAnimatedLabel extends SafeState<{ star: number }> {
  /**
   * One run covers both phases; build turns its value back into milliseconds to tell them apart.
   */
  private readonly fall = this.own(new AnimationController({ duration: dropTime + settleTime }));

  protected override initState(): void {
    super.initState();
    // Until this fires the value is 0, which gives opacity 0, so the label is unseen.
    this.own(Timer.once(300, () => void this.fall.forward()));
  }

  protected build(): ReactNode {
    const style = (value: number) => {
      const time = value * (dropTime + settleTime);
      // Capped at 1, so the drop holds its end value while the label settles.
      const share = drop(Math.min(time / dropTime, 1));
      // Stays 0 until the drop is over.
      const back = settle(Math.max(time - dropTime, 0) / settleTime);
      // Scale starts at 2.5, reaches 2.5 - 1.54 = 0.96 at 250 ms, and the last 0.04 brings it to 1
      // at 450 ms.
      return { opacity: share, transform: `scale(${2.5 - 1.54 * share + 0.04 * back})` };
    };
    return (
      <Animated by={this.fall} style={style}>
        <TopicStarLabel star={this.props.star} />
      </Animated>
    );
  }
}
