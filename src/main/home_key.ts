import type { MainPage } from "@/main/container/main_tab_page";
import { Completer } from "@/toolkit/completer";
import { ViewKey } from "@/toolkit/state";

/** Reaches the one main page, and through its context the app's navigator. */
export const homeKey = new ViewKey<MainPage>();

/** Settled once the main page is on the screen and others can open over it. */
export const homeShown = new Completer();
