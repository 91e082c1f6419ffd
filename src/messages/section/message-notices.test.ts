/*
 * Checks when `MessageNotices` shows a notification, both for a push payload given to `take` and
 * for a read of the list given to `takeMissed`. No conversation is open in either test, since `of`
 * returns undefined. The notification comes from a timer, so the tests use fake timers and run
 * them before they count calls to `showNotification`.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fakeServices } from '../../shell/fake-services';
import { serviceClock } from '../../shell/requests/service-clock';
import type { MessageDataService } from '../data/message-data-service';
import type { ThreadRecord } from '../model/thread-record';
import { MessageNotices } from './message-notices';
import type { OpenThread } from './open-thread';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

test.each<[string, Partial<ThreadRecord>, number]>([
  ['is announced with its row of the list', { otherName: 'Dr. Weber' }, 1],
  ['joins the list quietly when its group is muted', { isThreadMuted: true }, 0],
])('a message that comes for another conversation %s', async (_what, thread, notices) => {
  const showNotification = vi.fn();
  const services = fakeServices({
    activeProfileService: { hasFamilyMembers: () => false },
    messageController: {},
    page: { isNativeShell: false },
    moduleService: { getModuleByName: () => ({ showNotification }) as never },
  });
  const refreshThread = vi.fn(async () => ({ originalShare: {}, ...thread }) as ThreadRecord);
  const notifier = new MessageNotices(
    services,
    { refreshThread } as Partial<MessageDataService> as MessageDataService,
    {} as never,
    { of: () => undefined } as Partial<OpenThread> as OpenThread,
    () => {},
  );
  await notifier.take({ type: 'message', shareId: '1' });
  // The notification waits `NOTICE_DELAY` (200 ms), so without this step the count would be 0 in
  // both cases.
  await vi.runAllTimersAsync();
  expect([refreshThread.mock.calls.length, showNotification.mock.calls.length]).toEqual([1, notices]);
  if (notices)
    expect(showNotification.mock.lastCall![0].threadModels).toMatchObject([
      { otherName: 'Dr. Weber', showUnreadMark: false },
    ]);
});

test('a doctor who calls while no news reach the page is announced with the next read of the list, once', async () => {
  const showNotification = vi.fn();
  const services = fakeServices({
    activeProfileService: { hasFamilyMembers: () => false },
    messageController: {},
    moduleService: { getModuleByName: () => ({ showNotification }) as never },
    page: { isNativeShell: false },
  });
  const notices = new MessageNotices(
    services,
    {} as never,
    {} as never,
    { of: () => undefined } as Partial<OpenThread> as OpenThread,
    () => {},
  );
  // The device's clock is one day ahead. The first reply of the service shows that.
  const now = Date.now() - 24 * 60 * 60_000;
  // Without this correction, the starting limit of `takeMissed` would lie a day after these
  // messages, and none would be announced.
  serviceClock.hear(new Response(null, { headers: { Date: new Date(now).toUTCString() } }));
  const thread = (otherName: string, minutes: number, unreadMessages = 1) =>
    ({
      otherName,
      unreadMessages: 1,
      lastMessageDate: new Date(now + minutes * 60_000),
      originalShare: { associatedDoctor: { unreadMessages } },
    }) as ThreadRecord;
  // The limit starts at about `now`, which drops the first entry. The last is the newest, but its
  // `associatedDoctor` count is 0. Of minutes 1 and 2, the later one wins.
  const list = [
    thread('long unread', -60 * 24),
    thread('earlier', 1),
    thread('calls', 2),
    thread('kept unread by this page', 3, 0),
  ];
  for (let read = 0; read < 2; read++) {
    notices.takeMissed(list);
    // Ends the wait of the first notice, so that the second read is silent because of the
    // remembered time (minute 2) and not because a timer is still pending.
    await vi.runAllTimersAsync();
  }
  expect(showNotification.mock.calls.map(([{ thread }]) => thread.otherName)).toEqual(['calls']);
});
