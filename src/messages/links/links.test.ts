// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { texts } from '../../localization';
import { fakeServices } from '../../shell/fake-services';
import { operations } from '../../shell/requests/operations';
import { RequestError } from '../../shell/requests/request-error';
import { stored } from '../../shell/storage/keys';
import { CaseRequest, casePath } from './case-request';
import { takeDoctorCookies } from './doctor-cookies';
import { DoctorLinks } from './doctor-links';
import { updateIsolation } from './isolation';
import { PartnerAccounts } from './partner-accounts';

// The test environment doesn't load the doctor's script and style sheet. This setting treats that as a success.
const { happyDOM } = globalThis as unknown as {
  happyDOM: { settings: { handleDisabledFileLoadingAsSuccess: boolean } };
};
happyDOM.settings.handleDisabledFileLoadingAsSuccess = true;

/**
 * The fakes below write to `log` in the order of the calls, and tests compare it as a whole, so an
 * additional or missing call fails too. The other variables steer the fakes, which read them when
 * they are called. A test can therefore change them after `services` was built.
 */
let log: string[];
let found: { doctor?: object; previewShareId?: string };
let failure: RequestError | undefined;
let hasKey: boolean;
let agrees: boolean;
const note = (text: string) => async () => void log.push(text);
/**
 * `never` fits whatever type a fake method has to return, so the same helper serves different
 * requests.
 */
const answer = async <Value>(value: Value) => {
  if (failure) throw failure;
  return value as never;
};

const services = fakeServices({
  dialogs: {
    showConfirm: async () => {
      log.push('question');
      return agrees;
    },
    showMessage: async (text) => void log.push(String(text)),
  },
  doctorService: { readDoctorViewInfoByCode: (code) => answer({ ...found, code }) },
  doctorsBindingService: { showFoundVerifiedDoctor: () => void log.push('doctor') },
  loadingTool: { showLoading() {}, hideLoading() {} },
  messageController: {
    navigateToNewMessage: note('new message'),
    openThreadSubView: (name) => void log.push(name),
    openThreadView: async (id) => void log.push(`thread ${id}`),
    refreshThreadView: note('refresh'),
  },
  moduleService: { getModuleByName: () => undefined },
  profileService: {
    // The patient already has one linked site. The rows with `known.example` in the last test
    // depend on it.
    profile: async () => ({ ordavio: [{ site: 'known.example' }] }) as never,
    // Logs the last entry, so "linked new.example" also shows that the new account was added
    // behind the existing one.
    updateProfileObject: ({ ordavio }) => void log.push(`linked ${ordavio?.at(-1)?.site}`),
  },
  reports: { trackError: () => void log.push('report') },
  requests: {
    // This id differs from the `s1` of the doctor lookup, so the log tells which of the two opened
    // the conversation.
    getJSON: () => answer({ _id: 'apt' }),
    // Sends the body back as the reply. The path is logged before the error is thrown, so a
    // refused request still appears in `log`.
    postJSON: async (path: string, body: object) => {
      log.push(path);
      if (typeof body === 'string') throw new RequestError('unreadable', 400);
      return body as never;
    },
  },
  site: { root: 'https://app.example' },
  user: { getUserPrivateKey: () => (hasKey ? 'key' : undefined) },
  viewService: { getViewById: () => undefined },
});

beforeEach(() => {
  [log, found, failure, hasKey, agrees] = [[], { doctor: {} }, undefined, true, true];
  document.head.innerHTML = '';
  document.body.innerHTML = '';
  sessionStorage.clear();
  localStorage.clear();
  // `open` doesn't wait for `offer`, but the stub logs during the call itself, so "offer" is in
  // the log by the time `open` resolves.
  vi.spyOn(PartnerAccounts.prototype, 'offer').mockImplementation(note('offer'));
});

const appointment = { appointment_id: '7', subView: 'welcome_screen' };
/**
 * `DoctorLinks` reports both errors but treats them differently: a 404 ends quietly or becomes a
 * text about the missing doctor, while status 0 is thrown on unchanged.
 */
const missing = new RequestError('gone', 404);
const offline = new RequestError('offline', 0);

