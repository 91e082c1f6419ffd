import { isPageFilled } from '../shell/lifecycle/page-seen';

/** Runs work that nobody waits for, once the first screen is there and the page has nothing else to do. Some browsers
 *  can't tell. */
export async function whenIdle(work: () => void): Promise<void> {
  await isPageFilled;
  if ('requestIdleCallback' in globalThis) requestIdleCallback(work, { timeout: 5000 });
  else setTimeout(work, 2000);
}
