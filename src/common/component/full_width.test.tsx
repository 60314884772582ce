/*
 * Checks that widgets of a screen's width really reach 390 pixels when their parent would let them
 * shrink. The table puts several bars and rows into a centring column, one by one, and the last
 * test opens the share panel as a popup above a page. All of them measure real layout, so the
 * phone is started once before the first.
 */
import { beforeAll, expect, test } from "vitest";
import { CustomizedAppBar } from "@/common/component/customized_app_bar";
import { CustomizedListTile } from "@/common/component/customized_list_tile";
import { LoadMoreWidget } from "@/common/component/load_more_widget";
import { ProgressBar } from "@/common/component/progress_bar";
import { SectionListView } from "@/common/component/section_list_view";
import { ShareDialog } from "@/common/component/share_dialog";
import { Column } from "@/toolkit/layout";
import { PopupRoute } from "@/toolkit/route";
import { nextFrame, showApp } from "@/toolkit/testing";
import { startPhone } from "../../../demo/phone/phone";

beforeAll(() => startPhone({ frame: false }));

test.each([
  { name: "app bar", view: <CustomizedAppBar title="设置" /> },
  { name: "list tile", view: <CustomizedListTile title="关于" onLongPress={() => {}} /> },
  {
    name: "list",
    view: <SectionListView numberOfRowsInSection={() => 0} itemBuilder={() => null} />,
  },
  { name: "last row", view: <LoadMoreWidget isLoading={false} /> },
  { name: "progress bar", view: <ProgressBar progress={0.5} /> },
])("a centred column gives the $name its whole width", async ({ view }) => {
  const { screen } = await showApp(
    <Column>
      <div className="place" style={{ display: "contents" }}>
        {view}
      </div>
    </Column>,
  );
  // The wrapper has `display: contents` and thus no box of its own. The first descendant that has
  // a width is therefore the outermost visible box of the view.
  const shown = [...screen.querySelectorAll<HTMLElement>(".place *")];
  expect(shown.find(({ offsetWidth }) => offsetWidth > 0)?.offsetWidth).toBe(390);
});

test("the share panel spans the screen", async () => {
  const { navigator, screen } = await showApp("home");
  const panel = <ShareDialog shareModelFetcher={async () => null} />;
  // The result of the push is not awaited; the next frame is enough for the panel to be in the
  // document.
  void navigator.push(new PopupRoute({ builder: () => panel }));
  await nextFrame();
  const surface = screen.querySelector<HTMLElement>(".place-bottom > div");
  expect(surface?.offsetWidth).toBe(390);
});
