/*
 * Tests the order and the conditions in which `PayloadQueue` hands notifications to the features.
 * The handlers, the section switch and the edition's event write only to `log`, so an expected
 * list reads as the sequence of calls. `beforeEach` builds a new queue on a shared `storage` and
 * `appState`, and the tests steer it through `appState.isRunning` and `isHeld`.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { fakeServices } from '../fake-services';
import { AppState } from '../hooks/app-state';
import { WhiteLabelEventEmitter } from '../hooks/white-label-events';
import { FakeStorage } from '../storage/fake-storage';
import { StorageService } from '../storage/storage-service';
import { PayloadQueue } from './payload-queue';
import { PayloadTypes, type PushPayload } from './payloads';

let log: string[];
/** called by the open view when the user agrees to leave it */
let leave: (() => void) | undefined;
let isHeld: boolean;
let queue: PayloadQueue;
const storage = new FakeStorage();
const appState = new AppState();
const [showMessage, trackError] = [vi.fn(), vi.fn()];

beforeEach(() => {
  log = [];
  isHeld = false;
  vi.clearAllMocks();
  appState.isRunning = true;
  const payloadTypes = new PayloadTypes();
  // Makes a handler that logs its call: with `read`, type `message` and id `1`, the entry is `read
  // message1`.
  const note =
    (what: string) =>
    ({ type, messageId = '' }: PushPayload) =>
      void log.push(`${what} ${type}${messageId}`);
  payloadTypes.register('message', { process: note('read'), section: 'messages', onTap: note('tapped') });
  // `isShown` is true, so a tap must call `onTap` without opening the section first.
  payloadTypes.register('here', { isShown: () => true, section: 'messages', onTap: note('tapped') });
  payloadTypes.register('reminder', { process: note('read') });
  payloadTypes.register('broken', {
    process: () => {
      throw new Error('feature');
    },
  });
  // Rejects with a plain text instead of an `Error`. The last test expects the user to read
  // exactly this text.
  payloadTypes.register('gone', { onTap: () => Promise.reject('It was deleted.') });
  const services = fakeServices({
    appState,
    dialogs: { showMessage },
    payloadTypes,
    reports: { trackError },
    moduleService: { defaultViewReady: Promise.resolve() },
    navigation: { goBackToFirstAndWait: async () => {} },
    page: { storage },
    sectionService: { switchToSection: (section) => void log.push(`open ${section}`) },
    viewService: {
      // Returning true means that the view holds the user back. The test then calls `leave` as the
      // user's consent.
      holdSection(goOn) {
        leave = goOn;
        return isHeld;
      },
    },
    user: { id: 'u1' },
  });
  // Takes the same services that it becomes part of, so it can only be set once they exist.
  services.storageService = new StorageService(services);
  queue = new PayloadQueue(services);
});

// Only `foreground: false` marks a tap; if the field is true or absent, the notification arrived
// in front. A tap leads to the section and `onTap`, never to `process`, so the tapped `reminder`,
// which has neither, logs nothing.
test.each<[string, PushPayload, string[]]>([
  ['in front', { type: 'message' }, ['read message']],
  ['in front, told by the phone', { type: 'message', foreground: true }, ['read message']],
  ['tapped', { type: 'message', foreground: false }, ['open messages', 'tapped message']],
  ['tapped, for what the user sees already', { type: 'here', foreground: false }, ['tapped here']],
  ['tapped without a section', { type: 'reminder', foreground: false }, []],
  ['of a type that nobody knows', { type: 'news' }, []],
  ['for the edition', { type: 'news', _isWhiteNotification: true }, ['edition news']],
  [
    'for the edition and a feature',
    { type: 'reminder', _isWhiteNotification: true },
    ['read reminder', 'edition reminder'],
  ],
  ['for the edition, tapped', { type: 'news', _isWhiteNotification: true, foreground: false }, []],
])('a notification %s', async (_what, payload, expected) => {
  // The emitter is shared by all rows. Without this, the handlers of earlier rows would log the
  // same event again.
  WhiteLabelEventEmitter.Get().events.unbind('app.whiteNotification');
  WhiteLabelEventEmitter.Get().bind('app.whiteNotification', (data) =>
    log.push(`edition ${(data as { payload: PushPayload }).payload.type}`),
  );
  queue.add(payload);
  await expect.poll(() => log).toEqual(expected);
});

test('what comes while the application rests waits, and then arrives once and in order', async () => {
  appState.isRunning = false;
  queue.add({ type: 'message', messageId: '1' });
  queue.add({ type: 'message', messageId: '2', foreground: false });
  // Its handler throws. The error is reported once, and the `reminder` behind it must still
  // arrive.
  queue.add({ type: 'broken' });
  queue.add({ type: 'reminder' });
  await queue.deliver();
  expect(log).toEqual([]);

  appState.isRunning = true;
  const delivered = queue.deliver();
  // Added while the delivery is running, so it has to line up behind the waiting ones instead of
  // overtaking them.
  queue.add({ type: 'message', messageId: '3' });
  await delivered;
  // A further delivery finds nothing left, so no entry appears twice.
  await queue.deliver();
  expect(log).toEqual(['read message1', 'open messages', 'tapped message2', 'read reminder', 'read message3']);
  expect(trackError).toHaveBeenCalledTimes(1);
});

test('whoever has typed something is asked before a tapped notification leads elsewhere, and the next ones don’t wait', async () => {
  isHeld = true;
  queue.add({ type: 'message', foreground: false });
  queue.add({ type: 'reminder' });
  // The `reminder` was added second but is read first, because the tapped `message` is still
  // waiting for the user's consent.
  await expect.poll(() => log).toEqual(['read reminder']);
  isHeld = false;
  leave!();
  await expect.poll(() => log).toEqual(['read reminder', 'open messages', 'tapped message']);
});

test('whoever taps a notification of something that is gone reads so, and the next ones arrive', async () => {
  queue.add({ type: 'gone', foreground: false });
  queue.add({ type: 'reminder' });
  await expect.poll(() => log).toEqual(['read reminder']);
  // One dialog with the rejected text as its only argument, and `reminder` isn't held up by it.
  expect(showMessage.mock.calls).toEqual([['It was deleted.']]);
});
