import type { ReactNode } from "react";
import { openPage } from "@/common/util/push_page_route";
import { pages } from "@/pages";
import { IndexedStack } from "@/toolkit/indexed_stack";
import { Column, Row } from "@/toolkit/layout";
import { State } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";

const tabNames = ["课程", "背单词", "练口语", "消息", "我的"];
const tabBarHeight = 49;

/** The root page: five tabs over one bar. */
export class MainPage extends State {
  private selectedIndex = 2;

  changeSelectedIndex(index: number): void {
    this.setState(() => (this.selectedIndex = index));
  }

  protected build(): ReactNode {
    const inset = this.context.screen.padding.bottom;
    return (
      <Column height="100%" cross="stretch" color={0xffffffff}>
        <div style={{ position: "relative", flex: 1 }}>
          <IndexedStack index={this.selectedIndex}>
            {tabNames.map((name) => (
              <TabPage key={name} name={name} />
            ))}
          </IndexedStack>
        </div>
        <Row height={tabBarHeight + inset} padding={{ bottom: inset }} color={0xfff8f8f8}>
          {tabNames.map((name, index) => (
            <Tap
              key={name}
              role="tab"
              flex={1}
              selected={index === this.selectedIndex}
              onTap={() => this.changeSelectedIndex(index)}
            >
              <Text size={16} weight={index === this.selectedIndex ? 600 : 400} align="center">
                {name}
              </Text>
            </Tap>
          ))}
        </Row>
      </Column>
    );
  }
}

function TabPage({ name }: { name: string }) {
  return (
    <Column height="100%" main="center" gap={16}>
      <Text size={20} weight={600}>
        {name}
      </Text>
      <Tap onTap={() => void openPage(pages.SamplePage({ depth: 1 }))}>
        <Text color={0xff2d4ef5}>看看页面怎么打开</Text>
      </Tap>
    </Column>
  );
}
