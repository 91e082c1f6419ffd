/*
 * Checks when `returnToCaller` opens a conversation after the page was loaded. The rows of the
 * table change parts of one scene, in which a call that began ten minutes ago still goes on. Fakes
 * supply the list, the cached messages, the view and the clock, and the calls of `openThread` show
 * the outcome.
 */
import { expect, test, vi } from 'vitest';
import type { ThreadMessage, ThreadRecord } from '../../messages';
import { fakeServices } from '../../shell/fake-services';
import { returnToCaller } from './return-to-caller';

const date = '2026-03-01T10:00:00Z';
const call = { _id: '1', callId: 'call', callRequestStart: true, date } as ThreadMessage;
const end = { _id: '2', callId: 'call', callRequestEnd: true, date: '2026-03-01T10:05:00Z' } as ThreadMessage;

interface Scene {
  /** what the device has kept of the conversation */
  known: ThreadMessage[];
  thread: Partial<ThreadRecord>;
  view: string;
}

// In the row `may have ended meanwhile`, the list knows of a message from 10:05, but the newest
// cached one is from 10:00, so the unread rest could be the end. In the row `was yesterday`, the
// cached call is still recent, and only the date in the list rules it out.
test.each<[string, Partial<Scene>, opened: boolean]>([
  ['goes on', {}, true],
  ['has ended', { known: [call, end], thread: { lastMessageDate: new Date(end.date) } }, false],
  ['may have ended meanwhile', { thread: { lastMessageDate: new Date(end.date) } }, false],
  ['the patient was in', { known: [{ ...call, callConnected: true }] }, false],
  ['has a mark in the list', { thread: { unreadMessages: 1 } }, false],
  ['was yesterday', { thread: { lastMessageDate: new Date('2026-02-28') } }, false],
  ['goes on, and the patient is elsewhere by now', { view: '#tabstrip-profile' }, false],
])('a page that is loaded anew leads to a call that %s: %3$s', async (_which, changes, opened) => {
  const scene: Scene = { known: [call], thread: {}, view: '#tabstrip-messages', ...changes };
  const thread = { unreadMessages: 0, lastMessageDate: new Date(date), ...scene.thread };
  const openThread = vi.fn();
  // Nothing else is asked for.
  const messageService = { getAllThreads: async () => [thread], getCachedThreadMessages: () => scene.known };
  const services = fakeServices({
    messageController: { messageService, openThread } as never,
    sectionService: { getCurrentSectionView: () => scene.view },
    serviceClock: { now: () => new Date('2026-03-01T10:10:00Z') },
  });
  await returnToCaller(services);
  expect(openThread.mock.calls).toEqual(opened ? [[thread]] : []);
});
