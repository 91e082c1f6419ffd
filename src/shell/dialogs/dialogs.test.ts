/*
 * Checks which text `Dialogs` makes of an error, how it merges equal messages, when it asks for a
 * new sign-in and what it hands to a phone's native windows. The web cases use a real
 * `WindowService`, so `windowService.current` tells what is open. Timers are fake, and
 * `closeWindow` moves the clock on to the next window.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { texts } from '../../localization';
import { fakeServices } from '../fake-services';
import { MissingFileError } from '../helpers/missing-file';
import type { UserStart } from '../lifecycle/user-start';
import { RequestError } from '../requests/request-error';
import { Dialogs } from './dialogs';
import { textRuns } from './message-markup';
import { WindowService } from './window-service';

const keys = [
  'offlineModeMessage',
  'timeoutMessage',
  'sessionExpiredError',
  'serverErrorMessage',
  'generalError',
  'apiErrorInfo',
  'alert',
  'ok',
] as const;

const [trackError, signInAgain] = [vi.fn(), vi.fn()];
const site = { isOnLine: () => false };
let userStart: { isUserGone: boolean; signInAgain: UserStart['signInAgain'] };
/** The user's private key. Each sign-in brings a new one. */
let key: object;
/**
 * Reads `key` at each call, so a test can change the key while a message is open.
 */
const user = { getUserPrivateData: () => key as never };
let windowService: WindowService;
let dialogs: Dialogs;

/** Closes the open window and waits for the next. */
async function closeWindow() {
  windowService.confirmModalView();
  // The async variant also lets promise callbacks run, so the callers have been told and the
  // message has left `#open` when this returns.
  await vi.advanceTimersByTimeAsync(500);
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  // Each text becomes its own name in brackets, so an expected value shows which text was chosen.
  for (const key of keys) texts[key] = `[${key}]`;
  Object.assign(texts, { confirmButtons: 'OK,Cancel', alertTitle: 'Alert', alertButton: 'OK' });
  windowService = new WindowService();
  userStart = { isUserGone: false, signInAgain };
  key = {};
  const page = { isNativeShell: false };
  dialogs = new Dialogs(fakeServices({ windowService, reports: { trackError }, site, page, user, userStart }));
});
afterEach(() => vi.useRealTimers());

const restError = (code: string, message = '') => Object.assign(new Error(message), { name: 'RestClientError', code });

// The last column counts the errors reported. A plain text, a failed request and a record with its
// own text are shown as they are and not reported. The explained missing file opens no window at
// all.
test.each([
  ['a text', 'Saved', 'Saved', 0],
  ['a failed request', new RequestError('No such doctor', 400), 'No such doctor', 0],
  ['a record with a text', { toString: () => 'Busy' }, 'Busy', 0],
  ['no connection', restError('networkError'), '[offlineModeMessage]', 1],
  ['a part of the page that didn’t arrive', new MissingFileError('a.js'), '[timeoutMessage]', 1],
  ['time-out', restError('timeoutError'), '[timeoutMessage]', 1],
  ['server error', restError('serverError'), '[serverErrorMessage]', 1],
  ["the server's text", restError('apiError', 'Too young'), '[apiErrorInfo]Too young', 1],
  ["no server's text", restError('apiError'), '[serverErrorMessage]', 1],
  ['an unknown code', restError('quota', 'x'), '[generalError]', 1],
  ['a fault of ours', new TypeError('x is undefined'), '[generalError]', 1],
  ['a record without a text', {}, '[generalError]', 1],
  [
    'a part of the page that an update has taken away, as was explained',
    new MissingFileError('a.js', true),
    undefined,
    0,
  ],
])('%s is shown as one text at most', (_kind, message, text, reports) => {
  dialogs.showMessage(message);
  expect([windowService.current?.message, trackError.mock.calls.length]).toEqual([text, reports]);
});

test.each([[undefined], [null], ['']])('%o shows nothing', (message) => {
  expect(dialogs.showMessage(message)).toBeUndefined();
  expect(windowService.current).toBeUndefined();
});

