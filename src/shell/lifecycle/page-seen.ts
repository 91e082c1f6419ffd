import { wait } from '../helpers/wait';

/** Resolves when nothing covers the page any more. */
export const isPageSeen = new Promise<unknown>((resolve) =>
  // Tests of the start have no page.
  globalThis.addEventListener?.('bodyDisplay', resolve, { once: true }),
);

const LONGEST_WAIT = 15_000;
let filling: Promise<unknown>[] | undefined = [];

/** The first screen still waits for this: nothing else shares its line until then. Later screens have no such right. */
export function fillFirstScreen(work: Promise<unknown>): void {
  filling?.push(work);
}

/** Resolves when the first screen has what it shows. What the first look doesn't need comes after it. */
export const isPageFilled: Promise<unknown> = isPageSeen.then(() => {
  const works = filling ?? [];
  // The page lives for days, and keeps nothing of later screens.
  filling = undefined;
  return Promise.race([Promise.allSettled(works), wait(LONGEST_WAIT)]);
});
