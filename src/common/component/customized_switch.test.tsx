import type { ReactNode } from "react";
import { expect, test } from "vitest";
import { CustomizedSwitch } from "@/common/component/customized_switch";
import { State } from "@/toolkit/state";
import { showApp } from "@/toolkit/testing";
import { drag, lift, tapAt } from "@/toolkit/testing_touch";
import { wait } from "@/toolkit/timer";

/** Its switch stands at the top left. */
class Owner extends State<{ wishes: boolean[]; refuses?: boolean }> {
  private value = false;

  private readonly change = (value: boolean): void => {
    this.props.wishes.push(value);
    if (!this.props.refuses) this.setState(() => (this.value = value));
  };

  protected build(): ReactNode {
    return <CustomizedSwitch value={this.value} onChanged={this.change} />;
  }
}

async function showSwitch(refuses = false) {
  const wishes: boolean[] = [];
  const { screen } = await showApp(<Owner wishes={wishes} refuses={refuses} />);
  const element = screen.querySelector('[role="switch"]');
  const thumb = () => {
    const { left = "", width = "" } =
      [...(element?.querySelectorAll("div") ?? [])].at(-1)?.style ?? {};
    return { left: parseFloat(left), width: parseFloat(width) };
  };
  return { wishes, thumb, isOn: () => element?.getAttribute("aria-checked") === "true" };
}

const off = { left: 4, width: 18 };
const on = { left: 26, width: 18 };

test("a tap asks for the other value and the thumb follows the owner", async () => {
  const { wishes, thumb } = await showSwitch();
  await tapAt([12, 12]);
  await expect.poll(thumb).toEqual(on);
  expect(wishes).toEqual([true]);
});

test("an owner that refuses keeps the thumb where it is, after a tap and after a drag", async () => {
  const { wishes, thumb, isOn } = await showSwitch(true);
  await tapAt([12, 12]);
  await wait(500);
  expect(thumb()).toEqual(off);
  await drag([12, 12], [60, 12]);
  await wait(500);
  await expect.poll(thumb).toEqual(off);
  expect(wishes).toEqual([true, true]);
  expect(isOn()).toBe(false);
});

test("a drag reports the change once the thumb is at the other end", async () => {
  const { wishes, thumb, isOn } = await showSwitch();
  await drag([12, 12], [40, 12], { duration: 400, hold: true });
  expect(wishes).toEqual([]);
  await expect.poll(() => thumb().left).toBeGreaterThan(12);
  await lift();
  await expect.poll(thumb).toEqual(on);
  expect(wishes).toEqual([true]);
  expect(isOn()).toBe(true);
});

test("a drag that ends before the middle changes nothing", async () => {
  const { wishes, thumb } = await showSwitch();
  await drag([12, 12], [26, 12], { rest: 200 });
  await wait(500);
  await expect.poll(thumb).toEqual(off);
  expect(wishes).toEqual([]);
});

test("a drag to the far end is reported while the finger is still down", async () => {
  const { wishes } = await showSwitch();
  await drag([12, 12], [60, 12], { hold: true });
  await expect.poll(() => wishes).toEqual([true]);
  await lift();
});
