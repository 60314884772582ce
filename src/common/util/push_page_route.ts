import { homeKey } from "@/main/home_key";
import type { PageView } from "@/toolkit/page";
import { PageRoute } from "@/toolkit/route";

/** Opens a page over all others; answers the value that it is closed with. */
export async function openPage<T>(page: PageView): Promise<T | undefined> {
  const route = new PageRoute<T>({ name: page.name, builder: () => page.view });
  return homeKey.context?.navigator.push(route);
}
