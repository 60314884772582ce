import { hosts } from "@/common/constant/hosts";

/** Comes from whoever runs the messenger, and is set when the app is built. */
const appKey: string = import.meta.env.VITE_IM_APP_KEY ?? "";

// How the host's messenger is set up. It expects every key, also those that the app leaves open.

export const androidOptions = {
  logOpen: true,
  logMod: 2,
  versionCode: null,
  channel: null,
  enableWCDB: true,
  httpHost: hosts.im,
  payloadLength: 6144,
  payloadCompressStartPoint: 1024,
  maxConversation: -1,
  netType: 0,
  httpContentType: 0,
  wsMaxRetry: 3,
  wxRetryInterval: 5000,
  httpMaxRetry: 3,
  httpRetryInterval: 5000,
  requestTimeOutMills: 30_000,
  supportInboxType: [0],
  httpDataMode: 0,
  msgOrderIndexMode: 0,
  pullConversationMode: 1,
  autoChangeSendMsgStatus: false,
  autoMergeAttachment: false,
  autoCreateEmptyConversationByMessage: true,
  passWord: null,
  useServerTime: false,
};

export const iosOptions = (deviceID: string | undefined) => ({
  appID: "1555",
  deviceID: deviceID ?? null,
  appDistributionChannel: null,
  devicePlatform: null,
  deviceType: null,
  osVersion: null,
  appVersionCode: null,
  isIMImportant: true,
  enableApplicationStatusReport: null,
  inboxes: null,
  fpID: "89",
  service: 2,
  method: 1,
  wsServerBaseURL: hosts.imSocket,
  wsAppKey: appKey,
  imServerBaseURL: hosts.im,
  enableLocalOnlyLoadHistory: null,
  enableRecall: true,
});
