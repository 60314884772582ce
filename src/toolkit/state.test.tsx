import type { ReactNode } from "react";
import { expect, test, vi } from "vitest";
import { Live } from "@/toolkit/live";
import { Part } from "@/toolkit/part";
import { setScreenState } from "@/toolkit/screen";
import { type Ownable, State, ViewKey } from "@/toolkit/state";
import { nextFrame, showApp } from "@/toolkit/testing";

const calm = { keyboardHeight: 0, textScale: 1, accessibleNavigation: false };
const noPadding = { top: 0, right: 0, bottom: 0, left: 0 };

class Counter extends State<{ log: string[]; step?: number; readsKeyboard?: boolean }> {
  count = 0;

  protected override initState(): void {
    this.log("init");
    this.setState(() => this.count++);
  }

  protected override didChangeDependencies(): void {
    this.log("dependencies");
  }

  protected override didUpdateWidget(old: { step?: number }): void {
    this.log(`update ${old.step}→${this.props.step}`);
  }

  protected override dispose(): void {
    this.log("dispose");
  }

  protected build(): ReactNode {
    this.log("build");
    const keyboard = this.props.readsKeyboard ? this.context.screen.keyboardHeight : 0;
    return `${this.count} ${keyboard}`;
  }

  private log(line: string): void {
    this.props.log.push(line);
  }
}

class Parent extends State<{ children: (parent: Parent) => ReactNode }> {
  child: ReactNode = undefined;

  protected build(): ReactNode {
    return this.child ?? this.props.children(this);
  }
}

test("a state is created before its first build and disposed once at the end", async () => {
  const log: string[] = [];
  const parent = new ViewKey<Parent>();
  const key = new ViewKey<Counter>();
  const { screen } = await showApp(
    <Parent viewKey={parent}>{() => <Counter viewKey={key} log={log} step={1} />}</Parent>,
  );
  expect(log).toEqual(["init", "dependencies", "build"]);
  expect(screen.textContent).toContain("1 0");

  log.length = 0;
  parent.state?.setState(() => {
    parent.state!.child = <Counter viewKey={key} log={log} step={2} />;
  });
  await nextFrame();
  expect(log).toEqual(["update 1→2", "build"]);

  log.length = 0;
  const counter = key.state;
  parent.state?.setState(() => (parent.state!.child = "gone"));
  await nextFrame();
  expect(log).toEqual(["dispose"]);
  expect(key.state).toBeUndefined();

  counter?.setState(() => log.push("changed"));
  expect(log).toEqual(["dispose"]);
});

test("only a view that reads a value of the screen is built again when it changes", async () => {
  const reading: string[] = [];
  const other: string[] = [];
  const { screen } = await showApp(
    <>
      <Counter log={reading} readsKeyboard />
      <Counter log={other} />
    </>,
  );
  setScreenState({ ...calm, padding: noPadding, keyboardHeight: 300 });
  await nextFrame();
  expect(reading.slice(3)).toEqual(["dependencies", "build"]);
  expect(other).toHaveLength(3);
  expect(screen.textContent).toContain("1 300");
  setScreenState({ ...calm, padding: noPadding });
});

test("a change asked for while another view is building is applied after it", async () => {
  const parent = new ViewKey<Parent>();
  let asked = 0;
  class Child extends State {
    protected override initState(): void {
      parent.state?.setState(() => asked++);
    }
    protected build(): ReactNode {
      return null;
    }
  }
  const { screen } = await showApp(
    <Parent viewKey={parent}>
      {() => (
        <>
          asked {asked}
          <Child />
        </>
      )}
    </Parent>,
  );
  await nextFrame();
  expect(screen.textContent).toContain("asked 1");
});

test("what a view owns rests while it is covered, and ends with it", async () => {
  const log: string[] = [];
  const thing = (name: string) => ({
    rest: () => log.push(`${name} rests`),
    goOn: () => log.push(`${name} goes on`),
    dispose: () => log.push(`${name} ends`),
  });
  const key = new ViewKey<Owner>();
  class Owner extends State {
    begin(owned: Ownable): void {
      this.own(owned);
    }
    protected override initState(): void {
      this.own(thing("film"));
    }
    protected override dispose(): void {
      throw new Error("careless");
    }
    protected build(): ReactNode {
      return null;
    }
  }
  const front = new Live(true);
  const parent = new ViewKey<Parent>();
  const part = <Part isFront={() => front.value} build={() => <Owner viewKey={key} />} />;
  await showApp(<Parent viewKey={parent}>{() => part}</Parent>);
  front.value = false;
  const owner = key.state;
  owner?.begin(thing("late"));
  front.value = true;
  expect(log).toEqual(["film rests", "late rests", "film goes on", "late goes on"]);

  log.length = 0;
  const reported = vi.spyOn(window, "reportError").mockImplementation(() => {});
  parent.state?.setState(() => (parent.state!.child = "gone"));
  await nextFrame();
  expect(log).toEqual(["late ends", "film ends"]);
  expect(reported).toHaveBeenCalledOnce();
  reported.mockRestore();
  owner?.begin(thing("orphan"));
  expect(log.at(-1)).toBe("orphan ends");
});

test("a view that changes itself in every build is named, and the app goes on", async () => {
  class Restless extends State {
    protected build(): ReactNode {
      this.setState();
      return "restless";
    }
  }
  const reported = vi.spyOn(window, "reportError").mockImplementation(() => {});
  const { screen } = await showApp(<Restless />);
  expect(String(reported.mock.calls[0]?.[0])).toContain("Restless");
  expect(screen.textContent).toBe("restless");
  reported.mockRestore();
});

test("a throwing view shows as an error on its route, and its neighbours are disposed", async () => {
  const log: string[] = [];
  function Broken(): ReactNode {
    throw new Error("broken");
  }
  const { screen, errors } = await showApp(
    <>
      <Counter log={log} />
      <Broken />
    </>,
  );
  await nextFrame();
  expect(screen.textContent).toContain("failed");
  expect(errors).toEqual([new Error("broken")]);
  const created = log.filter((line) => line === "init").length;
  expect(log.filter((line) => line === "dispose")).toHaveLength(created);
});
