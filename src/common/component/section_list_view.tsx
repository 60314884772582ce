import type { ReactNode } from "react";
import { LoadMoreWidget } from "@/common/component/load_more_widget";
import { TopDraggableScrollView } from "@/common/component/top_draggable_scroll_view";
import { ListRows } from "@/toolkit/list_view";
import { ScrollView } from "@/toolkit/scroll_view";
import type { ViewKey } from "@/toolkit/state";

interface SectionListViewProps {
  numberOfSections?: number;
  numberOfRowsInSection: (section: number) => number;
  /** Called for the rows near the view. */
  itemBuilder: (section: number, row: number) => ReactNode;
  headerBuilder?: (section: number) => ReactNode;
  backgroundColor?: number;
  /** Whether a header stays at the top while its section is on the screen. */
  grouped?: boolean;
  ignoreEmptySection?: boolean;
  /** The height of every row; without it rows are as high as their content. */
  itemExtent?: number;
  hasMore?: boolean;
  isLoadingMore?: boolean;
  loadMore?: () => void;
  scrollController?: ViewKey<ScrollView>;
  onScroll?: (offset: number) => void;
  /** In a sheet: a drag down from the top of the list moves the sheet. */
  dragToDismiss?: boolean;
}

/** A list in sections. It fills the height of its place. */
export function SectionListView(props: SectionListViewProps) {
  const { numberOfSections = 1, backgroundColor = 0xffffffff, scrollController } = props;
  const { hasMore, isLoadingMore = false, loadMore, dragToDismiss } = props;
  const sections = Array.from({ length: numberOfSections }, (_, section) => (
    <Section key={section} {...props} section={section} />
  ));
  const list = (
    <ScrollView
      viewKey={scrollController}
      width="100%"
      height="100%"
      flex={1}
      color={backgroundColor}
      onScroll={props.onScroll}
    >
      {sections}
      {hasMore && <LoadMoreWidget isLoading={isLoadingMore} loadMore={loadMore} />}
    </ScrollView>
  );
  return dragToDismiss ? <TopDraggableScrollView>{list}</TopDraggableScrollView> : list;
}

function Section({ section, ...props }: SectionListViewProps & { section: number }) {
  const { headerBuilder, grouped = true, ignoreEmptySection = true, itemBuilder } = props;
  const count = props.numberOfRowsInSection(section);
  if (count <= 0 && ignoreEmptySection) return null;
  return (
    <section>
      <div className={grouped ? "sticky" : undefined}>{headerBuilder?.(section)}</div>
      <ListRows
        items={Array.from({ length: count }, (_, row) => row)}
        keyOf={(row) => row}
        itemExtent={props.itemExtent}
        itemBuilder={(row) => itemBuilder(section, row)}
      />
    </section>
  );
}
