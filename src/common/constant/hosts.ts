/** The services that the app talks to. Each can be set when the app is built. */
export const hosts = {
  api: import.meta.env.VITE_API_HOST ?? "https://api.mirelo.example",
  settings: import.meta.env.VITE_SETTINGS_HOST ?? "https://settings.mirelo.example",
  feed: import.meta.env.VITE_FEED_HOST ?? "https://feed.mirelo.example",
  /** Takes the likes of the feed's videos. */
  ugc: import.meta.env.VITE_UGC_HOST ?? "https://ugc.mirelo.example",
  feedback: import.meta.env.VITE_FEEDBACK_HOST ?? "https://feedback.mirelo.example",
  /** The mobile carriers' terms. */
  carrier: import.meta.env.VITE_CARRIER_HOST ?? "https://carrier.mirelo.example",
  web: import.meta.env.VITE_WEB_HOST ?? "https://www.mirelo.example",
  /** The messenger's; the host's own client talks to them. */
  im: import.meta.env.VITE_IM_HOST ?? "https://im.mirelo.example/",
  imSocket: import.meta.env.VITE_IM_SOCKET ?? "wss://im.mirelo.example/ws/v2",
};

/** Parts of the addresses of archives. What one of these hosts does not have, the next may. */
export const archiveHosts: string[] = (
  import.meta.env.VITE_ARCHIVE_HOSTS ?? "cdn1,cdn2,cdn3"
).split(",");

/** Where learners write to with questions about their money. */
export const supportAddress = import.meta.env.VITE_SUPPORT_ADDRESS ?? "support@mirelo.example";