test('requests that fail together say so once, and every caller learns when it was closed', async () => {
  const closed = vi.fn();
  // The three calls have the same title and text and thus share one entry in `#open`. One
  // confirmation therefore calls all three callbacks, in the order of the calls.
  for (const caller of [1, 2, 3])
    dialogs.showMessage(new RequestError('[offlineModeMessage]', 0), () => closed(caller));
  dialogs.showMessage('Something else');
  await closeWindow();
  expect(closed.mock.calls).toEqual([[1], [2], [3]]);
  expect(windowService.current?.message).toBe('Something else');
  // The first message has left `#open` by now, so the same text is a new message and waits behind
  // "Something else".
  dialogs.showMessage(new RequestError('[offlineModeMessage]', 0));
  await closeWindow();
  expect(windowService.current?.message).toBe('[offlineModeMessage]');
});

test('five requests without a session ask for one sign-in, and go on when the user is back', async () => {
  const [callback, settled] = [vi.fn(), vi.fn()];
  let comeBack = () => {};
  const isBack = new Promise<void>((resolve) => (comeBack = resolve));
  // Stands for a sign-in that lasts until `comeBack` is called. Each call gets the same promise.
  signInAgain.mockImplementation(() => {
    userStart.isUserGone = true;
    return isBack;
  });
  // The error carries the bracketed text because `showMessage` looks for an expired session in the
  // resulting text, not in the status 401.
  const fail = () => void dialogs.showMessage(new RequestError('[sessionExpiredError]', 401), callback)?.then(settled);
  for (let request = 0; request < 4; request++) fail();
  expect(signInAgain).not.toHaveBeenCalled();
  await closeWindow();
  // The fifth request fails while the user is gone, so it opens no message and its callback isn't
  // called. It just waits for the sign-in, hence four callbacks but five settled promises in the
  // end.
  fail();
  expect(windowService.current).toBeUndefined();
  expect([callback.mock.calls.length, settled.mock.calls.length]).toEqual([4, 0]);
  comeBack();
  await vi.advanceTimersByTimeAsync(0);
  expect(settled).toHaveBeenCalledTimes(5);
});

test('the sign-in learns whose session was over when the message opened', async () => {
  const before = key;
  void dialogs.showMessage(new RequestError('[sessionExpiredError]', 401));
  key = {};
  await closeWindow();
  // `toBe` compares identity, which matters here: both keys are empty objects, and `toEqual`
  // couldn't tell the old one from the new.
  expect(signInAgain.mock.lastCall![0]).toBe(before);
});

test("the phone's own windows get plain text", async () => {
  const phone = { alert: vi.fn(async () => {}), confirm: vi.fn(async () => false) };
  dialogs = new Dialogs(fakeServices({ site, nativeShell: phone, page: { isNativeShell: true }, user, userStart }));
  // Without `needsTitle` the title is dropped on phones, and the window gets the general title.
  // With it, the title becomes the first line of the text.
  await dialogs.showMessage('<b>Saved</b>', undefined, { title: 'Not used' });
  expect(phone.alert).toHaveBeenCalledWith('Saved', 'Alert', 'OK');
  await dialogs.showMessage('Offline', undefined, { title: 'Not sent: Dr. Lee', needsTitle: true });
  expect(phone.alert).toHaveBeenLastCalledWith('Not sent: Dr. Lee\nOffline', 'Alert', 'OK');
  // The labels come from the default "OK,Cancel", split at the comma.
  expect(await dialogs.showConfirmWithOptions({ message: 'Delete it?', title: 'Sure?', isChoice: true })).toBe(false);
  expect(phone.confirm).toHaveBeenCalledWith('Delete it?', 'Sure?', ['OK', 'Cancel'], true);
});

test('an action without a connection goes on before the message is closed', () => {
  const callback = vi.fn();
  expect(dialogs.checkForOffline(callback)).toBe(true);
  expect(callback).toHaveBeenCalledOnce();
  expect(windowService.current?.message).toBe('[offlineModeMessage]');
});

// In the expected text, "|" separates the runs and asterisks enclose bold ones. In the second row,
// "c" stays bold after the inner end tag, and the surplus end tag leaves "d" plain. Other tags and
// entities stay as literal text.
test.each([
  ['take <b>two</b> a day', 'take |*two*| a day'],
  ['<strong>a<b>b</b>c</strong></b>d', '*a*|*b*|*c*|d'],
  ['<i>5 < 6</i> &amp; <img src=x onerror=alert(1)>', '<i>5 < 6</i> &amp; <img src=x onerror=alert(1)>'],
])('of %j only bold is markup', (message, runs) => {
  const shown = textRuns(message).map(({ text, isBold }) => (isBold ? `*${text}*` : text));
  expect(shown.join('|')).toBe(runs);
});
