/*
 * Mounts a measuring wrapper in a real layout and logs what it reports as strings. Both callbacks
 * write to one list, so the test sees their order as well: the place comes before the size.
 */
import { expect, test } from "vitest";
import { MeasureSize } from "@/common/component/measure_size";
import { State, ViewKey } from "@/toolkit/state";
import { nextFrame, showApp } from "@/toolkit/testing";

class Owner extends State<{ told: string[] }> {
  /**
   * Read by `build`, so a change shows after the next `setState`.
   */
  width = 50;

  protected build() {
    const { told } = this.props;
    return (
      <div style={{ padding: 10 }}>
        <div style={{ width: this.width }}>
          <MeasureSize
            onChange={({ width, height }) => told.push(`${width} × ${height}`)}
            onPosChange={(x, y) => told.push(`at ${x}, ${y}`)}
          >
            <div style={{ height: 20 }} />
          </MeasureSize>
        </div>
      </div>
    );
  }
}

test("the place is told after every build, the size when it has changed", async () => {
  const told: string[] = [];
  const key = new ViewKey<Owner>();
  await showApp(<Owner viewKey={key} told={told} />);
  expect(told).toEqual(["at 10, 10", "50 × 20"]);
  key.state?.setState();
  await nextFrame();
  // The second build adds a place but no size, as that is still 50 × 20. `splice(0)` empties the
  // list, so the next check sees new entries alone.
  expect(told.splice(0)).toEqual(["at 10, 10", "50 × 20", "at 10, 10"]);
  key.state?.setState(() => (key.state ? (key.state.width = 80) : 0));
  await nextFrame();
  expect(told).toEqual(["at 10, 10", "80 × 20"]);
});