// The columns are the token, the link's parameters, the result of the doctor lookup, the error of
// the requests, the expected log and the expected rejection. If a link has both a code and an
// appointment, the appointment decides: "x/weber" with id 7 logs "thread apt" and not "doctor".
test.each<[string, Record<string, string>, typeof found, RequestError | undefined, string[], string?]>([
  ['x/weber', {}, { doctor: {} }, undefined, ['doctor', 'offer']],
  ['x/weber', {}, { doctor: {}, previewShareId: 's1' }, undefined, ['thread s1', 'offer']],
  ['x/weber', {}, {}, undefined, ['offer']],
  ['x/weber', appointment, {}, undefined, ['thread apt', 'refresh', 'welcome_screen', 'offer']],
  ['', { appointment_id: '7' }, {}, undefined, ['thread apt', 'offer']],
  ['', { appointment_id: '7' }, {}, missing, ['report', 'offer']],
  ['', { appointment_id: '7' }, {}, offline, ['report'], 'offline'],
  ['x/weber', {}, {}, missing, ['report'], 'specialistNotFound'],
  ['', {}, {}, undefined, []],
])('the link "%s" with %o, which finds %o', async (token, params, there, error, expected, rejection) => {
  [found, failure] = [there, error];
  const opening = new DoctorLinks(services).open(token, { path: '', params });
  // A rejection named after a text must be that text. Otherwise the request's own error has to
  // come through as the same object.
  if (rejection) await expect(opening).rejects.toBe(texts[rejection as 'specialistNotFound'] ?? error);
  else await opening;
  expect(log).toEqual(expected);
  // The script is expected even in rows where the request fails, because it is added before the
  // request. "weber" appears in upper case in its address.
  expect(document.querySelector('script')?.src ?? '').toMatch(
    token ? /^https:\/\/app.example\/custom-asset\/WEBER\/main\// : /^$/,
  );
});

test('a doctor’s files come from the site’s own folder, whatever the code is', async () => {
  const links = new DoctorLinks(services);
  // The first two codes both decode to "..", so no script is added for them. The third becomes
  // `a/../b"><script>`, and encoding it again keeps it within one folder name.
  for (const code of ['..', '%2E%2E', 'a%2F..%2Fb"><script>']) await links.open(`x/${code}`);
  // The path starts with a slash, so index 0 is empty, 1 is `custom-asset` and 2 is the doctor's
  // folder.
  const sources = [...document.querySelectorAll('script')].map(({ src }) => new URL(src).pathname.split('/')[2]);
  expect(sources).toEqual(['A%2F..%2FB%22%3E%3CSCRIPT%3E']);
});

test('the site’s cookies are one link, once', () => {
  // biome-ignore lint/suspicious/noDocumentCookie: as the site does
  for (const cookie of ['viewDoctorCode=WEBER', 'viewAppointmentId=a%2F7']) document.cookie = `${cookie}; path=/`;
  // The calls run from left to right, and the first one removes the cookies. The cookie `subView`
  // was never set, which gives an empty text.
  expect([takeDoctorCookies(), takeDoctorCookies()]).toEqual([
    { token: 'web/WEBER', link: { path: '', params: { appointment_id: 'a/7', subView: '' } } },
    undefined,
  ]);
});

test('the directory is read again only when the patient comes into another clinic, or out of one', () => {
  stored.vemo.write({ id: 'u1', dates: {} });
  const clinic = { assets: { isIsolated: true, groupCode: 'HEART' }, doctorId: 'd1' };
  const other = { ...clinic, doctorId: 'd2' };
  const open = { doctorId: 'd3' };
  // Each call compares with what the one before it has stored. The second `clinic` changes
  // nothing, `other` has the same group code but another doctor's id, and the first `open` after
  // it leaves the clinic.
  expect([open, clinic, clinic, other, open, open].map(updateIsolation)).toEqual([
    false,
    true,
    false,
    true,
    true,
    false,
  ]);
  expect(stored.customGroupCode.read()).toBeUndefined();
});

test.each([
  ['campaign/skin-check', 'campaign/skin-check'],
  ['clinic_7/Haut & Allergie?/ü', 'clinic_7/Haut%20%26%20Allergie%3F/%C3%BC'],
])('a link sends its case to "%s"', (operation, path) => expect(casePath(operation)).toBe(path));

test('no link sends anything to an operation that has another use', () => {
  // An operation that `casePath` lets through stays in the filtered list, so a failure names it.
  expect(operations.filter((operation) => casePath(operation))).toEqual([]);
});

