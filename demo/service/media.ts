const addresses = import.meta.glob<string>("./media/*", {
  query: "?url",
  import: "default",
  eager: true,
});

/** Where each film and each spoken word of the service lies, by its id: "word-dream". */
export const media: ReadonlyMap<string, string> = new Map(
  Object.entries(addresses).map(([path, address]) => [path.replace(/^.*\/|\.\w+$/g, ""), address]),
);
