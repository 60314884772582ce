import type { MainPage } from "@/main/container/main_tab_page";
import { ViewKey } from "@/toolkit/state";

/** Reaches the one main page, and through its context the app's navigator. */
export const homeKey = new ViewKey<MainPage>();
