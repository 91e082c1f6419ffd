/*
 * Drives a `StoredClip` with faked services and a faked clock, and checks the state it ends in.
 * The first tests cover how `show` picks the current record: from the list, from the server, or
 * the record as given. The later ones cover the polling that follows when that record is still
 * being converted: when it ends, and that an outdated answer is dropped.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fakeServices } from '../../shell/fake-services';
import { RequestError } from '../../shell/requests/request-error';
import { ObservableObject } from '../../toolkit';
import type { ListedDocument } from '../pictures';
import { StoredClip } from './stored-clip';

class ModuleEvents extends ObservableObject<{ onNavigateBackViewEvent: { oldView: string } }> {}

const uploading = { _id: 'knee', videoProcessing: true };
const ready = { _id: 'knee' };

/**
 * By default both the list and the server report the clip as still converting, so polling goes on
 * until a test changes an answer or stops it. The view id makes the clip remember "#threadView" as
 * the view it polls in.
 */
function setUp({ documents = [uploading] as ListedDocument[] } = {}) {
  const moduleService = new ModuleEvents();
  const getImages = vi.fn(async () => documents);
  const refreshImageData = vi.fn(async (): Promise<ListedDocument> => uploading);
  const clip = new StoredClip(
    fakeServices({
      pictures: { getImages, refreshImageData },
      moduleService: moduleService as object,
      app: { view: () => ({ id: 'threadView' }) as never },
    }),
  );
  return { clip, moduleService, getImages, refreshImageData };
}

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

// The received clip is playable despite the empty list, because `show` doesn't look up received
// records at all.
test.each([
  ['a clip of one’s own is shown as the list has it now', uploading, [ready], 'playable'],
  ['a doctor’s clip is in no list', { ...ready, received: true }, [], 'playable'],
  ['a failed upload', ready, [{ ...ready, videoUploadFailed: true }], 'failed'],
])('%s', async (_, record, documents, state) => {
  const { clip } = setUp({ documents });
  await clip.show(record);
  expect(clip.state).toBe(state);
});

// The empty list forces the question to the server. Only the 404 counts as proof of deletion;
// after the other errors the record is kept as it was given.
test.each([
  ['was sent from another device since', async () => ready, 'playable'],
  ['was deleted', () => Promise.reject(new RequestError('gone', 404)), 'deleted'],
  ['nobody can ask for', () => Promise.reject(new RequestError('offline', 0)), 'playable'],
  ['waits for the next sign-in', () => Promise.reject(new RequestError('signed out', 401)), 'playable'],
])('a clip that the list lacks, and that %s', async (_, refresh, state) => {
  const { clip, refreshImageData } = setUp({ documents: [] });
  refreshImageData.mockImplementation(refresh);
  await clip.show(ready);
  expect(clip.state).toBe(state);
});

test('without a connection the clip is taken as it was sent', async () => {
  const { clip, getImages } = setUp();
  getImages.mockRejectedValue(new Error('offline'));
  await clip.show(ready);
  expect(clip.state).toBe('playable');
});

test('it becomes playable once the server has converted it', async () => {
  const { clip, refreshImageData } = setUp();
  await clip.show(uploading);
  // Polls come 300 ms apart, so 650 ms hold two, at 300 and 600. The third gets the converted
  // clip, and the long wait after it shows that no further poll is made.
  await vi.advanceTimersByTimeAsync(650);
  expect([clip.state, refreshImageData.mock.calls.length]).toEqual(['uploading', 2]);
  refreshImageData.mockResolvedValue(ready);
  await vi.advanceTimersByTimeAsync(60_000);
  expect([clip.state, refreshImageData.mock.calls.length]).toEqual(['playable', 3]);
});

test.each<[string, (set: ReturnType<typeof setUp>) => void, calls: number]>([
  ['after 399 times', () => {}, 399],
  [
    'when its view is left backwards',
    ({ moduleService }) => moduleService.trigger('onNavigateBackViewEvent', { oldView: '#threadView' }),
    1,
  ],
  [
    'not when another view is',
    ({ moduleService }) => moduleService.trigger('onNavigateBackViewEvent', { oldView: '#other' }),
    399,
  ],
  ['with its widget', ({ clip }) => clip.dispose(), 1],
  ['after a failure', ({ refreshImageData }) => refreshImageData.mockRejectedValue(new Error('offline')), 2],
])('asking ends %s', async (_, act, calls) => {
  const set = setUp();
  await set.clip.show(uploading);
  // One poll has been made at 300 ms, and the next is already scheduled when `act` runs. That is
  // why stopping leaves the count at 1, while a failing request still counts as the second.
  await vi.advanceTimersByTimeAsync(350);
  act(set);
  // Time for 500 polls, more than the limit of 399, so the count shows what ended the polling.
  await vi.advanceTimersByTimeAsync(500 * 300);
  expect(set.refreshImageData).toHaveBeenCalledTimes(calls);
  expect(set.clip.state).toBe('uploading');
});

test('a late answer about the clip before doesn’t change the one that is shown now', async () => {
  const { clip, getImages } = setUp();
  let answer!: (documents: ListedDocument[]) => void;
  getImages.mockReturnValueOnce(
    new Promise((resolve) => {
      answer = resolve;
    }),
  );
  // Not awaited, because this call must still be waiting for its list when the second clip is
  // shown.
  const first = clip.show({ _id: 'gone' });
  await clip.show({ _id: 'walk', received: true });
  answer([]);
  await first;
  expect(clip.state).toBe('playable');
});
