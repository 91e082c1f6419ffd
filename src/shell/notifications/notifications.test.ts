// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { texts } from '../../localization';
import type { Device } from '../../platform/native-shell';
import { fakeServices } from '../fake-services';
import { RequestError } from '../requests/request-error';
import { stored } from '../storage/keys';
import { Notifications } from './notifications';
import { PayloadTypes, type PushPayload } from './payloads';

/** Fake of the browser's event source, controlled by the test. */
class Source {
  /**
   * Keeps closed sources too, so a test can count how often a stream was opened, while `open`
   * gives only those still in use.
   */
  static all: Source[] = [];
  /**
   * The numbers are those of the standard `EventSource`: 0 while it connects, 2 once it has given
   * up.
   */
  readonly CLOSED = 2;
  readyState = 0;
  isOpen = true;
  onmessage?: (event: { data: string }) => void;
  onerror?: () => void;
  onopen?: () => void;

  constructor(readonly address: string) {
    Source.all.push(this);
  }

  close() {
    // Leaves `readyState` alone, so the test alone decides whether an error looks like a refusal
    // or a lost line.
    this.isOpen = false;
  }

  static get open() {
    return Source.all.filter(({ isOpen }) => isOpen);
  }
}

/**
 * The fakes read these variables at the time of a call, so a test may replace `log`, `permission`
 * or `answers` even after the service was built.
 */
let log: string[];
let received: PushPayload[];
let kept: PushPayload[];
let permission: NotificationPermission;
let answers: Record<string, unknown>;
const trackError = vi.fn();

class BrowserNotification {
  static get permission() {
    return permission;
  }
  static async requestPermission() {
    log.push('browser asks');
    return permission;
  }
  constructor(text: string) {
    log.push(`shows ${text}`);
  }
}

/**
 * Stands in for `getJSON`, `postJSON` and `showConfirm`. An `Error` in `answers` makes the call
 * reject. A name without an answer gives `undefined`, which `showConfirm` turns into a "no".
 */
const request = async (name: string) => {
  log.push(name);
  if (answers[name] instanceof Error) throw answers[name];
  return answers[name];
};

/**
 * Builds the service on fakes that write to `log`, with `device` laid over a Chrome browser.
 * `isDesktopApp` decides whether `choosePush` turns to the page's own notifications before it
 * connects a push channel.
 */
