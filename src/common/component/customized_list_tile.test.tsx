import { expect, test } from "vitest";
import { CustomizedListTile, TitleArrangementType } from "@/common/component/customized_list_tile";
import { Tap } from "@/toolkit/tap";
import { showApp } from "@/toolkit/testing";
import { drag, tapAt } from "@/toolkit/testing_touch";
import { Text } from "@/toolkit/text";

test("a row answers a tap or a long press, and neither while it is disabled", async () => {
  const log: string[] = [];
  const calls = { onTap: () => log.push("tap"), onLongPress: () => log.push("long press") };
  await showApp([
    <CustomizedListTile key="1" title="设置" {...calls} />,
    <CustomizedListTile key="2" title="设置" {...calls} enabled={false} />,
  ]);
  await tapAt([100, 20]);
  expect(log).toEqual(["tap"]);
  await drag([100, 20], [100, 20], { rest: 600 });
  expect(log).toEqual(["tap", "long press"]);
  await tapAt([100, 70]);
  await drag([100, 70], [100, 70], { rest: 600 });
  expect(log).toHaveLength(2);
});

test("a button in a row takes its tap for itself", async () => {
  const log: string[] = [];
  const button = (
    <Tap onTap={() => log.push("button")}>
      <Text>去绑定</Text>
    </Tap>
  );
  await showApp(
    <CustomizedListTile title="手机号" accessoryView={button} onTap={() => log.push("row")} />,
  );
  await tapAt([360, 23]);
  expect(log).toEqual(["button"]);
});

test("a subtitle beside the title takes the place of the accessory view", async () => {
  const parts = { title: "语言", subtitle: "中文", accessoryView: "更多" };
  const { screen } = await showApp([
    <CustomizedListTile key="1" {...parts} />,
    <CustomizedListTile
      key="2"
      {...parts}
      titleArrangementType={TitleArrangementType.leftAndRight}
    />,
  ]);
  expect(screen.textContent).toBe("语言中文更多语言中文");
});