// The rows fail at different checks: "removePersonalData/" because its first segment is an
// operation of the application, "/removePersonalData" because its first segment is empty, and
// "campaign/%2e%2e/removePersonalData" because of the percent signs in a later segment.
test.each([
  'removePersonalData',
  'removeProtocol/healthy-back',
  'store-privatekey-new',
  'user-securitykey',
  'RemovePersonalData',
  'removePersonalData/',
  '/removePersonalData',
  '/api/v1/removePersonalData',
  '//evil.example/campaign',
  'https://evil.example/campaign',
  'removePersonalData?campaign',
  'removePersonalData#campaign',
  'removePersonalData;campaign',
  'removePersonalData.',
  '%72emovePersonalData',
  'campaign/../removePersonalData',
  'campaign/%2e%2e/removePersonalData',
  'campaign/%2E%2E%2FremovePersonalData',
  'campaign\\..\\removePersonalData',
  './campaign',
  '..',
  '',
])('a link that names "%s" sends nothing', async (operation) => {
  texts.linkCannotBeOpened = 'no link';
  // The fake services are empty, so any call would fail with another error. The expected error therefore shows that
  // nothing was sent.
  await expect(new CaseRequest(fakeServices({})).start(operation)).rejects.toBe('no link');
});

test.each([
  ['is over', 404, 'no link'],
  ['can’t be reached', 502, 'try again'],
])('the case of a campaign that %s', async (_, status, text) => {
  texts.linkCannotBeOpened = 'no link';
  // Without family members and with the flag set, `start` sends the case at once and opens no
  // screen for input. The equal depths mean that there are no steps to go back.
  const withoutSteps = fakeServices({
    ...services,
    loadingTool: { guardSlowSave: (work) => work },
    messageController: { messageService: {} } as object,
    profileService: { hasFamilyMembers: async () => false },
    requests: { postJSON: () => Promise.reject(new RequestError('try again', status)) },
    sectionService: { getDepth: () => 0 },
    server: { share: { getAll: async () => [] } } as object,
    shareService: { getKnownShares: async () => [] },
    user: { id: 'martha', getFeatureFlag: async () => true },
    viewService: { getCurrentViewModel: () => undefined },
  });
  // This resolves although the request is rejected, since the error ends in a message to the
  // patient. That message is the only entry in the log.
  await new CaseRequest(withoutSteps).start('campaign/skin-check');
  expect(log).toEqual([text]);
});

/**
 * Encodes an account the way a link carries it: JSON, then Base64, then percent-encoding, because
 * Base64 can contain "+", "/" and "=".
 */
const parameter = (account: object) => encodeURIComponent(btoa(JSON.stringify(account)));

// An empty state means that the patient has a key and agrees. The question follows the check, and
// the answer leads to linking or dismissing. Without a key the patient isn't asked.
test.each<[string, object, string[]]>([
  ['new.example', {}, ['checkOrdavioApp', 'question', 'linkOrdavio', 'linked new.example', 'accountsHaveBeenLinked']],
  ['new.example', { agrees: false }, ['checkOrdavioApp', 'question', 'dismissOrdavio']],
  ['new.example', { hasKey: false }, ['checkOrdavioApp']],
  ['known.example', {}, []],
  ['known.example', { isStored: true }, ['dismissOrdavio']],
  ['nobody can read', { isBroken: true }, ['checkOrdavioApp']],
])(
  'an account of %s may be linked: %o',
  async (site, state: { agrees?: boolean; hasKey?: boolean; isBroken?: boolean; isStored?: boolean }, expected) => {
    // Brings back the real `offer`, which `beforeEach` has replaced with a stub.
    vi.restoreAllMocks();
    vi.useFakeTimers();
    texts.accountsHaveBeenLinked = 'accountsHaveBeenLinked';
    ({ agrees = true, hasKey = true } = state);
    if (state.isStored) stored.ordavioLinkData.write({ site });
    const offering = new PartnerAccounts(services).offer(state.isBroken ? site : parameter({ site }));
    // The timers have to run before `offering` is awaited: under fake timers, a delay inside
    // `offer` would otherwise never end.
    await vi.runAllTimersAsync();
    await offering;
    vi.useRealTimers();
    expect(log).toEqual(expected);
  },
);
