import { clearStorage } from "./phone/storage";

// The files of one worker share a browser's storage.
await clearStorage();
