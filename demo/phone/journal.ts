const most = 5000;

/** Keeps the latest entries. */
export function note<T>(journal: T[], entry: T): void {
  journal.push(entry);
  if (journal.length > most) journal.shift();
}
