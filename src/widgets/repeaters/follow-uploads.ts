import type { ListedDocument } from '../pictures';

const followed = new WeakSet<Promise<unknown>>();

/** Fills the items of a list with their records as soon as their uploads are saved. */
export function followUploads(items: readonly ListedDocument[]): void {
  for (const item of items) {
    const { savingPromise } = item;
    if (!savingPromise || followed.has(savingPromise)) continue;
    followed.add(savingPromise);
    savingPromise.then(
      ([saved]) => Object.assign(item, saved),
      // Whoever owns the list reports the failure and takes the item away.
      () => {},
    );
  }
}
