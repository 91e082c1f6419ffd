// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { config } from '../../config';
import { fakeServices } from '../../shell/fake-services';
import { RequestError } from '../../shell/requests/request-error';
import { stored } from '../../shell/storage/keys';
import { OrdavioHelper } from './ordavio-helper';

beforeEach(() => {
  config.ordavioOrigin = 'https://partner.example';
  localStorage.clear();
  // The "ü" is one byte in Latin-1 but two in UTF-8, so the comparisons with WHO fail if the
  // address is encoded in anything but UTF-8.
  stored.registrationEmail.write('jürgen@example.com');
});

/**
 * Builds a helper whose fakes all write to one log, in the order of the calls. The single reply of
 * postJSON serves both requests: openOrdavioUrl reads `vemora` from it, and openOrdavioPage reads
 * `ordavioUrl`.
 */
function open(isNativeShell = false) {
  const postJSON = vi.fn(async (): Promise<unknown> => ({ vemora: 'once', ordavioUrl: 'https://partner.example/p' }));
  const log: string[] = [];
  const services = fakeServices({
    app: { showLoading() {}, hideLoading() {} },
    dialogs: { showMessage: async (error) => void log.push(`message ${(error as Error).message}`) },
    links: {
      openPrivateLink: (address) => void log.push(address),
      openWrittenLink: (address) => void log.push(`without a key ${address}`),
    },
    page: { isNativeShell, openPage: (address) => void log.push(address) },
    requests: { postJSON: postJSON as never },
    site: { root: 'https://app.example' },
    user: { getUserPrivateKey: () => 'a+b/c=' },
  });
  return { helper: new OrdavioHelper(services), log, postJSON };
}

/**
 * The key and the mail address stand unescaped in the decoded parameter, unlike the path, the URL
 * and the session, which are percent-encoded.
 */
const WHO = 'privateKey=a+b/c=&mail=jürgen@example.com';

/**
 * Decodes the parameter and appends what follows it unchanged. An address of another form doesn't
 * match, so the destructuring throws and the test fails.
 */
function read(address: string) {
  const [, param = '', rest] = /^https:\/\/app\.example\/ordavio-redirect\?param=([A-Za-z0-9+/]+=*)(.*)$/.exec(
    address,
  )!;
  // atob returns one character per byte, so the bytes must be collected before they can be decoded
  // as UTF-8.
  const bytes = Uint8Array.from(atob(param), (letter) => letter.charCodeAt(0));
  return new TextDecoder().decode(bytes) + rest;
}

test('an address says who comes and where to, in a fixed order', () => {
  const { helper, log } = open();
  helper.openOrdavioUrl('https://partner.example/x?y=1');
  // The log holds the address from openOrdavioUrl. Outside the phone shell it is opened
  // synchronously, so the test needn't wait.
  expect(
    [helper.getRedirectUrl('', 'bg'), helper.getRedirectUrlWithPath('/patient', 'bg', true), ...log].map(read),
  ).toEqual([
    `${WHO}&page=&country=bg`,
    `${WHO}&embed=1&page=&country=bg&ordavioPath=%2Fpatient`,
    `${WHO}&ordavioUrl=https%3A%2F%2Fpartner.example%2Fx%3Fy%3D1`,
  ]);
});

test('on a phone the session comes along', () => {
  stored.sessionCookie.write('s/1');
  // The session follows the encoded parameter as a separate one. The next line has the same cookie
  // stored, but leaves it out because the page isn't in the phone shell.
  expect(read(open(true).helper.getRedirectUrl('p'))).toBe(`${WHO}&page=p&country=&x-vemora-session=s%2F1`);
  expect(read(open().helper.getRedirectUrl('p'))).toBe(`${WHO}&page=p&country=`);
});

// Waits for each log entry before the next call, because the requests are asynchronous. When the
// request fails, a known URL still opens without a key, but a page name gives no address to open,
// so a message appears instead.
test('the browser of a phone never gets the patient’s own key', async () => {
  const { helper, log, postJSON } = open(true);
  helper.openOrdavioUrl('https://partner.example/x');
  await vi.waitFor(() => expect(log).toHaveLength(1));
  helper.openOrdavioPage('patient', 'bg');
  await vi.waitFor(() => expect(log).toHaveLength(2));
  postJSON.mockRejectedValue(new RequestError('offline', 0));
  helper.openOrdavioUrl('https://partner.example/x');
  await vi.waitFor(() => expect(log).toHaveLength(3));
  helper.openOrdavioPage('patient');
  await vi.waitFor(() => expect(log).toHaveLength(4));
  expect(log).toEqual([
    'https://partner.example/x?vemora=once',
    'https://partner.example/p',
    'https://partner.example/x',
    'message offline',
  ]);
});

// An address counts as the partner's if its origin equals ordavioOrigin, port included, or if it
// uses https and its host is the main site or a subdomain. For example, text before an "@" is a
// user name and not the host, and ":444" makes another origin.
test.each([true, false])('only the partner’s own pages learn who comes: on a phone %s', async (isNativeShell) => {
  const partners = ['https://partner.example/a', 'https://ordavio.example/a', 'https://bg.ordavio.example/a'];
  const others = [
    'https://evil.example/dr-weber',
    'https://partner.example.evil.example/a',
    'https://partner.example@evil.example/a',
    'https://evil.example/?https://partner.example/',
    'https://evilordavio.example/a',
    'http://ordavio.example/a',
    'https://partner.example:444/a',
    'javascript:alert(1)',
  ];
  // Each address gets a new helper with an empty log, so the first entry belongs to it.
  const opened = async (url: string) => {
    const { helper, log } = open(isNativeShell);
    helper.openOrdavioUrl(url);
    await vi.waitFor(() => expect(log).toHaveLength(1));
    return log[0]!;
  };
  // Given a string, toMatch looks for it literally as a part of the address, so the "?" has no
  // special meaning.
  for (const url of partners) expect(await opened(url)).toMatch(isNativeShell ? `${url}?vemora=once` : 'param=');
  for (const url of others) expect(await opened(url)).toBe(`without a key ${url}`);
});
