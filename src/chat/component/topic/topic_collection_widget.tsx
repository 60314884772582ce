import type { ReactNode } from "react";
import { TopicList } from "@/chat/component/topic/topic_list";
import { learningValueConfig } from "@/chat/manager/learning_value_config_manager";
import { LearningValueDataCenter } from "@/chat/manager/learning_value_data_center";
import type { TopicStatus } from "@/chat/model/learning_value_config";
import { LoadedView } from "@/common/component/loaded_view";
import { PageRouteAware } from "@/common/component/route_aware";
import { SafeState } from "@/common/component/safe_state";
import { dark, white, yellow } from "@/common/constant/colors";
import { Box, Column, Row, Stack } from "@/toolkit/layout";
import { Pager } from "@/toolkit/pager";
import { ViewKey } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";

interface TopicCollectionWidgetProps {
  /** How many topics have a status, by its number. */
  countMap: ReadonlyMap<string, number> | undefined;
  /** The status that is shown first. */
  initStatus: number;
  enterFrom: string;
  /** Room below the last row of each list. */
  bottomPadding: number;
}

/** The practised topics by how well the learner knows them. */
export function TopicCollectionWidget(props: TopicCollectionWidgetProps) {
  const load = async () => {
    const config = await learningValueConfig.get();
    if (!config) throw new Error("There is no learning-value config");
    return config.practicedTopicInfo;
  };
  return (
    <LoadedView
      load={load}
      progressColor={yellow}
      build={(statuses) => <TopicPager {...props} statuses={statuses} />}
    />
  );
}

class TopicPager extends PageRouteAware(
  SafeState<TopicCollectionWidgetProps & { statuses: readonly TopicStatus[] }>,
) {
  private readonly pager = new ViewKey<Pager>();
  private selected = Math.max(
    this.props.statuses.findIndex(({ status }) => status === this.props.initStatus),
    0,
  );

  protected override initState(): void {
    super.initState();
    this.whenNetworkConnected(() => this.markLatest());
    this.markLatest();
  }

  override didPopNext(): void {
    super.didPopNext();
    this.markLatest();
  }

  /** Lists show which topic was studied last. */
  private markLatest(): void {
    void LearningValueDataCenter.instance.load();
  }

  private readonly buildList = (index: number): ReactNode => {
    const { statuses, enterFrom, bottomPadding } = this.props;
    const status = statuses[index]?.status;
    if (status === undefined) return null;
    return <TopicList status={status} enterFrom={enterFrom} bottomPadding={bottomPadding} />;
  };

  protected build(): ReactNode {
    const { statuses } = this.props;
    return (
      <Column height="100%" cross="stretch">
        <Row role="tablist" height={40} color={white}>
          {statuses.map((status, index) => this.buildTab(status, index))}
        </Row>
        <Box height={8} color={0xfff7f7f7} />
        <Box flex={1}>
          <Pager
            viewKey={this.pager}
            initialPage={this.selected}
            itemCount={statuses.length}
            keep={statuses.length}
            itemBuilder={this.buildList}
            onPageChanged={(index) => this.setState(() => (this.selected = index))}
          />
        </Box>
      </Column>
    );
  }

  private buildTab({ status, text }: TopicStatus, index: number): ReactNode {
    const isSelected = index === this.selected;
    const weight = isSelected ? 500 : 400;
    const { countMap } = this.props;
    return (
      <Tap
        key={status}
        role="tab"
        selected={isSelected}
        flex={1}
        height="100%"
        onTap={() => this.pager.state?.jumpToPage(index)}
      >
        <Column height="100%" main="between" padding={{ top: 6 }}>
          <Stack>
            <Text size={16} weight={weight} color={dark}>
              {text}
            </Text>
            <Box left="100%" bottom={1} padding={{ left: 4 }}>
              <Text size={11} weight={weight} color={isSelected ? dark : 0xff959ba0}>
                {countMap && (countMap.get(String(status)) ?? 0)}
              </Text>
            </Box>
          </Stack>
          <Box width={18} height={4} color={isSelected ? dark : white} />
        </Column>
      </Tap>
    );
  }
}
