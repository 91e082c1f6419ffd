// @vitest-environment happy-dom
// @vitest-environment-options {"url": "https://localhost/index.html"}
import { beforeEach, expect, test, vi } from 'vitest';
import { completeConfiguration, config } from '../../config';
import { Launcher } from './launcher';

/** Stands for a reply that never arrives. The fake `fetch` below recognises this object. */
const silence = { body: '' };

interface Given {
  stored?: Record<string, string>;
  /** replies of the service, one for each request; undefined means that there is no connection */
  replies?: (object | undefined)[];
  languages?: string[];
  isDeviceReady?: boolean;
  keysFail?: boolean;
}

const ACCOUNT = { vemoIsSocialUser: 'true', sessionCookie: 's1' };
const reply = (userData: object, options?: ResponseInit) => ({ body: JSON.stringify(userData), options });
/** Creates a reply that breaks off in the middle, because the connection is lost. */
const halfReply = () => ({
  body: new ReadableStream({
    start(stream) {
      stream.enqueue(new TextEncoder().encode('{"id'));
      stream.error(new TypeError('network error'));
    },
  }),
});

/** Starts the application on a phone, and resolves with what it has shown and requested. */
async function launch({ stored = {}, replies = [], languages = [], isDeviceReady = true, keysFail }: Given) {
  for (const [key, text] of Object.entries(stored)) localStorage.setItem(key, text);
  const seen = { alerts: [] as string[], pages: [] as string[], requests: [] as [string, RequestInit][], keys: 0 };
  vi.stubGlobal('fetch', async (url: string, request: RequestInit) => {
    seen.requests.push([url, request]);
    const next = replies.shift() as { body: BodyInit; options?: ResponseInit } | undefined;
    if (!next) throw new TypeError('Failed to fetch');
    if (next === silence) await new Promise((_, reject) => request.signal!.addEventListener('abort', reject));
    return new Response(next.body, next.options);
  });
  const forever = new Promise<void>(() => {});
  const launcher = new Launcher({
    shell: {
      onReady: (handler) => void (isDeviceReady && handler()),
      onResume: () => {},
      openWindow: (address) => void seen.pages.push(address),
      getPreferredLanguages: async () => languages,
      alert: async (message) => {
        seen.alerts.push(message);
        // The launcher may show a new alert each time one is closed. The third alert therefore stays open, because the
        // test would otherwise never end.
        if (seen.alerts.length > 2) await forever;
      },
    },
    prepareKeys: async () => {
      seen.keys++;
      if (keysFail) throw new Error('no keys');
    },
    openPage: (file) => void seen.pages.push(file),
    logError: () => {},
  });
  await Promise.race([launcher.start(), new Promise((resolve) => setTimeout(resolve, 20))]);
  return seen;
}

beforeEach(() => {
  localStorage.clear();
  vi.spyOn(console, 'error').mockImplementation(() => {});
  completeConfiguration();
});

test.each([
  [['de-AT', 'en-US'], 'de'],
  [['fr'], 'en'],
  [['fr-FR', 'bg'], 'bg'],
  [['en-BG'], 'en'],
])('the first start on a phone in %s opens the sign-in page in "%s"', async (languages, language) => {
  const { pages, requests } = await launch({ languages });
  expect([pages, requests]).toEqual([[`login.${language}.html`], []]);
  expect([localStorage.vemoIsSocialUser, localStorage.language]).toEqual(['false', language]);
});

test('the first start waits for the phone to tell its languages', async () => {
  expect((await launch({ isDeviceReady: false })).pages).toEqual([]);
});

test('an account opens its home page in the language of the user', async () => {
  const userData = {
    id: '1',
    language: 'de',
    loginInfo: { deliveredPrivateKey: { privateKey: 'secret' }, email: 'a' },
  };
  const { pages, requests, keys } = await launch({
    stored: { ...ACCOUNT, language: 'bg' },
    replies: [reply(userData, { headers: { 'X-Vemora-Session': 's2' } })],
    isDeviceReady: false,
  });
  expect([pages, keys]).toEqual([['home.de.html'], 0]);
  const [url, { headers }] = requests[0]!;
  expect(url).toMatch(/^https:\/\/app\.vemora\.example\/user-data\?tzOffset=-?\d+$/);
  expect(headers).toMatchObject({ 'X-Vemora-Session': 's1', 'X-Vemora-Version': config.vemoraBuildVersion });
  expect([localStorage.sessionCookie, localStorage.language]).toEqual(['s2', 'de']);
  expect(JSON.parse(localStorage.vemo)).toEqual({ id: '1', language: 'de', loginInfo: { email: 'a' } });
});

