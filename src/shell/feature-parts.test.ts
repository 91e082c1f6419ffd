/*
 * Checks how features are loaded and created on demand, with small fake loaders in place of real
 * feature code. A loader resolves with a create function, and the lists `started` and `made`
 * record when that function runs. The last test covers the services object itself, which the
 * create functions receive.
 */
import { expect, test, vi } from 'vitest';
import { FeatureParts } from './feature-parts';
import { createServices, type Services } from './services';

test('a feature comes with those that it needs, also when they need each other, and each only once', async () => {
  const parts = new FeatureParts(createServices({}));
  const started: string[] = [];
  const add = (name: string, ...needs: string[]) =>
    parts.add(name, { needs, load: async () => () => void started.push(name) });
  // The two need each other. Collecting from `messages` gives the order profile, doctors,
  // messages, because a name that was already asked for is skipped.
  add('messages', 'doctors');
  add('doctors', 'messages', 'profile');
  add('profile');
  add('calls');
  // Both calls need `profile` at the same time and share one stored promise, so it is created
  // once.
  await Promise.all([parts.ready('messages'), parts.ready('profile')]);
  expect(started.sort()).toEqual(['doctors', 'messages', 'profile']);
  await parts.fetchRest();
  expect(started).toHaveLength(4);
});

test('a feature finds those that it needs when it is made, whichever code arrives first', async () => {
  const parts = new FeatureParts(createServices({}));
  const made: string[] = [];
  const arriveAfter = (time: number, name: string) => async () => {
    await new Promise((resolve) => setTimeout(resolve, time));
    return () => void made.push(name);
  };
  // The code of `vitals` arrives about 5 ms earlier, yet has to wait until `profile` is made.
  parts.add('vitals', { needs: ['profile'], load: arriveAfter(0, 'vitals') });
  parts.add('profile', { load: arriveAfter(5, 'profile') });
  await parts.fetchRest();
  expect(made).toEqual(['profile', 'vitals']);
});

test('a part that failed to load is fetched again for the next who needs it', async () => {
  const parts = new FeatureParts(createServices({}));
  const load = vi.fn(async () => () => {}).mockRejectedValueOnce(new Error('offline'));
  parts.add('calls', { load });
  // The failure also removes the stored promises; if they stayed, the second call would get the
  // same rejection.
  await expect(parts.ready('calls')).rejects.toThrow('offline');
  await parts.ready('calls');
  expect(load).toHaveBeenCalledTimes(2);
});

test('a service that is not there yet says what to wait for; one that is there can be replaced', () => {
  const services = createServices({}) as Services & Record<'priceService' | 'doctorNames', unknown>;
  expect(() => services.priceService).toThrow('"priceService"');
  // Unlike reading the property, asking with `in` doesn't throw.
  expect('priceService' in services).toBe(false);
  services.doctorNames = { of: 'an edition' };
  expect(services.doctorNames).toEqual({ of: 'an edition' });
});
