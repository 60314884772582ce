import type { ReactNode } from "react";
import { TopicCell } from "@/chat/component/topic/topic_cell";
import { LearningValueDataCenter } from "@/chat/manager/learning_value_data_center";
import type { ChatTopic } from "@/chat/model/chat_topic";
import { openVideoChatPage } from "@/chat/util/chat_tools";
import { getStudyTopicRecord } from "@/chat/util/study_api";
import { EmptyDataSetWidget } from "@/common/component/empty_data_set_widget";
import { LoadMoreWidget } from "@/common/component/load_more_widget";
import { StatusView } from "@/common/component/loaded_view";
import { PageRouteAware } from "@/common/component/route_aware";
import { SafeState } from "@/common/component/safe_state";
import { QZToast } from "@/common/component/toast";
import { yellow } from "@/common/constant/colors";
import type { PageStatus } from "@/common/util/page_status";
import { Box } from "@/toolkit/layout";
import { ListRows } from "@/toolkit/list_view";
import { ScrollView } from "@/toolkit/scroll_view";
import { ViewKey } from "@/toolkit/state";

interface TopicListProps {
  /** Of mastery, as the service numbers it. */
  status: number;
  enterFrom: string;
  /** Room below the last row. */
  bottomPadding: number;
}

const pageSize = 15;
const masteredStatus = 2;
const rowHeight = 166;

/** The topics that the learner has practised, of one state of mastery. */
export class TopicList extends PageRouteAware(SafeState<TopicListProps>) {
  private readonly list = new ViewKey<ScrollView>();
  private status: PageStatus = "loading";
  private topics: ChatTopic[] = [];
  private offset: number | undefined;
  private hasMore = false;
  /** The load that is under way. */
  private loading: object | undefined;

  protected override initState(): void {
    super.initState();
    void this.load();
  }

  /** She may have practised meanwhile. */
  override didPopNext(): void {
    super.didPopNext();
    void this.load({ refresh: true });
  }

  /** Fetches the next page, or what is shown anew. */
  private async load({ refresh = false } = {}): Promise<void> {
    if (this.loading && !refresh) return;
    const loading = (this.loading = {});
    const { length } = this.topics;
    if (length === 0 && (!refresh || this.status === "error")) this.status = "loading";
    this.setState();
    const part = refresh
      ? { offset: 0, count: length || pageSize }
      : { offset: this.offset, count: pageSize };
    const page = await getStudyTopicRecord({ status: this.props.status, ...part });
    if (loading !== this.loading) return;
    this.loading = undefined;
    if (typeof page === "string") {
      if (length === 0) this.status = "error";
      else if (!refresh) QZToast.showToast(page);
    } else {
      this.topics = refresh ? page.items : [...this.topics, ...page.items];
      this.offset = page.offset;
      this.hasMore = page.hasMore;
      this.status = this.topics.length > 0 ? "success" : "emptyData";
    }
    this.setState();
  }

  private readonly followScroll = (offset: number): void => {
    const { maxOffset = 0 } = this.list.state ?? {};
    const isNearEnd = offset > maxOffset - this.context.screen.height;
    if (this.hasMore && isNearEnd) void this.load();
  };

  private readonly buildRow = (topic: ChatTopic): ReactNode => (
    <Box height={rowHeight}>
      <TopicCell
        topic={topic}
        learningNow={topic.id === LearningValueDataCenter.instance.recentStudyTopic?.id}
        enterFrom={this.props.enterFrom}
      />
    </Box>
  );

  protected build(): ReactNode {
    const { enterFrom, status } = this.props;
    const practise = () => void openVideoChatPage({ enterFrom, autoMatch: true });
    return (
      <StatusView
        status={this.status}
        load={() => void this.load()}
        progressColor={yellow}
        empty={() => (
          <EmptyDataSetWidget.noPracticedDialogue
            masteredMode={status === masteredStatus}
            onPressed={practise}
          />
        )}
        build={() => this.buildList()}
      />
    );
  }

  private buildList(): ReactNode {
    return (
      <ScrollView viewKey={this.list} height="100%" color={0xfff7f7f7} onScroll={this.followScroll}>
        <ListRows
          items={this.topics}
          keyOf={(_, index) => index}
          itemExtent={rowHeight}
          itemBuilder={this.buildRow}
        />
        {this.hasMore && (
          <LoadMoreWidget
            isLoading={this.loading !== undefined}
            loadMore={() => void this.load()}
          />
        )}
        <Box height={this.props.bottomPadding} />
      </ScrollView>
    );
  }
}
