import type { ReactNode } from "react";
import { CustomMessageCell } from "@/common/component/custom_message_cell";
import { SafeState } from "@/common/component/safe_state";
import { SectionListView } from "@/common/component/section_list_view";
import { dark } from "@/common/constant/colors";
import { defaultAvatarUrl } from "@/common/model/user";
import {
  serviceBackground,
  serviceListHeight,
  ServicePageFrame,
} from "@/im/component/service_page_frame";
import { StatusLine } from "@/im/component/status_line";
import { UserInfoManager } from "@/im/manager/user_info_manager";
import type { FriendInfo } from "@/im/model/friend_info";
import { imServices } from "@/im/util/im_services";
import { requesterOf } from "@/im/util/im_utils";
import { ServiceMessages } from "@/im/util/service_messages";
import { Alog } from "@/packages/zr_alog/alog";
import type { Conversation } from "@/packages/zr_im/model/im_conversation";
import type { Message } from "@/packages/zr_im/model/im_message";
import { Box } from "@/toolkit/layout";
import type { ScrollView } from "@/toolkit/scroll_view";
import { ViewKey } from "@/toolkit/state";
import { Text } from "@/toolkit/text";

interface RequestListPageProps {
  /** As it was when it was tapped, with what was unread then. */
  conversation: Conversation;
}

const tag = "RequestListManager";
const rowHeight = 76;

/** Who has asked the user for something. Each stands once among the new ones, once among the rest. */
export abstract class RequestListPage extends SafeState<RequestListPageProps> {
  /** All that have been loaded, the latest first. */
  protected readonly messages: Message[] = [];
  private news: ReadonlySet<Message> = new Set();
  private readonly source = new ServiceMessages(this.props.conversation.conversationId, {
    tag,
    mayGoOn: () => this.mounted,
  });
  private readonly list = new ViewKey<ScrollView>();
  private hasMore = true;
  private loading: Promise<void> | undefined;

  protected abstract readonly title: string;
  /** Over the new ones and over the rest. */
  protected abstract readonly headers: readonly [string, string];
  protected abstract readonly text: string;
  /** What the pages that are opened from here hear of it. */
  protected abstract readonly enterFrom: string;

  protected abstract buildButton(userId: string, message: Message): ReactNode;
  /** Offered in the profiles as well. */
  protected startVideoChat?(userId: string): void;

  protected override initState(): void {
    super.initState();
    void this.load(() => this.loadNewest()).then(() => this.fill());
  }

  protected override frontChanged(isFront: boolean): void {
    // Asks again who is online.
    if (isFront) this.updateUI();
  }

  /** One at a time; who asks meanwhile waits for the one that runs. */
  private load(run = () => this.loadOlder()): Promise<void> {
    this.loading ??= run().finally(() => this.setState(() => (this.loading = undefined)));
    return this.loading;
  }

  private async loadNewest(): Promise<void> {
    const page = await this.source.newest();
    const { unreadCount = 0 } = this.props.conversation;
    this.news = new Set(page.slice(0, unreadCount));
    await this.take(page);
    log(`未去重总数 = ${page.length}, ${this.counts}`);
  }

  /** Enough for three screens. */
  private async loadOlder(): Promise<void> {
    const wanted = this.rowCount + Math.ceil((serviceListHeight(this.context) / rowHeight) * 3);
    while (this.mounted && this.hasMore && this.rowCount < wanted) {
      const page = await this.source.older();
      this.hasMore = page.length > 0;
      await this.take(page);
    }
    log(this.hasMore ? `load more之后, ${this.counts}` : "load more没有新数据了");
  }

  private async take(page: readonly Message[]): Promise<void> {
    await fetchSenders(page);
    this.messages.push(...page);
    this.updateUI();
  }

  /**
   * What each has sent last, by the user's id. Who is known has a row, the others get theirs as soon
   * as they are.
   */
  private get sections() {
    const sections = [new Map<string, Message>(), new Map<string, Message>()] as const;
    for (const message of this.messages) {
      const rows = sections[this.news.has(message) ? 0 : 1];
      const userId = requesterOf(message);
      if (!userId || rows.has(userId)) continue;
      if (UserInfoManager.instance.userInfo(userId)) rows.set(userId, message);
    }
    return sections;
  }

  private get rowCount(): number {
    const [newer, older] = this.sections;
    return newer.size + older.size;
  }

  private get counts(): string {
    const [newer, older] = this.sections;
    return `新邀请数 = ${newer.size}, 旧邀请数 =  ${older.size}`;
  }

  private async fill(): Promise<void> {
    while (
      this.mounted &&
      this.hasMore &&
      this.rowCount * rowHeight < serviceListHeight(this.context)
    ) {
      await this.load();
    }
  }

  private readonly followScroll = (offset: number): void => {
    const end = this.list.state?.maxOffset ?? Infinity;
    if (this.hasMore && offset >= end - serviceListHeight(this.context)) void this.load();
  };

  protected build(): ReactNode {
    const rows = this.sections.map((section) => [...section]);
    return (
      <ServicePageFrame
        title={this.title}
        conversation={this.props.conversation}
        isLoading={this.loading !== undefined && rows.flat().length === 0}
      >
        <SectionListView
          scrollController={this.list}
          backgroundColor={serviceBackground}
          numberOfSections={rows.length}
          numberOfRowsInSection={(section) => rows[section]?.length ?? 0}
          itemExtent={rowHeight}
          headerBuilder={(section) => <Header>{this.headers[section]}</Header>}
          itemBuilder={(section, row) => {
            const request = rows[section]?.[row];
            return request && this.buildRow(...request);
          }}
          onScroll={this.followScroll}
        />
      </ServicePageFrame>
    );
  }

  private buildRow(userId: string, message: Message): ReactNode {
    const users = UserInfoManager.instance;
    const info = users.userInfo(userId);
    return (
      <CustomMessageCell
        avatar={info?.avatar ?? defaultAvatarUrl}
        sender={info?.nickName}
        contentWidget={<StatusLine status={users.userStatus(userId)}>{this.text}</StatusLine>}
        accessoryView={this.buildButton(userId, message)}
        onTap={info && (() => this.openDetail(info))}
      />
    );
  }

  private openDetail(friendInfo: FriendInfo): void {
    const { enterFrom } = this;
    const videoChatTap = this.startVideoChat && (() => this.startVideoChat?.(friendInfo.userId));
    void imServices.openFriendDetail({ friendInfo, enterFrom, videoChatTap });
  }
}

function Header({ children }: { children: ReactNode }) {
  return (
    <Box height={40} padding={{ horizontal: 16 }} color={serviceBackground} align="left">
      <Text size={16} color={dark}>
        {children}
      </Text>
    </Box>
  );
}

const log = (message: string) => void Alog.info(tag, message);

async function fetchSenders(page: readonly Message[]): Promise<void> {
  const users = UserInfoManager.instance;
  const senders = new Set(page.flatMap((message) => requesterOf(message) ?? []));
  const missing = [...senders].filter((id) => !users.userInfo(id, { asyncEnabled: false }));
  if (missing.length > 0) await users.fetchUserInfoList(missing);
}
