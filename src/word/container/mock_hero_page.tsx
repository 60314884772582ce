/*
 * Runs the ordinary quiz page against a service given by the caller. The service sits in the
 * shared `heroMock` for as long as this page lives: it is set before the first build and removed
 * on dispose, so later quizzes don't get it.
 */
import type { ReactNode } from "react";
import { State } from "@/toolkit/state";
import { WordHeroPage } from "@/word/container/word_hero_page";
import { HeroEvent } from "@/word/model/hero_event";
import type { HeroService } from "@/word/model/hero_service";
import { heroMock } from "@/word/util/hero_http_utils";

/** Plays an event that runs only on this phone. */
export class MockHeroPage extends State<{ service: HeroService }> {
  private readonly event = new HeroEvent(1, 1000);

  protected override initState(): void {
    heroMock.service = this.props.service;
  }

  protected override dispose(): void {
    heroMock.service = undefined;
  }

  protected build(): ReactNode {
    return <WordHeroPage event={this.event} />;
  }
}
