import { assetAddress } from "@/toolkit/assets";
import { voices } from "./content/voices";

const addresses = import.meta.glob<string>("./media/*", {
  query: "?url",
  import: "default",
  eager: true,
});

/** Where each film and each sound of the service lies, by its id: "word-dream". */
export const media: ReadonlyMap<string, string> = new Map([
  ...Object.entries(addresses).map(
    ([path, address]) => [path.replace(/^.*\/|\.\w+$/g, ""), address] as const,
  ),
  // Hundreds of imports would hold up the start for seconds.
  ...voices.map(({ id }) => [id, assetAddress(`assets/voices/${id}.mp3`)] as const),
]);
