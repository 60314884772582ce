import { beforeAll, expect, test } from "vitest";
import { TimePicker } from "@/common/component/time_picker";
import { WheelView } from "@/common/component/wheel_view";
import { PopupRoute } from "@/toolkit/route";
import { ViewKey } from "@/toolkit/state";
import { showApp } from "@/toolkit/testing";
import { drag, lift, tapAt } from "@/toolkit/testing_touch";
import { wait } from "@/toolkit/timer";
import { startPhone } from "../../../demo/phone/phone";

beforeAll(() => startPhone({ frame: false }));

const numbers = Array.from({ length: 30 }, (_, index) => String(index));

test("a wheel tells its first item, and then only where it comes to rest", async () => {
  const told: unknown[] = [];
  await showApp(
    <WheelView
      data={numbers}
      jump2Index={3}
      height={200}
      onSelect={(value, index, offset) => told.push([value, index, offset])}
    />,
  );
  await expect.poll(() => told).toEqual([["3", 3, 120]]);
  await drag([200, 150], [200, 60], { duration: 80 });
  await expect.poll(() => told.length).toBe(2);
  const [, index, offset] = told[1] as [string, number, number];
  expect(index).toBeGreaterThan(4);
  expect(offset).toBe(index * 40);

  await drag([200, 100], [200, 140], { rest: 150, hold: true });
  expect(told).toHaveLength(2);
  await lift();
});

test("two wheels turn each other and come to rest", async () => {
  const first = new ViewKey<WheelView>();
  const second = new ViewKey<WheelView>();
  const told: string[] = [];
  await showApp(
    <>
      <WheelView
        viewKey={first}
        data={numbers}
        height={172}
        loop={false}
        onSelect={(value, _, offset) => {
          told.push(`first ${value}`);
          second.state?.scroll2Offset(offset);
        }}
      />
      <WheelView
        viewKey={second}
        data={numbers}
        height={172}
        loop={false}
        onSelect={(value, _, offset) => {
          told.push(`second ${value}`);
          first.state?.scroll2Offset(offset);
        }}
      />
    </>,
  );
  await expect.poll(() => told).toEqual(["first 2", "second 2"]);
  await drag([200, 86], [200, 190], { rest: 200 });
  await expect.poll(() => told.slice(2)).toEqual(["first 0", "second 0"]);
  await wait(400);
  expect(told).toHaveLength(4);
});

test.each([
  { hour: "08", min: "30", tap: "确定", answer: "08:30" },
  { hour: "25", min: "00", tap: "确定", answer: "00:00" },
  { hour: "07", min: "15", tap: "确定", answer: "07:30" },
  { hour: "08", min: "30", tap: "不开提醒", answer: TimePicker.close },
  { hour: "08", min: "30", tap: "取消", answer: undefined },
])("the time picker answers $answer to $tap at $hour:$min", async ({ hour, min, tap, answer }) => {
  const { navigator, screen } = await showApp("home");
  const builder = () => <TimePicker hour={hour} min={min} />;
  const chosen = navigator.push(new PopupRoute({ builder }));
  const button = () =>
    [...screen.querySelectorAll<HTMLElement>("[role=button]")].find(
      (each) => each.textContent === tap,
    );
  await expect.poll(button).toBeDefined();
  await wait(20);
  button()?.click();
  expect(await chosen).toBe(answer);
});

test("whoever confirms before the wheel rests gets the time that it was turned to", async () => {
  const { navigator, screen } = await showApp("home");
  const builder = () => <TimePicker hour="08" min="30" />;
  const route = new PopupRoute({ builder });
  const chosen = navigator.push(route);
  const wheel = () => screen.querySelector('[aria-label="小时"]');
  await expect.poll(wheel).not.toBeNull();
  await expect.poll(() => route.animation.status).toBe("completed");
  const { left = 0, top = 0, width = 0 } = wheel()?.getBoundingClientRect() ?? {};
  const x = left + width / 2;
  await drag([x, top + 120], [x, top + 20], { duration: 80 });
  const confirm = screen.querySelectorAll("[role=button]");
  const button = [...confirm].find(({ textContent }) => textContent === "确定");
  const place = button?.getBoundingClientRect();
  await tapAt([(place?.left ?? 0) + 5, (place?.top ?? 0) + 5]);
  const answer = await chosen;
  expect(Number(String(answer).slice(0, 2))).toBeGreaterThan(10);
});
