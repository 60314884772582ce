import type { ReactNode } from "react";
import { CustomizedAppBar } from "@/common/component/customized_app_bar";
import { CustomizedButton } from "@/common/component/customized_button";
import { SafeState } from "@/common/component/safe_state";
import { white } from "@/common/constant/colors";
import { onQZEvent } from "@/common/util/applog";
import { openPage } from "@/common/util/push_page_route";
import { pages } from "@/pages";
import { Box, Column } from "@/toolkit/layout";
import { Pager } from "@/toolkit/pager";
import { ViewKey } from "@/toolkit/state";
import { WordCell } from "@/word/component/word_cell";
import {
  BottomStrip,
  SwitchBookButton,
  WordRows,
  WordTabs,
} from "@/word/component/word_list_parts";
import { WordCounter } from "@/word/manager/word_counter";
import { WordListManager } from "@/word/manager/word_list_manager";
import { revertedWords, WordRecordListManager } from "@/word/manager/word_record_list_manager";
import { wordTab } from "@/word/manager/word_tab";
import type { VideoFeed } from "@/word/model/video_feed";
import { gotoWordTab } from "@/word/util/goto_word_tab";
import { getTagById, getTagId } from "@/word/util/word_books";
import { getWordRecordCounts, WordListType } from "@/word/util/word_record_http_utils";

const { learnt, unlearnt, toReview, mastered } = WordListType;
const titles = ["已学", "未学", "待复习", "已掌握"];
const types = [learnt, unlearnt, toReview, mastered];

/** The words of a book, by how far the learner is with them. */
export class WordRecordListPage extends SafeState {
  private readonly pager = new ViewKey<Pager>();
  private bookId = getTagId(wordTab.current?.currentTag ?? "");
  private readonly lists = types.map((type) => new WordRecordListManager(type, this.bookId));
  /** Empty before the first reply. */
  private counts: number[] = [];
  private countRequests = 0;
  private selected = 0;

  protected override initState(): void {
    super.initState();
    void this.fetchCounts();
    this.own(revertedWords.listen((row) => this.takeReverted(row)));
    onQZEvent("word_list", { extMap: { book: wordTab.current?.tagEnglish } });
  }

  private async fetchCounts(): Promise<void> {
    const request = ++this.countRequests;
    const mayGoOn = () => this.mounted && request === this.countRequests;
    const counts = await getWordRecordCounts(this.bookId, mayGoOn);
    if (typeof counts === "string" || request !== this.countRequests) return;
    this.setState(() => (this.counts = counts));
  }

  private takeReverted(row: VideoFeed): void {
    this.lists[types.indexOf(toReview)]?.add(row);
    const changeOf = (index: number) =>
      Number(types[index] === toReview) - Number(types[index] === mastered);
    this.setState(() => {
      this.counts = this.counts.map((count, index) => count + changeOf(index));
    });
    // Those that are on their way may be from before.
    if (this.counts.length === 0) void this.fetchCounts();
  }

  private get needReview(): boolean {
    return types[this.selected] !== unlearnt && (this.counts[this.selected] ?? 0) > 0;
  }

  private readonly review = async (): Promise<void> => {
    const tag = getTagById(this.bookId);
    await openPage(pages.WordReviewPage({ tag, enterFrom: "word_list" }));
    void this.fetchCounts();
    for (const list of this.lists) {
      if (list.listType === toReview || list.listType === mastered)
        void list.refresh({ clear: true });
    }
  };

  private readonly switchBook = async (): Promise<void> => {
    const bookId = await openPage<number>(pages.WordBookPage({ enterFrom: "word_list" }));
    if (bookId === undefined || bookId === this.bookId) return;
    this.setState(() => {
      this.bookId = bookId;
      this.counts = [];
    });
    void this.fetchCounts();
    for (const list of this.lists) {
      list.bookId = bookId;
      void list.refresh({ clear: true });
    }
  };

  protected override dispose(): void {
    void wordTab.current?.updateWordCounter();
    super.dispose();
  }

  private readonly buildList = (index: number): ReactNode => {
    const manager = this.lists[index];
    return manager && <WordRecordList manager={manager} onRetry={() => void this.fetchCounts()} />;
  };

  protected build(): ReactNode {
    const { selected, needReview } = this;
    return (
      <Column height="100%" cross="stretch" color={white}>
        <CustomizedAppBar
          context={this.context}
          title={`${getTagById(this.bookId)} - 单词列表`}
          actions={<SwitchBookButton onTap={() => void this.switchBook()} />}
        />
        <WordTabs
          titles={titles}
          counts={this.counts}
          selected={selected}
          onTap={(index) => this.pager.state?.jumpToPage(index)}
        />
        <Box flex={1}>
          <Pager
            viewKey={this.pager}
            itemCount={titles.length}
            keep={titles.length}
            itemBuilder={this.buildList}
            onPageChanged={(index) => this.setState(() => (this.selected = index))}
          />
        </Box>
        <BottomStrip bottom={this.padding.bottom}>
          <CustomizedButton.mainYellowStyle
            title={needReview ? "去复习" : "去学习"}
            onTap={needReview ? () => void this.review() : () => gotoWordTab("word_list")}
          />
        </BottomStrip>
      </Column>
    );
  }
}

interface WordRecordListProps {
  manager: WordRecordListManager;
  onRetry: () => void;
}

/** One of the lists. A tap opens its words as cards. */
class WordRecordList extends SafeState<WordRecordListProps> {
  /** The feed takes the book's name, which can change, so each visit has a new one. */
  private openCards(row: VideoFeed): void {
    const { manager } = this.props;
    const feedIndex = manager.items.indexOf(row);
    const wordListManager = new WordListManager(getTagById(manager.bookId), {
      wordCounter: new WordCounter(),
    });
    wordListManager.wordRecordListManager = manager;
    void openPage(pages.WordMeaningPage({ wordListManager, feedIndex }));
  }

  private readonly buildRow = (row: VideoFeed): ReactNode => {
    const { manager } = this.props;
    if (!row.wordItem) return null;
    const revert = () => void manager.revertKnownWord(row);
    return (
      <WordCell
        word={row.wordItem}
        revertAction={manager.listType === mastered ? revert : undefined}
        onTap={() => this.openCards(row)}
      />
    );
  };

  private readonly retry = (): void => {
    this.props.onRetry();
    void this.props.manager.refresh();
  };

  protected build(): ReactNode {
    return (
      <WordRows
        words={this.props.manager}
        keyOf={({ key }) => key}
        buildRow={this.buildRow}
        retry={this.retry}
      />
    );
  }
}
