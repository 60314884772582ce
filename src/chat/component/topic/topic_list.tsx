import type { ReactNode } from "react";
import { TopicCell } from "@/chat/component/topic/topic_cell";
import { LearningValueDataCenter } from "@/chat/manager/learning_value_data_center";
import type { ChatTopic } from "@/chat/model/chat_topic";
import { openVideoChatPage } from "@/chat/util/chat_tools";
import { getStudyTopicRecord } from "@/chat/util/study_api";
import { EmptyDataSetWidget } from "@/common/component/empty_data_set_widget";
import { LoadMoreWidget } from "@/common/component/load_more_widget";
import { StatusView } from "@/common/component/loaded_view";
import { SafeState } from "@/common/component/safe_state";
import { QZToast } from "@/common/component/toast";
import { yellow } from "@/common/constant/colors";
import { UserAccountManager } from "@/common/manager/user_account_manager";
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
export class TopicList extends SafeState<TopicListProps> {
  private readonly list = new ViewKey<ScrollView>();
  private status: PageStatus = "loading";
  private topics: ChatTopic[] = [];
  private offset: number | undefined;
  private hasMore = false;
  private isLoadingMore = false;
  /** The last request, and the last reload that has been answered. */
  private lastRequest = 0;
  private lastReload = 0;

  protected override initState(): void {
    super.initState();
    if (!UserAccountManager.instance.isLogin) {
      this.observeLoginStatusChange(() => this.load({ reload: true }));
    }
    this.load();
  }

  private load({ reload = false, more = false } = {}): void {
    const request = ++this.lastRequest;
    this.setState(() => {
      if (more) this.isLoadingMore = true;
      else if (!reload) this.status = "loading";
    });
    const end = (topics: ChatTopic[]) =>
      this.setState(() => {
        if (more) this.isLoadingMore = false;
        if (request < this.lastReload) return;
        this.topics = topics;
        this.status = topics.length > 0 ? "success" : "emptyData";
      });
    const params = {
      status: this.props.status,
      offset: reload ? 0 : this.offset,
      count: (reload && this.topics.length) || pageSize,
    };
    getStudyTopicRecord(params, {
      onSuccess: ({ items, hasMore, offset }) => {
        if (request >= this.lastReload) {
          this.hasMore = hasMore;
          this.offset = offset;
        }
        if (reload) this.lastReload = request;
        end(reload ? items : [...this.topics, ...items]);
      },
      onFailure: (message) => {
        QZToast.showToast(message);
        end(this.topics);
      },
    });
  }

  private readonly loadMore = (): void => {
    if (this.hasMore && !this.isLoadingMore) this.load({ more: true });
  };

  private readonly followScroll = (offset: number): void => {
    const { maxOffset = 0 } = this.list.state ?? {};
    if (offset > maxOffset - this.context.screen.height) this.loadMore();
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
    return (
      <StatusView
        status={this.status}
        load={() => openVideoChatPage({ enterFrom, autoMatch: true })}
        progressColor={yellow}
        empty={({ onPressed }) => (
          <EmptyDataSetWidget.noPracticedDialogue
            masteredMode={status === masteredStatus}
            onPressed={onPressed}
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
        {this.hasMore && <LoadMoreWidget isLoading={this.isLoadingMore} loadMore={this.loadMore} />}
        <Box height={this.props.bottomPadding} />
      </ScrollView>
    );
  }
}