function notifications(device: Partial<Device> = {}, isDesktopApp = true) {
  const payloadTypes = new PayloadTypes();
  // Only `message` is announced. Other types are still received, but a hidden page shows nothing
  // for them.
  payloadTypes.register('message', { isAnnounced: () => true });
  return new Notifications(
    fakeServices({
      appState: { trigger: (event: string) => void log.push(event) },
      dialogs: { showConfirm: async (text: string) => Boolean(await request(text)) },
      links: { openLink: (address: string) => void log.push(address) },
      nativeShell: { device: { browser: 'Chrome 124', majorVersion: 0, isTablet: false, ...device } },
      page: { isNativeShell: false, isDesktopApp },
      pageLife: {
        onConnected: async () => void log.push('connected'),
        onConnectionLost: () => void log.push('lost'),
      },
      serviceHooks: { processNotification: (payload: PushPayload) => void received.push(payload) },
      payloadQueue: { keepTapped: (payload) => void kept.push(payload) },
      payloadTypes,
      reports: { trackError, getTrackDetails: () => '' },
      requests: {
        getJSON: request as never,
        postJSON: ((path: string, body: object) => request(`${path} ${JSON.stringify(body)}`)) as never,
      },
      site: { root: 'https://site' },
      user: { id: 'u1' },
    }),
  );
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, 'log').mockImplementation(() => {});
  trackError.mockClear();
  localStorage.clear();
  stored.vemo.write({ id: 'u1', dates: {} });
  Source.all = [];
  [log, received, kept, permission, answers] = [[], [], [], 'default', {}];
  vi.stubGlobal('EventSource', Source);
  vi.stubGlobal('Notification', BrowserNotification);
  vi.stubGlobal('vapidPublicKey', '');
  vi.stubGlobal('safariPushId', '');
  Object.assign(texts, {
    newMessageWebNotificationAlert: 'a message',
    newReminderWebNotificationAlert: 'an appointment',
    webSiteNotifications: 'notify?',
    applePassRequest: 'pass?',
  });
});
afterEach(() => {
  // Removes listeners that still wait for a press, before the next test.
  document.body.click();
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

test('there is never more than one event stream, however often the connection comes and goes', () => {
  const service = notifications();
  service.start();
  for (let time = 0; time < 10; time++) {
    Source.open[0]?.onerror?.();
    service.stop();
    service.start();
    // The waits grow from 0 to 1800 ms, so the second `start` falls before, at and after the one
    // second that a lost stream waits. None of them may add a stream beside the open one.
    vi.advanceTimersByTime(time * 200);
    service.start();
  }
  // Gives a reopening that is still pending time to show itself as a second stream.
  vi.advanceTimersByTime(10_000);
  expect(Source.open.map(({ address }) => address)).toEqual(['https://site/sse?isNativeApp=false']);
});

test('a lost stream is opened again after a second, and the page learns of both', async () => {
  notifications().start();
  Source.open[0]!.onerror!();
  // 999 ms without a stream and one more with it pin the pause to exactly one second.
  await vi.advanceTimersByTimeAsync(999);
  expect(Source.open).toHaveLength(0);
  await vi.advanceTimersByTimeAsync(1);
  expect(Source.open).toHaveLength(1);
  Source.open[0]!.onopen!();
  // Filtered, because other channels and requests write to the same `log`.
  expect(log.filter((entry) => /lost|connected/.test(entry))).toEqual(['lost', 'connected']);
});

// Each row gives the source's behaviour, then the streams created and the `unheard` requests sent
// within 300 seconds. A line lost every second gives the first stream and 300 new ones, so 301.
// Refusals make the pauses grow: if they doubled without end, 1 + 2 + 4 and so on up to 128 would
// take 255 seconds and allow only 9 streams, so 14 shows that the growth has a limit.
test.each<[string, (source: Source) => void, number, number]>([
  ['held back', () => {}, 1, 5],
  ['lost with the line', (source) => source.onerror!(), 301, 5],
  [
    'refused',
    (source) => {
      // Set before `onerror`, because this state is all that tells a refusal from the lost line of
      // the row above.
      source.readyState = source.CLOSED;
      source.onerror!();
    },
    14,
    5,
  ],
  [
    'cut as soon as it opens',
    (source) => {
      // An opening that is cut at once doesn't shorten the pauses, hence 14 streams as for a
      // refusal. It does count as contact, so `unheard` is never sent.
      source.onopen!();
      source.onerror!();
    },
    14,
    0,
  ],
])('a stream that is %s', async (_what, answer, streams, asked) => {
  const service = notifications();
  service.start();
  for (let second = 0; second < 300; second++) {
    for (const source of Source.open) answer(source);
    await vi.advanceTimersByTimeAsync(1000);
  }
  expect([Source.all.length, log.filter((entry) => entry === 'unheard').length]).toEqual([streams, asked]);
  // Stopping for good must also end the timers: five more minutes may not log a single request.
  service.stop(true);
  log = [];
  vi.advanceTimersByTime(300_000);
  expect(log).toEqual([]);
});

test('whoever comes back after many refusals waits no longer at the next one than at the first', async () => {
  const service = notifications();
  service.start();
  const refuse = () => {
    const [source] = Source.open;
    source!.readyState = source!.CLOSED;
    source!.onerror!();
  };
  // Each new stream must be open by the end of its step, otherwise the next `refuse` finds no
  // source. The pauses are therefore at most 1, 2, 4 and 8 seconds.
  for (const seconds of [1, 2, 4, 8]) {
    refuse();
    await vi.advanceTimersByTimeAsync(seconds * 1000);
  }
  Source.open[0]!.onopen!();
  // It is this stop and start that bring the pause back to one second. The opening alone wouldn't,
  // as the row `cut as soon as it opens` shows.
  service.stop();
  service.start();
  refuse();
  await vi.advanceTimersByTimeAsync(1000);
  expect(Source.open).toHaveLength(1);
});

test('what is no notification is reported, and the stream goes on', () => {
  notifications().start();
  // This text isn't JSON. The error has to be caught for this one message, so that the next one on
  // the same source still arrives.
  Source.open[0]!.onmessage!({ data: 'Bad gateway' });
  Source.open[0]!.onmessage!({ data: '{"type":"message"}' });
  expect(trackError).toHaveBeenCalledTimes(1);
  expect(received).toEqual([{ type: 'message' }]);
});

test('a stream that was stopped for good opens by force only', () => {
  const service = notifications();
  service.start();
  service.stop(true);
  service.start();
  // Time passes so that a delayed reopening would be noticed too, not only an immediate one.
  vi.advanceTimersByTime(5000);
  expect(Source.open).toHaveLength(0);
  service.start(true);
  expect(Source.open).toHaveLength(1);
});

test('a hidden page that may notify goes on listening and tells of messages, until the user signs out', async () => {
  permission = 'granted';
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  const service = notifications();
  service.start();
  await vi.advanceTimersByTimeAsync(5000);
  // Has no effect, because the page may show notifications and `forGood` isn't given. The next
  // lines need the stream that stays open.
  service.stop();
  for (const payload of [{ type: 'message' }, { type: 'message', appointmentReminder: true }, { type: 'seenMessages' }])
    Source.open[0]!.onmessage!({ data: JSON.stringify(payload) });
  // `appointmentReminder` selects the second text. `seenMessages` has no registered type here, so
  // it is received without being shown.
  expect(log).toEqual(['browser asks', 'shows a message', 'shows an appointment']);
  expect(received).toHaveLength(3);

  await service.signOut();
  expect(Source.open).toHaveLength(0);
  // After the sign-out, an event is neither shown nor processed but kept for the next sign-in:
  // `log` and `received` stay at three entries.
  service.receive({ type: 'message' });
  expect([log.length, received.length, kept]).toEqual([3, 3, [{ type: 'message' }]]);
  // Makes `document.hidden` real again, so the following tests have a visible page.
  vi.restoreAllMocks();
});

/**
 * Fakes Safari's push interface. `state` is the permission before the question and `answer` the
 * one that the question yields. `permission()` goes on returning `state` even after an answer.
 */
const safari = (state: string, answer = state) => ({
  pushNotification: {
    permission: () => ({ permission: state, deviceToken: 'T' }),
    requestPermission: (service: string, id: string, user: object, done: (permission: object) => void) => {
      log.push(`Safari asks ${service} ${id} ${JSON.stringify(user)}`);
      done({ permission: answer, deviceToken: 'T' });
    },
  },
});
/**
 * What `log` holds once the token has been sent: the path, then the body as JSON.
 */
const enable = 'update-web-token/T {"enabled":true}';
const safariAsks = 'Safari asks https://site/safari-push web.id {"id":"u1"}';
const iPhone: Partial<Device> = { system: 'ios', browser: 'Safari 17' };

// Each row lists the complete `log` after a start and one press, in order. In `Safari: yes`, the
// page's own question comes first, then Safari's, and only then is the token sent. In `Safari: no`
// and after a denial, the page's own notifications step in, which ends in `browser asks`.
test.each<[string, object, string[]]>([
  [
    'a phone of Apple with a pass',
    { device: iPhone, answers: { 'check-apple-pass': { hasPass: true } } },
    ['check-apple-pass'],
  ],
  [
    'a phone of Apple whose pass is unknown',
    { device: iPhone, answers: { 'check-apple-pass': new RequestError('offline', 0), 'pass?': true } },
    ['check-apple-pass', 'pass?', 'https://site/apple-pass'],
  ],
  ['Safari that may notify', { safari: safari('granted') }, [enable]],
  ['Safari that may notify and is registered', { safari: safari('granted'), token: 'T' }, []],
  ['Safari that may not', { safari: safari('denied'), token: 'T' }, ['browser asks']],
  [
    'Safari: yes',
    { safari: safari('default', 'granted'), answers: { 'notify?': true } },
    ['notify?', safariAsks, enable],
  ],
  ['Safari: no', { safari: safari('default') }, ['notify?', 'browser asks']],
  ['a desktop browser', {}, ['browser asks']],
])('%s', async (_browser, setting, expected) => {
  const given = setting as { device?: Device; answers?: typeof answers; safari?: object; token?: string };
  answers = given.answers ?? {};
  if (given.token) stored.webDeviceToken.write(given.token);
  if (given.safari) vi.stubGlobal('safari', given.safari);
  vi.stubGlobal('safariPushId', given.safari ? 'web.id' : '');
  // A row with a `device` is a phone, so it doesn't count as a desktop application and skips the
  // page's own notifications.
  const service = notifications(given.device, !given.device);
  service.start();
  await vi.advanceTimersByTimeAsync(5000);
  // Safari and Firefox show their question about notifications only in response to a press, so there is none yet.
  expect(log).not.toContain('browser asks');
  document.body.click();
  await vi.advanceTimersByTimeAsync(5000);
  expect(log).toEqual(expected);
  // After the next start, the user isn't asked again.
  log = [];
  // A new object stands for a reloaded page: `#isPushChosen` is false again, and only what was
  // stored can hold back the questions. In `Safari: yes`, the fake still reports `default`, so the
  // stored mark has to prevent the second question.
  notifications(given.device, !given.device).start();
  await vi.advanceTimersByTimeAsync(5000);
  // Other entries may come again, such as `check-apple-pass`, which asks the service and not the
  // user.
  expect(log.filter((entry) => entry.endsWith('?') || entry === enable)).toEqual([]);
});
