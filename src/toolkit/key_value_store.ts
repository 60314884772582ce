import { createStore, type UseStore } from "idb-keyval";

/**
 * A store in the browser's database. The page lets go of it when it is left: Safari keeps such a
 * page, and whoever comes back would wait for its open transactions.
 */
export function openStore(database: string, name: string): UseStore {
  const use = createStore(database, name);
  const transactions = new Set<IDBTransaction>();
  addEventListener("pagehide", () => {
    if (transactions.size === 0) return;
    for (const transaction of transactions) abort(transaction);
    // What waited for them begins anew when the browser shows this very page again.
    addEventListener("pageshow", () => location.reload(), { once: true });
  });
  return (mode, callback) =>
    use(mode, (entries) => {
      const { transaction } = entries;
      transactions.add(transaction);
      for (const end of ["complete", "abort"]) {
        transaction.addEventListener(end, () => transactions.delete(transaction));
      }
      return callback(entries);
    });
}

function abort(transaction: IDBTransaction): void {
  try {
    transaction.abort();
  } catch {
    // It is about to end by itself.
  }
}
