/*
 * Checks that presses passed on by the service worker reach the receiver, whether they come before
 * or after `WebPush` is constructed.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { fakeServices } from '../../fake-services';

afterEach(() => vi.unstubAllGlobals());

test('a notification that has opened the page is received, even if the services come late', async () => {
  const serviceWorker = new EventTarget();
  vi.stubGlobal('navigator', { serviceWorker });
  // Imported only now, because the module adds its listener to `navigator.serviceWorker` while it
  // loads.
  const { WebPush } = await import('./web-push');
  const press = (type: string) => serviceWorker.dispatchEvent(new MessageEvent('message', { data: { type } }));
  press('early');
  const received: string[] = [];
  new WebPush(fakeServices({}), ({ type }) => void received.push(type!));
  press('late');
  await Promise.resolve();
  expect(received.sort()).toEqual(['early', 'late']);
});
