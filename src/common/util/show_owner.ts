import type { Route } from "@/toolkit/route";

/** Something shown over a page, or still waiting for its turn. */
export interface Showing {
  route?: Route;
  isCancelled?: boolean;
}

/** Closes just what was shown for it, and what has not had its turn yet. */
export class ShowOwner {
  private readonly showings = new Set<Showing>();

  closeAll(): void {
    for (const showing of [...this.showings]) {
      showing.isCancelled = true;
      showing.route?.close();
    }
  }

  add(showing: Showing): void {
    this.showings.add(showing);
  }

  remove(showing: Showing): void {
    this.showings.delete(showing);
  }
}
