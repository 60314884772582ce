import type { ComponentProps, ComponentType, ReactNode } from "react";
import { whenIdle } from "@/toolkit/idle";
import { State } from "@/toolkit/state";

/** A page to open: its view, and the name and markers by which the app treats it. */
export interface PageView {
  readonly name: string;
  readonly markers: readonly string[];
  readonly view: ReactNode;
}

/** A row of the table of pages. Called with the page's arguments it gives the page to open. */
interface PageRow<A extends object = never> {
  (args: A): PageView;
  /** Fetches the page's file; done once. */
  load(): Promise<unknown>;
}

/** `load` imports the page's file, so that nobody who opens the page has to. */
export function page<Name extends string, File extends Record<Name, ComponentType<any>>>(
  name: Name,
  load: () => Promise<File>,
  ...markers: string[]
): PageRow<ComponentProps<File[Name]>> {
  const file = new PageFile(async () => (await load())[name]);
  const row = (args: ComponentProps<File[Name]>) => ({
    name,
    markers,
    view: <LoadedPage file={file} args={args} />,
  });
  return Object.assign(row, { load: () => file.load() });
}

class PageFile<A extends object> {
  view: ComponentType<A> | undefined;
  private loading: Promise<unknown> | undefined;

  constructor(private readonly fetch: () => Promise<ComponentType<A>>) {}

  load(): Promise<unknown> {
    this.loading ??= this.fetch().then(
      (view) => (this.view = view),
      (error: unknown) => {
        this.loading = undefined;
        throw error;
      },
    );
    return this.loading;
  }
}

interface LoadedPageProps {
  file: PageFile<any>;
  args: object;
}

/** The page as soon as its file is there, which it mostly is. */
class LoadedPage extends State<LoadedPageProps> {
  private failure: { error: unknown } | undefined;

  protected override initState(): void {
    const { file } = this.props;
    if (file.view) return;
    file.load().then(
      () => this.setState(),
      (error: unknown) => this.setState(() => (this.failure = { error })),
    );
  }

  protected build(): ReactNode {
    if (this.failure) throw this.failure.error;
    const { file, args } = this.props;
    const View = file.view;
    return View && <View {...args} />;
  }
}

/** Fetches the files of `rows` one after the other whenever the app has nothing else to do. */
export function loadPagesInIdleTime(rows: readonly Pick<PageRow, "load">[]): void {
  const [next, ...rest] = rows;
  if (!next) return;
  whenIdle(() => {
    // A page that cannot be fetched now is asked for again when it is opened.
    const goOn = () => loadPagesInIdleTime(rest);
    next.load().then(goOn, goOn);
  });
}
