import { openPage } from "@/common/util/push_page_route";
import { SampleSheetRoute } from "@/main/sample/sample_sheet";
import { pages } from "@/pages";
import { Image } from "@/toolkit/image";
import { Column, Row } from "@/toolkit/layout";
import { DialogRoute, PopupRoute, type Route } from "@/toolkit/route";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { useViewContext } from "@/toolkit/view_context";

export interface SamplePageArgs {
  depth: number;
}

/** Opens one route of each kind. */
export function SamplePage({ depth }: SamplePageArgs) {
  const { navigator, screen } = useViewContext();
  const show = (route: Route) => void navigator.push(route);
  return (
    <Column height="100%" cross="stretch" color={0xffffffff} padding={{ top: screen.padding.top }}>
      <Row height={44} padding={{ horizontal: 16 }} gap={12}>
        <Tap label="返回" padding={8} onTap={() => navigator.pop()}>
          <Image name="images/ic_titlebar_back_black.png" width={10} height={16} />
        </Tap>
        <Text size={18} weight={600}>
          第{depth}页
        </Text>
      </Row>
      <Column flex={1} cross="stretch" padding={16} gap={12}>
        <Choice text="打开下一页" onTap={() => openPage(pages.SamplePage({ depth: depth + 1 }))} />
        <Choice text="对话框" onTap={() => show(new DialogRoute({ builder: () => <Card /> }))} />
        <Choice text="底部弹窗" onTap={() => show(new PopupRoute({ builder: () => <Panel /> }))} />
        <Choice text="可拖动的面板" onTap={() => show(new SampleSheetRoute())} />
      </Column>
    </Column>
  );
}

function Choice({ text, onTap }: { text: string; onTap: () => void }) {
  return (
    <Tap height={48} radius={24} color={0xfffde234} onTap={onTap}>
      <Text size={16} weight={500} align="center" lineHeight={3}>
        {text}
      </Text>
    </Tap>
  );
}

function Card() {
  const { route } = useViewContext();
  return (
    <Column width={280} radius={12} color={0xffffffff} padding={24} gap={20}>
      <Text size={16}>今天也要开口说英语</Text>
      <Tap width={120} height={40} radius={20} color={0xfffde234} onTap={() => route?.close()}>
        <Text align="center" lineHeight={2.85}>
          好的
        </Text>
      </Tap>
    </Column>
  );
}

function Panel() {
  const { screen } = useViewContext();
  return (
    <Column
      width={screen.width}
      height={200 + screen.padding.bottom}
      color={0xffffffff}
      radius={[16, 16, 0, 0]}
      main="center"
    >
      <Text size={16}>点一下上方的空白处关闭</Text>
    </Column>
  );
}
