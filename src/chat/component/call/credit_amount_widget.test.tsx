/*
 * Checks how the credit display reacts to rising and falling amounts, with a small host component
 * whose field is changed through a view key.
 */
import { expect, test } from "vitest";
import { CreditAmountWidget } from "@/chat/component/call/credit_amount_widget";
import { State, ViewKey } from "@/toolkit/state";
import { holdFrames, showApp } from "@/toolkit/testing";

class Points extends State {
  credit = 90;

  protected build() {
    return <CreditAmountWidget credit={this.credit} onTap={() => {}} />;
  }
}

test("what is added shows beside the old amount for three seconds; less shows at once", async () => {
  const key = new ViewKey<Points>();
  const { screen } = await showApp(<Points viewKey={key} />);
  const pass = holdFrames();
  const become = async (credit: number) => {
    // Changes the host's field inside setState, so the widget gets the new credit as an ordinary
    // prop.
    key.state?.setState(() => (key.state!.credit = credit));
    await pass(100);
    return screen.textContent;
  };
  expect(await become(100)).toBe("90+10");
  // A second rise within the three seconds starts from 100, not from 90.
  expect(await become(105)).toBe("100+5");
  // Together with the 100 ms inside become this makes 2900, just short of three seconds; the next
  // 300 pass the limit.
  await pass(2800);
  expect(screen.textContent).toBe("100+5");
  await pass(300);
  expect(screen.textContent).toBe("105");
  expect(await become(110)).toBe("105+5");
  expect(await become(80)).toBe("80");
});
