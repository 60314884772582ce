/*
 * Shows the word books on one shelf for each category and acts on the one that is tapped.
 * LoadedView runs loadBooks and hands the shelves to the builder. A tap first moves the word tab
 * to the book; then the `enterFrom` of the page decides whether the route closes with a result or
 * the learner is led to the word tab.
 */
import type { ReactNode } from "react";
import { CustomizedAppBar } from "@/common/component/customized_app_bar";
import { CustomizedCollectionWidget } from "@/common/component/customized_collection_widget";
import { LoadedView } from "@/common/component/loaded_view";
import { SafeState } from "@/common/component/safe_state";
import { dark, white } from "@/common/constant/colors";
import { onQZEvent } from "@/common/util/applog";
import { Box, Column } from "@/toolkit/layout";
import { ScrollView } from "@/toolkit/scroll_view";
import { Text } from "@/toolkit/text";
import { WordBookCard } from "@/word/component/word_book_card";
import { wordTab } from "@/word/manager/word_tab";
import type { WordLearningRecord } from "@/word/model/word_learning_record";
import { gotoWordTab } from "@/word/util/goto_word_tab";
import { getLearningRecord, LearningRecordType } from "@/word/util/word_record_http_utils";

const chosenFrom = "book_list";

/**
 * From the `enterFrom` of the page to the value that is reported. An origin that is not listed, or
 * none, is reported as "mine".
 */
const eventNames = new Map([
  ["modify_learning_plan", "modify"],
  ["word_list", "word_list"],
  ["make_plan", "make_plan"],
  ["finish_learning_plan", "finish_learning"],
  ["mistakes_notebook", "Incorrection_book"],
]);

/** By their categories. */
async function loadBooks(): Promise<[category: string, books: WordLearningRecord[]][]> {
  const reply = await getLearningRecord(LearningRecordType.all, { needPlan: true });
  // Thrown, so that a failed request reaches LoadedView as a failed load and not as an empty
  // library.
  if (typeof reply === "string") throw new Error(reply);
  return [...reply.byCategory];
}

/** All word books. The page is closed with the chosen one, or leads to its words. */
export class WordBookPage extends SafeState<{ enterFrom?: string }> {
  protected override initState(): void {
    super.initState();
    const enter_from = eventNames.get(this.props.enterFrom ?? "") ?? "mine";
    onQZEvent("enter_book_list", { extMap: { enter_from } });
  }

  private choose(book: WordLearningRecord): void {
    const { enterFrom } = this.props;
    const { route } = this.context;
    // The jump comes before the route closes, because PlanModifyPage compares the title of the
    // book it gets with the tab's current tag and drops a book that the tab has not taken.
    wordTab.current?.jumpToTag(book.pkgTitle ?? "", { enterFrom: chosenFrom });
    // The result differs by opener: these two get the bare id, while the plan page needs the whole
    // record to show its card and its count.
    if (enterFrom === "word_list" || enterFrom === "mistakes_notebook") route?.close(book.id);
    else if (enterFrom === "modify_learning_plan") route?.close(book);
    else gotoWordTab(chosenFrom);
  }

  protected build(): ReactNode {
    return (
      <Column height="100%" cross="stretch" color={white}>
        <CustomizedAppBar context={this.context} title="词书库" />
        <LoadedView
          load={loadBooks}
          build={(shelves) => (
            <ScrollView height="100%">
              {shelves.map(([category, books]) => this.buildShelf(category, books))}
              <Box height={this.padding.bottom} />
            </ScrollView>
          )}
        />
      </Column>
    );
  }

  private buildShelf(category: string, books: WordLearningRecord[]): ReactNode {
    // The space between the three columns grows with the screen: at a width of 375 it is 0.08 ×
    // 375 = 30.
    return (
      <Column key={category} cross="stretch" padding={{ horizontal: 20, top: 16 }} gap={12}>
        <Text size={15} weight={600} color={dark}>
          {category}
        </Text>
        <CustomizedCollectionWidget
          itemCount={books.length}
          itemBuilder={(index) => {
            const book = books[index];
            // An index past the end of the shelf gives no card.
            return book && <WordBookCard wordBook={book} onTap={() => this.choose(book)} />;
          }}
          crossAxisCount={3}
          mainAxisSpacing={2.5}
          crossAxisSpacing={this.context.screen.width * 0.08}
          childAspectRatio={0.48}
        />
      </Column>
    );
  }
}
