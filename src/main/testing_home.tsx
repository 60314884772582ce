import type { ReactElement } from "react";
import type { SceneRoute } from "@/common/util/common_page_observer";
import { homeKey } from "@/common/util/home_key";
import { offerUpperServices } from "@/main/upper_services";
import type { NavigatorObserver } from "@/toolkit/navigator";
import type { PageView } from "@/toolkit/page";
import { State } from "@/toolkit/state";
import { showApp, type TestApp } from "@/toolkit/testing";

class Home extends State {
  protected build() {
    return "home";
  }
}

/** An app with nothing but a page over which dialogs and pages can open. */
export async function showHome(observers: NavigatorObserver[] = []): Promise<TestApp> {
  const app = await showApp(<Home viewKey={homeKey as never} />, observers);
  offerUpperServices();
  return app;
}

/** The pages over the main page, each with what it was given. */
export function openedPages(): object[] {
  const routes = homeKey.context?.navigator.routes as readonly Partial<SceneRoute>[] | undefined;
  return (routes ?? []).flatMap(({ scene }) => {
    if (!scene) return [];
    const { name, view } = scene as PageView;
    return { name, ...(view as ReactElement<{ args: object }>).props.args };
  });
}

/** The element that can be tapped and says `text`. */
export function buttonOf(screen: HTMLElement, text: string): HTMLElement {
  const buttons = [...screen.querySelectorAll<HTMLElement>("[role=button], [role=checkbox]")];
  const found = buttons.findLast(
    (button) => button.textContent?.trim() === text || button.ariaLabel === text,
  );
  if (!found) throw new Error(`There is no button "${text}"`);
  return found;
}
