import { promisifyRequest } from "idb-keyval";

const resetKey = "phone/reset";

/** Makes the phone as new: what the app still writes, or holds open, goes at the next start. */
export async function resetStorage(): Promise<void> {
  await clearStorage();
  sessionStorage.setItem(resetKey, "true");
}

export async function finishReset(): Promise<void> {
  if (sessionStorage.getItem(resetKey)) await clearStorage();
}

/** Empties all that the browser keeps for the page. */
export async function clearStorage(): Promise<void> {
  localStorage.clear();
  sessionStorage.clear();
  await clearDatabases();
  await clearFiles();
  if (!("caches" in window)) return;
  for (const name of await caches.keys()) await caches.delete(name);
}

/** Databases are emptied, not deleted: a deletion waits until every connection is closed. */
async function clearDatabases(): Promise<void> {
  for (const { name } of await indexedDB.databases()) {
    if (!name) continue;
    const database = await promisifyRequest(indexedDB.open(name));
    const stores = [...database.objectStoreNames];
    if (stores.length > 0) {
      const transaction = database.transaction(stores, "readwrite");
      for (const store of stores) transaction.objectStore(store).clear();
      await promisifyRequest(transaction);
    }
    database.close();
  }
}

async function clearFiles(): Promise<void> {
  const root = await navigator.storage?.getDirectory?.();
  if (!root) return;
  const names: string[] = [];
  for await (const name of root.keys()) names.push(name);
  // An open database cannot be removed yet.
  for (const name of names) await root.removeEntry(name, { recursive: true }).catch(() => {});
}
