import type { Page } from '@playwright/test';

type Point = { x: number; y: number };

/** Moves a finger as a screen reports it, ten points at a time, and lets it rest before it is lifted: the browser throws
 *  nothing on. The touches say themselves when they happened, so a busy machine makes no other gesture of them. */
export async function drag(page: Page, from: Point, distance: number): Promise<void> {
  const screen = await page.context().newCDPSession(page);
  let timestamp = Date.now() / 1000;
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', moved?: number, pause = 0.016) => {
    timestamp += pause;
    const touchPoints = moved === undefined ? [] : [{ x: from.x + moved, y: from.y }];
    return screen.send('Input.dispatchTouchEvent', { type, touchPoints, timestamp });
  };
  await touch('touchStart', 0);
  const steps = Math.abs(distance) / 10;
  for (let step = 1; step <= steps; step++) await touch('touchMove', (distance * step) / steps);
  await touch('touchEnd', undefined, 0.5);
  await screen.detach();
}
