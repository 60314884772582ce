import type { ReactNode } from "react";
import { whenIdle } from "@/toolkit/idle";
import type { Live } from "@/toolkit/live";
import { Part } from "@/toolkit/part";
import { State } from "@/toolkit/state";

interface IndexedStackProps {
  index: Live<number>;
  /** Each builds a page, at its first visit; the page is then kept. */
  builders: readonly (() => ReactNode)[];
}

/** Shows one of its pages; the others keep their state, hidden and at rest. */
export class IndexedStack extends State<IndexedStackProps> {
  private readonly visited = new Set<number>();

  /** Builds the other pages too, one after the other, whenever the app has nothing else to do. */
  buildRest(): void {
    const { builders } = this.props;
    const next = builders.findIndex((_, each) => !this.visited.has(each));
    if (next < 0) return;
    whenIdle(() => {
      this.setState(() => this.visited.add(next));
      if (this.mounted) this.buildRest();
    });
  }

  protected build(): ReactNode {
    const { index, builders } = this.props;
    const shown = index.value;
    this.visited.add(shown);
    return builders.map((build, each) => {
      if (!this.visited.has(each)) return null;
      return (
        <div key={each} className={each === shown ? "fill" : "fill hidden-place"}>
          <Part isFront={() => index.value === each} build={build} />
        </div>
      );
    });
  }
}
