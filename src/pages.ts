import type { SamplePageArgs } from "@/main/sample/sample_page";
import { page } from "@/toolkit/page";

/** Every page that can be opened: `openPage(pages.SamplePage({ depth: 1 }))`. */
export const pages = {
  SamplePage: page<SamplePageArgs>("SamplePage", async () => {
    return (await import("@/main/sample/sample_page")).SamplePage;
  }),
};
