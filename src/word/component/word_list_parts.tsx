/*
 * Provides the pieces that word list pages are built from: tabs, a button to switch books, a
 * bottom strip and a list that loads more as it is scrolled. The list works on an object handed
 * over by the page, which holds the rows, their status and the requests. WordRows sets itself as
 * that object's onChanged and redraws when called. It makes its first request once it is at the
 * front, and later ones when a downward scroll comes near the end.
 */
import type { ReactNode } from "react";
import { CustomActivityIndicator } from "@/common/component/custom_activity_indicator";
import { SimpleButton } from "@/common/component/customized_button";
import { StatusView } from "@/common/component/loaded_view";
import { SafeState } from "@/common/component/safe_state";
import { dark, grey, light, pale, white } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import type { PageStatus } from "@/common/util/page_status";
import { Box, Column, Hairline, Row } from "@/toolkit/layout";
import { ListRows } from "@/toolkit/list_view";
import { ScrollView } from "@/toolkit/scroll_view";
import { ViewKey } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { Timer } from "@/toolkit/timer";

// What the pages with lists of words share.

/** From so near to the end on, a list gets its next page. */
const loadDistance = 350;
/**
 * Counted anew from each downward scroll, so the second look comes after the learner has stopped.
 */
const lookAgainAfter = 1100;

interface WordTabsProps {
  titles: readonly string[];
  /** Beside the titles; a missing one is not known. */
  counts?: readonly number[] | undefined;
  selected: number;
  onTap: (index: number) => void;
}

/**
 * Each title is also its tab's key, so no two may be the same. With counts given, a missing entry
 * shows as "-" while a count of 0 shows as 0.
 */
export function WordTabs({ titles, counts, selected, onTap }: WordTabsProps) {
  return (
    <>
      <Row role="tablist" height={50}>
        {titles.map((title, index) => {
          const isSelected = index === selected;
          const weight = isSelected ? QZFonts.medium : 400;
          return (
            <Tap
              key={title}
              role="tab"
              selected={isSelected}
              flex={1}
              height="100%"
              onTap={() => onTap(index)}
            >
              <Row main="center" cross="start" padding={{ top: 12 }}>
                <Column gap={4}>
                  <Text size={15} weight={weight} color={dark}>
                    {title}
                  </Text>
                  <Box width={18} height={4} color={isSelected ? dark : undefined} />
                </Column>
                {counts && (
                  <Text size={15} weight={weight} color={isSelected ? dark : grey}>
                    {` ${counts[index] ?? "-"}`}
                  </Text>
                )}
              </Row>
            </Tap>
          );
        })}
      </Row>
      <Hairline color={pale} />
    </>
  );
}

export function SwitchBookButton({ onTap }: { onTap: () => void }) {
  return (
    <SimpleButton height="100%" padding={{ horizontal: 15 }} onPressed={onTap}>
      <Text size={15} color={dark}>
        切换词书
      </Text>
    </SimpleButton>
  );
}

/** The strip at the foot of a page, with the page's main button. */
export function BottomStrip({ bottom, children }: { bottom: number; children: ReactNode }) {
  // The strip grows by what is passed as bottom: with 34 it is 126 high, and its content keeps its
  // distance from the upper edge.
  return (
    <Box
      height={92 + bottom}
      padding={{ horizontal: 20, top: 16 }}
      color={white}
      shadow={{ color: 0x0f000000, blur: 8, y: -2 }}
    >
      {children}
    </Box>
  );
}

interface WordRowsProps<T> {
  /**
   * What the list needs from its manager. onChanged is overwritten by WordRows, and refresh is
   * called for the first page and for later ones alike.
   */
  words: {
    readonly items: readonly T[];
    readonly status: PageStatus;
    readonly isRequesting: boolean;
    onChanged: () => void;
    needRequestMore(): boolean;
    refresh(): unknown;
  };
  /**
   * Tells the rows apart across redraws, so two items of one list must not share a key.
   */
  keyOf: (item: T, index: number) => number;
  buildRow: (item: T) => ReactNode;
  /** Runs when the learner wants to try again. */
  retry: () => void;
}

/** A list of words that grows as the learner nears its end. */
export class WordRows<T> extends SafeState<WordRowsProps<T>> {
  /**
   * Gives access to the scroll view's offsets and to jumpTo. It has no state while no scroll view
   * is drawn, hence the optional calls.
   */
  private readonly list = new ViewKey<ScrollView>();
  /**
   * Kept to tell a scroll towards the end from one back to the top.
   */
  private lastOffset = 0;
  private hasBegun = false;
  private secondLook: Timer | undefined;

  protected override initState(): void {
    super.initState();
    const { words } = this.props;
    // There is room for one callback, so this replaces any set before. It stands ahead of begin,
    // whose refresh may already report a change.
    words.onChanged = this.updateUI;
    if (this.isFront) this.begin();
  }

  /**
   * A list built behind another page makes its first request here, as initState has left it out.
   */
  protected override frontChanged(isFront: boolean): void {
    if (!isFront) return;
    this.begin();
    // A page above may have changed the rows.
    this.updateUI();
  }

  /** A list that nobody has looked at yet has not asked for anything. */
  private begin(): void {
    if (this.hasBegun) return;
    this.hasBegun = true;
    // Rows that the manager holds already are kept, and no request is made for them.
    if (this.props.words.items.length === 0) this.props.words.refresh();
  }

  scrollToTop(): void {
    this.list.state?.jumpTo(0);
  }

  /**
   * An upward scroll starts no look, and neither does a report with the same offset. Cancelling
   * the old timer first keeps at most one second look waiting.
   */
  private readonly followScroll = (offset: number): void => {
    const isOnTheWay = offset > this.lastOffset;
    this.lastOffset = offset;
    if (!isOnTheWay) return;
    this.loadNearEnd();
    // Who is at the end before the next page may be asked for will not scroll again.
    this.secondLook?.cancel();
    this.secondLook = this.own(Timer.once(lookAgainAfter, this.loadNearEnd));
  };

  private readonly loadNearEnd = (): void => {
    // Read afresh at each look, because rows may have been added before the timer ends. With 1000
    // to scroll, the next page is wanted beyond 650; a list with less than 350 to scroll counts as
    // near its end even at the top. needRequestMore can still refuse.
    const { offset = 0, maxOffset = 0 } = this.list.state ?? {};
    const { words } = this.props;
    if (offset > maxOffset - loadDistance && words.needRequestMore()) words.refresh();
  };

  protected build(): ReactNode {
    const { words, retry } = this.props;
    // An empty list is passed on as a success, so it is drawn as a list without rows.
    const status = words.status === "emptyData" ? "success" : words.status;
    return (
      <StatusView
        status={status}
        load={retry}
        progressColor={light}
        build={() => this.buildRows()}
      />
    );
  }

  /**
   * The spinner stands below the rows in the same scroll view, so loaded words stay in view while
   * more are requested.
   */
  private buildRows(): ReactNode {
    const { words, keyOf, buildRow } = this.props;
    return (
      <ScrollView viewKey={this.list} height="100%" onScroll={this.followScroll}>
        <ListRows items={words.items} keyOf={keyOf} itemBuilder={buildRow} />
        {words.isRequesting && (
          <Box padding={{ vertical: 12 }} align="center">
            <CustomActivityIndicator radius={8} lineWidth={1.5} lineColor={light} />
          </Box>
        )}
      </ScrollView>
    );
  }
}
