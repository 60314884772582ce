interface Visit {
  /** When the page was entered or last seen again. */
  enterTime: number;
  stayTime: number;
  hasLeft: boolean;
}

/** How long pages are looked at, without the time that the app spends in the background. */
export class StayTimeManager {
  static readonly instance = new StayTimeManager();

  private readonly visits = new Map<string, Visit>();

  private constructor() {}

  enterPage(name: string): void {
    this.visits.set(name, { enterTime: performance.now(), stayTime: 0, hasLeft: false });
  }

  leavePage(name: string): void {
    const visit = this.visits.get(name);
    if (!visit) return;
    visit.stayTime += performance.now() - visit.enterTime;
    visit.hasLeft = true;
  }

  getPageStayTime(name: string): number | undefined {
    const visit = this.visits.get(name);
    return visit && Math.round(visit.stayTime);
  }

  isHasLeavePage(name: string): boolean | undefined {
    return this.visits.get(name)?.hasLeft;
  }

  onPause(): void {
    const now = performance.now();
    for (const visit of this.visits.values()) {
      visit.stayTime += now - visit.enterTime;
      // A page that is left because of the pause must not count the same time again.
      visit.enterTime = now;
    }
  }

  onResume(): void {
    const now = performance.now();
    for (const visit of this.visits.values()) visit.enterTime = now;
  }
}
