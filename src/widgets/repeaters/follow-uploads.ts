import type { ListedDocument } from '../pictures';

const followed = new WeakSet<Promise<unknown>>();

/** Copies the saved record into each item as soon as its upload is complete. */
export function followUploads(items: readonly ListedDocument[]): void {
  for (const item of items) {
    const { savingPromise } = item;
    if (!savingPromise || followed.has(savingPromise)) continue;
    followed.add(savingPromise);
    savingPromise.then(
      ([saved]) => Object.assign(item, saved),
      // Ignored here, because the owner of the list shows the error and removes the item.
      () => {},
    );
  }
}
