// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { config } from '../../config';
import { fakeServices } from '../fake-services';
import { installErrorHooks } from './error-hooks';
import { Reports } from './reports';

const request = vi.fn((_url: string, _options: { body: string }) => Promise.reject(new Error('offline')));
const ga = vi.fn();
const services = fakeServices({
  site: { root: 'https://app.example' },
  page: { hash: () => '#tabstrip-search' },
  user: { id: '7' },
  moduleService: { currentModuleName: 'messages' },
  nativeShell: { device: { system: 'ios', majorVersion: 17, isTablet: false, browser: 'Safari 17.4' } },
});
let waiting: (() => void)[] | undefined;
const keys = {
  held: new Set(['key-of-7']),
  // Runs the work at once while `waiting` is undefined. Once a test sets an array, the work is
  // collected there until the test runs it.
  whenOpen: (work: () => void) => (waiting ? void waiting.push(work) : work()),
};
services.reports = new Reports(services, keys);
// Installed once for the whole file: the listeners stay on the window, so installing them before
// each test would report an error several times.
installErrorHooks(services);
const reported = () => request.mock.calls.map(([, { body }]) => JSON.parse(body).errorMessage as string);

beforeEach(() => {
  // Clears the recorded calls but keeps the implementations, so `request` still rejects in each
  // test.
  vi.clearAllMocks();
  vi.stubGlobal('fetch', request);
  vi.stubGlobal('ga', ga);
  vi.spyOn(console, 'error').mockImplementation(() => {});
  config.vemoraBuildVersion = '2024-04-02';
  localStorage.sessionCookie = 'token-of-7';
});

test('a report tells what happened, to whom and where', () => {
  // The button has no id, so the report is expected to name the element around it. The exact
  // comparison below also shows that the button's text isn't reported.
  document.body.innerHTML = '<div id="list"><button>Anna Weber</button></div>';
  document.querySelector('button')!.dispatchEvent(new Event('pointerdown', { bubbles: true }));
  services.reports.trackError('Too late');
  const [url, { body }] = request.mock.calls[0]!;
  const { errorMessage, ...rest } = JSON.parse(body);
  expect([url, rest]).toEqual(['https://app.example/trackClientError', { userId: '7', page: 'home' }]);
  const parts = errorMessage.split(' - ');
  // The time differs on each run, so only its form is checked, between the build version and the
  // user's id.
  expect(parts[0]).toMatch(/^2024-04-02 \| \d{4}-\d\d-\d\dT[\d:.]+Z \| 7$/);
  expect(parts.slice(1)).toEqual([
    'Too late',
    `Browser: Safari 17.4 (iOS 17) (${navigator.userAgent})`,
    'Last parent id: list',
    'View: #tabstrip-search',
  ]);
});

test('no secret leaves with an error', () => {
  // Three secrets, removed in different ways: the key in the address goes with the whole query,
  // the token is found in storage, and the last one in `keys.held`.
  const error = new Error('GET https://app.example/authorize?state=1&privateKey=abc failed: token-of-7, key-of-7');
  services.reports.trackError(error);
  expect(reported()[0]).toContain('GET https://app.example/authorize failed: ***, ***, Error stack: ');
  // Checks the whole message, because a stack can quote the error's text a second time.
  expect(reported()[0]).not.toMatch(/abc|-of-7/);
});

test('what happens before the keys are read waits for them, on the console too', () => {
  waiting = [];
  services.reports.trackError('Refused: key-of-8');
  expect([request.mock.calls, vi.mocked(console.error).mock.calls]).toEqual([[], []]);
  // The key becomes known only after the error was tracked. It is hidden only if the secrets are
  // looked up when the waiting work runs.
  keys.held.add('key-of-8');
  for (const work of waiting) work();
  // Lets the following tests report at once again.
  waiting = undefined;
  expect(reported()[0]).toContain('Refused: ***');
  expect(console.error).toHaveBeenCalledWith('Refused: ***');
});

// Runs of 48 to 64 hexadecimal digits count as private keys. The samples have 64, 62, 66 and 24
// digits, so the first lies on the upper limit, and the second also covers capital letters.
test.each([
  ['a private key', 'ab'.repeat(32), true],
  ['one that lost a leading zero', 'AB'.repeat(31), true],
  ['a public key', 'ab'.repeat(33), false],
  ['the id of a record', 'ab'.repeat(12), false],
])('of long hexadecimal numbers, %s is hidden: %s', (_name, number, isHidden) => {
  services.reports.trackError(`Refused "${number}"`);
  expect(reported()[0]?.includes(number)).toBe(!isHidden);
});

test('the address of a voice message isn’t told: it opens the message', () => {
  // The key is URL-encoded here and so differs from the keys held. Everything after `audioFile/`
  // up to the next space is replaced, whatever it contains, and the status stays readable.
  services.reports.trackError('Cannot play https://app.example/api/v1/audioFile/7/a1/f1/key%2Fof-7/voice.mp3 (404)');
  expect(reported()[0]).toContain('Cannot play https://app.example/api/v1/audioFile/*** (404)');
});

// The third value is the text that the report must contain, or undefined if nothing may be
// reported. Without an error object the stack is empty, which leaves two spaces before the next
// dash.
test.each<[string, Event, string | undefined]>([
  [
    'an error without an object',
    new ErrorEvent('error', { message: 'Script error', lineno: 3, colno: 5 }),
    'Message: Script error - URL: N/A - Line: 3 - Column: 5 - Error stack:  - Browser',
  ],
  ['a rejection', Object.assign(new Event('unhandledrejection'), { reason: 'late' }), 'Message: late - Error stack:'],
  ['a size that is told late', new ErrorEvent('error', { message: 'ResizeObserver loop limit exceeded' }), undefined],
  ['a rejection without a reason', new Event('unhandledrejection'), undefined],
])('%s that nobody caught', (_kind, event, text) => {
  dispatchEvent(event);
  if (text) expect(reported()[0]).toContain(text);
  else expect(reported()).toEqual([]);
});

test('an event without a category belongs to the current module', () => {
  // The empty category is replaced by `currentModuleName`, and the action loses its leading "#".
  services.reports.trackEvent('', '#view-thread', 'VIEW');
  expect(ga).toHaveBeenCalledWith('send', 'event', 'messages', 'view-thread', 'VIEW', undefined);
});
