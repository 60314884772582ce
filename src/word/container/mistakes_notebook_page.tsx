/*
 * Shows a book's wrongly answered words in two lists, one for each sort order, which the learner
 * switches by tab or by swiping. Each order has its own manager, but the first one's status alone
 * decides whether the page shows loading, emptiness or the lists. Opening the review or choosing
 * another book leads to another page; on return both lists are cleared and loaded again. The
 * selected index changes only when the pager reports a new page, so tabs and swipes take the same
 * path.
 */
import type { ReactNode } from "react";
import { CustomizedAppBar } from "@/common/component/customized_app_bar";
import { CustomizedButton } from "@/common/component/customized_button";
import { EmptyDataSetWidget } from "@/common/component/empty_data_set_widget";
import { StatusView } from "@/common/component/loaded_view";
import { SafeState } from "@/common/component/safe_state";
import { white } from "@/common/constant/colors";
import { onQZEvent } from "@/common/util/applog";
import { openPage } from "@/common/util/push_page_route";
import { pages } from "@/pages";
import { Image } from "@/toolkit/image";
import { Box, Column } from "@/toolkit/layout";
import { Pager } from "@/toolkit/pager";
import { ViewKey } from "@/toolkit/state";
import { MistakesWordCell } from "@/word/component/mistakes_word_cell";
import {
  BottomStrip,
  SwitchBookButton,
  WordRows,
  WordTabs,
} from "@/word/component/word_list_parts";
import { MistakesOrder, MistakesWordListManager } from "@/word/manager/word_record_list_manager";
import { wordTab } from "@/word/manager/word_tab";
import type { WordItem } from "@/word/model/word_card";
import { gotoWordTab } from "@/word/util/goto_word_tab";
import { getTagById, getTagId, tagToEnglishMap } from "@/word/util/word_books";

/**
 * The position in this array links a tab title, an event name and an entry of `lists`, so all of
 * them must keep the same order.
 */
const orders = [
  { title: "智能排序", eventName: "recommend" },
  { title: "次数排序", eventName: "times" },
];
const emptyPicture = <Image name="images/ic_no_bought_course.png" width={97} height={105} />;
const titles = orders.map(({ title }) => title);

/** The words of a book that the learner got wrong. */
export class MistakesNotebookPage extends SafeState {
  private readonly pager = new ViewKey<Pager>();
  /**
   * Starts with the book of the word tab. Field initialisers run from top to bottom, so this must
   * stay above the managers that take it, and `first` above `lists` and `status`.
   */
  private bookId = getTagId(wordTab.current?.currentTag ?? "");
  private readonly first = new MistakesWordListManager(MistakesOrder.recommend, this.bookId);
  /**
   * Pairs each manager with the key of its rows, so that a tab can scroll its own list to the top.
   */
  private readonly lists = [
    this.first,
    new MistakesWordListManager(MistakesOrder.times, this.bookId),
  ].map((words) => ({ words, rows: new ViewKey<WordRows<WordItem>>() }));
  /**
   * A copy of the first manager's status, kept here because `switchBook` sets it to loading before
   * the manager has anything to report.
   */
  private status = this.first.status;
  private selected = 0;

  protected override initState(): void {
    super.initState();
    // Set before the refresh below, so that the end of that load can't be missed. It is also what
    // ends the loading status after a change of book.
    this.first.onFirstLoadDone = () => this.setState(() => (this.status = this.first.status));
    void this.first.refresh();
    this.report("enter_incorrection_book");
  }

  /** `book` is left out when it is not known. */
  private report(event: string): void {
    const book = tagToEnglishMap.get(getTagById(this.bookId));
    // The type follows `selected`, so that must be up to date before an event is sent.
    onQZEvent(event, { extMap: { book, type: orders[this.selected]?.eventName } });
  }

  private reload(): void {
    for (const { words } of this.lists) void words.refresh({ clear: true });
  }

  /**
   * Called with a word from a row, to begin there, and without one from the button at the bottom.
   */
  private readonly review = async (wrongWord?: string): Promise<void> => {
    this.report("review_incorrection_list");
    await openPage(pages.MistakesReviewPage({ tag: getTagById(this.bookId), wrongWord }));
    // Waits for the review page to close, since the answers given there may have changed both
    // lists.
    this.reload();
  };

  private readonly switchBook = async (): Promise<void> => {
    const bookId = await openPage<number>(pages.WordBookPage({ enterFrom: "mistakes_notebook" }));
    // Leaving the book page without a choice gives undefined; that and the same book keep the
    // lists as they are.
    if (bookId === undefined || bookId === this.bookId) return;
    this.setState(() => {
      this.bookId = bookId;
      this.status = "loading";
    });
    // Both managers need the new id before `reload`, or they would fetch the old book's words
    // again.
    for (const { words } of this.lists) words.bookId = bookId;
    this.reload();
  };

  /**
   * A tap on the current tab scrolls its list to the top. For another tab only the pager moves;
   * `changeTab` then updates the selection.
   */
  private readonly selectTab = (index: number): void => {
    if (index === this.selected) this.lists[index]?.rows.state?.scrollToTop();
    else this.pager.state?.jumpToPage(index);
  };

  private readonly changeTab = (index: number): void => {
    if (index === this.selected) return;
    // Set before the report, so that the event names the order just chosen.
    this.setState(() => (this.selected = index));
    this.report("rank");
  };

  private readonly buildRow = (word: WordItem): ReactNode => (
    <MistakesWordCell word={word} onTap={() => void this.review(word.vocabulary)} />
  );

  /**
   * The pager asks for a page by index; an index without a list gives an empty page.
   */
  private readonly buildList = (index: number): ReactNode => {
    const list = this.lists[index];
    if (!list) return null;
    const { words, rows } = list;
    return (
      <WordRows
        viewKey={rows}
        words={words}
        keyOf={(_, place) => place}
        buildRow={this.buildRow}
        retry={() => void words.refresh()}
      />
    );
  };

  protected build(): ReactNode {
    const { status } = this;
    // The bottom button has two jobs: with no mistakes it leads to the word tab, otherwise it
    // starts a review. While loading or after a failure it is not shown.
    const isEmpty = status === "emptyData";
    return (
      <Column height="100%" cross="stretch" color={white}>
        <CustomizedAppBar
          context={this.context}
          title={`${getTagById(this.bookId)} - 错题本`}
          actions={<SwitchBookButton onTap={() => void this.switchBook()} />}
        />
        <StatusView
          status={status}
          load={() => void this.first.refresh()}
          empty={() => <EmptyDataSetWidget image={emptyPicture} msg="当前词书还没有错题" />}
          build={() => this.buildLists()}
        />
        {(isEmpty || status === "success") && (
          <BottomStrip bottom={this.padding.bottom}>
            <CustomizedButton.mainYellowStyle
              title={isEmpty ? "去学习" : "复习错题"}
              onTap={isEmpty ? () => gotoWordTab("Incorrection_book") : () => void this.review()}
            />
          </BottomStrip>
        )}
      </Column>
    );
  }

  private buildLists(): ReactNode {
    return (
      <Column height="100%" cross="stretch">
        <WordTabs titles={titles} selected={this.selected} onTap={this.selectTab} />
        <Box flex={1}>
          <Pager
            viewKey={this.pager}
            initialPage={this.selected}
            itemCount={titles.length}
            keep={1}
            itemBuilder={this.buildList}
            onPageChanged={this.changeTab}
          />
        </Box>
      </Column>
    );
  }
}
