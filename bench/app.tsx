import { main } from "@/main";
import { homeKey } from "@/main/home_key";
import { showCommonModalBottomSheet } from "@/common/component/common_bottom_sheet";
import { TopDraggableScrollView } from "@/common/component/top_draggable_scroll_view";
import { QZCircleAvatar } from "@/common/component/qz_circle_avatar";
import { Column, Row } from "@/toolkit/layout";
import { ListRows } from "@/toolkit/list_view";
import { PageRoute } from "@/toolkit/route";
import { ScrollView } from "@/toolkit/scroll_view";
import { Text } from "@/toolkit/text";
import { startPhone } from "../demo/phone/phone";

const rowHeight = 72;

function Rows() {
  return (
    <ListRows
      count={1000}
      itemExtent={rowHeight}
      itemBuilder={(index) => (
        <Row key={index} height={rowHeight} gap={12} padding={{ horizontal: 16 }}>
          <QZCircleAvatar
            avatarUrl={`https://www.mirelo.example/avatar/me.svg?${index % 500}`}
            radius={24}
          />
          <Column cross="start">
            <Text size={16}>{`第${index + 1}位朋友`}</Text>
            <Text size={13} color={0xff888888}>
              Shall we practise ordering coffee?
            </Text>
          </Column>
        </Row>
      )}
    />
  );
}

/** What the measurements drive. */
const bench = {
  openPage: () =>
    void homeKey.context?.navigator.push(
      new PageRoute({
        builder: () => (
          <Column height="100%" cross="stretch" color={0xffffffff}>
            <ScrollView flex={1}>
              <Rows />
            </ScrollView>
          </Column>
        ),
      }),
    ),
  closePage: () => homeKey.context?.navigator.pop(),
  openSheet: () =>
    void showCommonModalBottomSheet({
      context: homeKey.context,
      name: "Bench",
      heightRatio: 0.9,
      fill: true,
      builder: () => (
        <Column height="100%" cross="stretch" color={0xffffffff}>
          <TopDraggableScrollView>
            <ScrollView>
              <Rows />
            </ScrollView>
          </TopDraggableScrollView>
        </Column>
      ),
    }),
};

declare global {
  interface Window {
    bench: typeof bench;
  }
}

window.bench = bench;
const phone = await startPhone({ frame: false });
phone.screen.style.cssText = "position: fixed; inset: 0";
document.body.append(phone.screen);
main(phone.screen);
