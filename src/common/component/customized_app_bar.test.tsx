import { expect, test } from "vitest";
import { CustomizedAppBar } from "@/common/component/customized_app_bar";
import { PageRoute } from "@/toolkit/route";
import { nextFrame, showApp } from "@/toolkit/testing";
import { useViewContext } from "@/toolkit/view_context";

function Page({ badgeCount }: { badgeCount?: number }) {
  return <CustomizedAppBar title="设置" context={useViewContext()} badgeCount={badgeCount} />;
}

test("the back arrow and the badge close a page that was opened, never the first one", async () => {
  const { navigator, screen } = await showApp(<Page />);
  const tapLast = (selector: string) =>
    [...screen.querySelectorAll<HTMLElement>(selector)].at(-1)?.click();
  tapLast('[aria-label="返回"]');
  await nextFrame();
  expect(navigator.routes).toHaveLength(1);
  for (const selector of ['[aria-label="返回"]', '[aria-label="返回"] + [role="button"]']) {
    void navigator.push(new PageRoute({ builder: () => <Page badgeCount={3} /> }));
    await nextFrame();
    tapLast(selector);
    await nextFrame();
    expect(navigator.routes).toHaveLength(1);
  }
});

test("the title stands in the middle of the screen whatever stands beside it", async () => {
  const { screen } = await showApp(
    <CustomizedAppBar title={"很长的标题".repeat(9)} badgeCount={120} actions="更多" />,
  );
  const title = screen.querySelector('[role="heading"]')?.getBoundingClientRect();
  expect([title?.left, title?.right]).toEqual([70, 320]);
});