test.each([
  [false, 'home.en.html'],
  [true, 'login.en.html'],
])('an anonymous user signs in with the stored record; keys missing: %s', async (keysFail, page) => {
  const vemoCurrentUser = '{"id": "7", "pass": "a/b?c"}';
  const { pages, requests, keys } = await launch({
    stored: { vemoCurrentUser },
    replies: [reply({ id: '7', user: { id: '7', pass: 'new' } })],
    keysFail,
  });
  expect([pages, keys]).toEqual([[page], 1]);
  expect(requests[0]![0]).toContain('/user-data-mobile/{"id": "7", "pass": "a%2Fb%3Fc"}?tzOffset=');
  expect(requests[0]![1].headers).toMatchObject({ 'X-Vemora-Authenticate': 'true' });
  expect(localStorage.vemoCurrentUser).toBe('{"id":"7","pass":"new"}');
});

test.each<[string, Given, Partial<Awaited<ReturnType<typeof launch>>>]>([
  ['offline with data', { stored: { vemo: '{"id":"1","language":"bg"}' } }, { pages: ['home.bg.html'], alerts: [] }],
  ['half a reply', { stored: { vemo: '{"id":"1"}' }, replies: [halfReply()] }, { pages: ['home.en.html'] }],
  [
    'offline without data, then online',
    { replies: [undefined, reply({ id: '1' })] },
    { pages: ['home.en.html'], alerts: [expect.stringMatching(/problem connecting/)] },
  ],
  [
    'offline with broken data',
    { stored: { vemo: '{"id' }, replies: [undefined, reply({})] },
    { pages: ['home.en.html'] },
  ],
  ['a server error', { replies: [reply({}, { status: 500 })], isDeviceReady: false }, { pages: ['login.en.html'] }],
  ['a reply that is no JSON', { replies: [{ body: '<html>' }] }, { pages: ['login.en.html'] }],
  ['a language without pages', { replies: [reply({ language: 'es' })] }, { pages: ['home.en.html'] }],
  ['this version', { replies: [reply({ version: '3.0', requiresUpdate: true })] }, { pages: ['home.en.html'] }],
  ['a newer version', { replies: [reply({ version: '4', requiresUpdate: false })] }, { pages: ['home.en.html'] }],
])('%s', async (_case, { stored, ...given }, expected) => {
  expect(await launch({ stored: { ...ACCOUNT, ...stored }, ...given })).toMatchObject(expected);
});

test('a service that never answers counts as no connection after ten seconds', async () => {
  vi.useFakeTimers();
  const launched = launch({ stored: { ...ACCOUNT, vemo: '{"id":"1","language":"bg"}' }, replies: [silence] });
  await vi.advanceTimersByTimeAsync(9_000);
  const { pages } = await launched;
  expect(pages).toEqual([]);
  await vi.advanceTimersByTimeAsync(1_000);
  vi.useRealTimers();
  expect(pages).toEqual(['home.bg.html']);
  expect(localStorage.isUserDataOld).toBe('true');
});

test('a required update leads to the store again and again', async () => {
  const { alerts, pages } = await launch({
    stored: ACCOUNT,
    replies: [reply({ version: '4', requiresUpdate: true })],
  });
  expect(alerts).toHaveLength(3);
  expect(pages).toEqual([config.vemoraProducer, config.vemoraProducer]);
});

test('broken stored values count as missing', async () => {
  const { pages, requests } = await launch({ stored: { vemoIsSocialUser: 'tr', vemoCurrentUser: '{"id' } });
  expect([pages, requests]).toEqual([['login.en.html'], []]);
});

test('a full storage does not keep the user out', async () => {
  vi.stubGlobal('reportError', () => {});
  for (const [key, text] of Object.entries(ACCOUNT)) localStorage.setItem(key, text);
  const full = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError');
  });
  const { pages } = await launch({ replies: [reply({ id: '1', language: 'de' })] });
  full.mockRestore();
  expect(pages).toEqual(['home.de.html']);
});
