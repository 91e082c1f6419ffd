import type { Page } from '@playwright/test';

type Point = { x: number; y: number };

/** Moves a finger across the screen, ten pixels at a time. It rests before it is lifted, so that the browser doesn't
 *  continue the movement. Each touch has its own time stamp, so that a slow machine doesn't change the gesture. */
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
