import type { TopicGridItem } from "@/chat/component/topic/topic_grid_item";
import type { ChatTopic } from "@/chat/model/chat_topic";
import type { Rect } from "@/toolkit/measure";
import type { ViewKey } from "@/toolkit/state";

/** The page around the tiles of topics. */
export interface TopicScene {
  /** Whether tiles show what the last dialogue has unlocked. */
  readonly showUnlockEffect: boolean;
  /** After that the page goes on to the next category, wherever the next topic is. */
  readonly needGotoNextScene: boolean;
  /** Shows what can be done with a topic, beside its tile on the screen. */
  showTopicBubble(topic: ChatTopic, rect: Rect): void;
  getKeyForTopic(topicId: string | undefined): ViewKey<TopicGridItem>;
  gotoNextScene(): void;
}
