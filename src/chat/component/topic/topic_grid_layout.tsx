/*
 * Lays out topics as a white card with three tiles in a line, and puts a category's round title
 * and star label over the card's upper edge. TopicGridLayout turns the effects on, which gives its
 * tiles keys from the scene, so that a passed tile can reach the next one and unlock it.
 * TopicTiles also works without a title or effects.
 */
import { TopicGridItem } from "@/chat/component/topic/topic_grid_item";
import type { TopicScene } from "@/chat/component/topic/topic_scene";
import { TopicStarLabel } from "@/chat/component/topic/topic_star_label";
import type { ChatTopic, ChatTopicCategory } from "@/chat/model/chat_topic";
import { CustomizedCollectionWidget } from "@/common/component/customized_collection_widget";
import { dark, white } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { Box, Stack } from "@/toolkit/layout";
import { Text } from "@/toolkit/text";

/**
 * The white disc inside is 10 smaller, which leaves a coloured band 5 wide.
 */
const ring = 94;

/** The topics of a category, below its name. */
export function TopicGridLayout(props: { category: ChatTopicCategory; scene: TopicScene }) {
  const { category, scene } = props;
  // The card starts at 55, half of the title's 110, so the title straddles its edge. The tiles
  // start at 55 + 76 = 131, which is 21 below the title.
  return (
    <Stack>
      <Box padding={{ top: 55 }}>
        <TopicTiles topics={category.topicList ?? []} scene={scene} top={76} hasEffects />
      </Box>
      <Box left={0} right={0} top={0} align="center">
        <TopicGridTitle category={category} />
      </Box>
      <Box left={69} right={0} top={56} align="center">
        <TopicStarLabel star={category.star} />
      </Box>
    </Stack>
  );
}

interface TopicTilesProps {
  topics: readonly ChatTopic[];
  scene: TopicScene;
  /** Room above the first line. */
  top: number;
  /**
   * Without it tiles get no scene key and play no pass effect.
   */
  hasEffects?: boolean;
}

/** A card with topics, three in a line. */
export function TopicTiles({ topics, scene, top, hasEffects = false }: TopicTilesProps) {
  return (
    <Box
      radius={16}
      color={white}
      shadow={{ color: 0x99ededed, y: 8, blur: 20 }}
      padding={{ horizontal: 4, top, bottom: 29 }}
    >
      <CustomizedCollectionWidget
        itemCount={topics.length}
        crossAxisCount={3}
        mainAxisSpacing={24}
        crossAxisSpacing={0}
        itemBuilder={(index) => {
          // An index without a topic draws nothing.
          const topic = topics[index];
          return (
            topic && (
              <TopicGridItem
                viewKey={hasEffects ? scene.getKeyForTopic(topic.id) : undefined}
                topic={topic}
                scene={scene}
                showUnlockEffect={hasEffects && scene.showUnlockEffect}
              />
            )
          );
        }}
      />
    </Box>
  );
}

/** The name of a category within a ring that shows how much of it is learnt. */
function TopicGridTitle({ category }: { category: ChatTopicCategory }) {
  // A rate of 0.25 gives 90 degrees. Both colour stops use the same angle, which makes a sharp
  // edge instead of a blend.
  const share = category.learningRate * 360;
  return (
    <Box width={110} height={110} radius={55} color={0xfff7f7f7} align="center">
      <Box
        width={ring}
        height={ring}
        radius={ring / 2}
        background={`conic-gradient(#fde234 ${share}deg, #dadada ${share}deg)`}
        align="center"
      >
        <Box width={ring - 10} height={ring - 10} radius={ring / 2} color={white} align="center">
          <Box width={70}>
            <Text size={14} weight={QZFonts.medium} color={dark} align="center">
              {category.name ?? ""}
            </Text>
          </Box>
        </Box>
      </Box>
    </Box>
  );
}
