// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fakeServices } from '../fake-services';
import { RequestError } from '../requests/request-error';
import type { UserData } from '../user/user-data';
import { PageLife } from './page-life';

/**
 * The two timestamps are equal, so `changed`, which moves only `activeConditions` a day later,
 * makes exactly one list look newer.
 */
const old = { activeConditions: '2024-05-01T10:00:00Z', oldConditions: '2024-05-01T10:00:00Z' };
const changed = { ...old, activeConditions: '2024-05-02T10:00:00Z' };

type Answer = Partial<UserData> | Error;

let log: string[];
/**
 * Each read of the user data takes one reply from the front. With an empty queue the read yields
 * undefined, which `PageLife` treats like an unreachable service, so an unexpected read shows up
 * as "offline" in the log.
 */
let answers: Promise<UserData>[];
let user: { dates: object };
let isChildShown: boolean;
let life: PageLife;
let leaveTab: () => void;
let returnToTab: () => void;

/** Adds the server's next reply. */
const answer = (next: Answer) =>
  answers.push(next instanceof Error ? Promise.reject(next) : Promise.resolve(next as UserData));

/**
 * A timer callback runs only after the pending promise callbacks, so a read with a queued reply
 * has finished by then.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve));

beforeEach(() => {
  log = [];
  answers = [];
  isChildShown = false;
  // Joins the name and the arguments with spaces: `preloadData('activeConditions', 'condition')`
  // is logged as "load activeConditions condition".
  const note =
    (name: string) =>
    (...args: unknown[]) =>
      void log.push([name, ...args].join(' '));
  const services = fakeServices({
    user: {
      id: '1',
      dates: old,
      // Changes the user in place, so the tests can see in `user.dates` whether a reply was taken
      // over.
      apply(data) {
        Object.assign(this, data);
      },
      getRefreshPromise: () => answers.shift()!,
      getUserPrivateData: () => null,
    },
    userStart: {
      leaveIfReplaced: () => false,
      signInAgain: async (_key, openSignIn) => openSignIn!(),
    },
    activeProfileService: { isMainProfileActive: () => !isChildShown },
    page: {},
    site: { redirectToStart: note('start page') },
    webNotifications: { start: note('listen'), stop: note('deaf') },
    nativeShell: {
      onPause: (handler) => {
        leaveTab = handler;
      },
      onResume: (handler) => {
        returnToTab = handler;
      },
    },
    serviceHooks: {
      preloadedEntities: { activeConditions: 'condition', oldConditions: 'condition' },
      preloadData: note('load'),
      onPrepareResumeApp: note('prepare'),
      onResumeApp: note('resume'),
      onResumeAppOffline: note('offline'),
      onPauseApp: note('pause'),
    },
  });
  user = services.user;
  // The resolved promise stands in for `isPageFilled`, which would otherwise wait for a
  // `bodyDisplay` event before `onConnected` reads.
  life = new PageLife(services, Promise.resolve());
  life.follow();
});

// The listeners of this `PageLife` stay on the window during the next tests. In the background, it ignores the events
// of those tests. Their `returnToTab` brings back only their own `PageLife`.
afterEach(() => leaveTab());

// Even unchanged dates end in "resume" here, because a return goes through `takeNews`, which marks
// the page as behind.
test.each<[string, Answer, string[], object]>([
  ['nothing new', { id: '1', dates: old }, ['resume'], old],
  ['a changed list', { id: '1', dates: changed }, ['load activeConditions condition', 'resume'], changed],
  ['an ended session', new RequestError('', 401), ['start page'], old],
  ['no connection', new RequestError('', 0), ['offline'], old],
])('the page comes back to %s', async (_what, news, expected, dates) => {
  answer(news);
  returnToTab();
  await settled();
  expect([log, user.dates]).toEqual([['listen', 'prepare', ...expected], dates]);
});

test('whoever touches a page after a while finds what another device has changed', async () => {
  const touch = async (minutes: number) => {
    vi.setSystemTime(Date.now() + minutes * 60_000);
    dispatchEvent(new Event('pointermove'));
    await settled();
  };
  // Only `Date` is faked. `settled` needs the real `setTimeout` to resolve.
  vi.useFakeTimers({ toFake: ['Date'] });
  // Each use restarts the measurement, so two pauses of one minute never exceed the limit of two
  // minutes.
  for (const minutes of [0, 1, 1]) await touch(minutes);
  expect(log).toEqual([]);
  answer({ id: '1', dates: changed });
  // The pause of three minutes triggers one read. The use right after it must not trigger another,
  // for which no reply is queued.
  for (const minutes of [3, 0]) await touch(minutes);
  vi.useRealTimers();
  expect([log, user.dates]).toEqual([['load activeConditions condition', 'resume'], changed]);
});

test('the lists of a family member are read anew each time: the dates are not theirs', async () => {
  isChildShown = true;
  answer({ id: '1', dates: old });
  returnToTab();
  await settled();
  // Skips "listen" and "prepare", which each return logs first.
  expect(log.slice(2, 4)).toEqual(['load activeConditions condition', 'load oldConditions condition']);
});

test('a return without a connection is made up for when there is one, unless the page has left again', async () => {
  answer(new RequestError('', 0));
  returnToTab();
  await settled();
  answer({ id: '1', dates: old });
  dispatchEvent(new Event('online'));
  await settled();
  expect(log.at(-1)).toBe('resume');

  answer(new RequestError('', 0));
  returnToTab();
  await settled();
  leaveTab();
  // Drops the entries of the failed read and of leaving, so that only the effect of the "online"
  // event would remain.
  log = [];
  dispatchEvent(new Event('online'));
  expect(log).toEqual([]);
});

// In the first case, "online" itself starts the second read. In the second, "offline" arrives
// during the first read, and the later "online" starts another.
test.each<[string, Answer, string[]]>([
  ['comes back before the read without one has failed', new RequestError('', 0), ['online']],
  ['is lost before the answer is there', { id: '1', dates: old }, ['offline', 'online']],
])('a connection that %s is made up for, too', async (_what, first, [during, after]) => {
  answer(first);
  answer({ id: '1', dates: changed });
  returnToTab();
  dispatchEvent(new Event(during!));
  await settled();
  if (after) dispatchEvent(new Event(after));
  await settled();
  // The dates prove that the second reply was used, since the first one is an error or carries the
  // old dates.
  expect([log.at(-1), user.dates]).toEqual(['resume', changed]);
});

test('an answer that comes after the page has left again changes nothing', async () => {
  answer({ id: '1', dates: changed });
  returnToTab();
  // Leaving raises the turn count, so the pending read ends as "outdated": it loads no list and
  // calls no resume hook.
  leaveTab();
  await settled();
  expect([log, user.dates]).toEqual([['listen', 'prepare', 'deaf', 'pause'], old]);
});

// Unlike a return, `onConnected` doesn't mark the page as behind, so unchanged dates log nothing.
// In the last case, `images` has no earlier date and counts as new, but isn't among the preloaded
// lists, so nothing is loaded.
test.each<[string, Answer, string[]]>([
  ['nothing has happened since the last read', { id: '1', dates: old }, []],
  ['a list has changed since', { id: '1', dates: changed }, ['load activeConditions condition', 'resume']],
  ['a list has come since', { id: '1', dates: { ...old, images: old.oldConditions } }, ['resume']],
])('from now on the page hears of news: %s', async (_what, news, expected) => {
  answer(news);
  await life.onConnected();
  await settled();
  expect(log).toEqual(expected);
});

test('a page in front that had no connection reads all again, once, as lists may have failed', async () => {
  // Both "online" events read. The first logs "resume" despite equal dates, because "offline"
  // marked the page as behind. That read clears the mark, so the second finds nothing new.
  for (let read = 0; read < 2; read++) answer({ id: '1', dates: old });
  dispatchEvent(new Event('offline'));
  dispatchEvent(new Event('online'));
  await settled();
  dispatchEvent(new Event('online'));
  await settled();
  expect(log).toEqual(['resume']);
});

test('a hidden page leaves that to its return', () => {
  leaveTab();
  // Leaving has itself logged "deaf" and "pause".
  log = [];
  dispatchEvent(new Event('offline'));
  dispatchEvent(new Event('online'));
  expect(log).toEqual([]);
});
