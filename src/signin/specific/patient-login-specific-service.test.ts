/*
 * Checks where `PatientLoginSpecificService` sends a person after the sign-in, and which code it
 * takes from a link. The fakes for the redirect home, for `navigate` and for `open` all write to
 * the mock `opened`. Comparing its whole list of calls therefore shows the order of the moves and
 * that there are no extra ones.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { pageValues, type SignInPageValues } from '../page-values';
import { SignInServer } from '../server/sign-in-server';
import { fakeSignInServices } from '../services';
import { openTestPage } from '../test-page';
import type { Arrival } from '../user-data';
import { PatientLoginSpecificService } from './patient-login-specific-service';

const HOME = 'the home page';
const opened = vi.fn<(where: string) => void>();
const loadProfileData = vi.fn();
/**
 * `open` returns this one object for any view. The service puts `goOn` on it, and a test calls
 * that in place of a person who has finished the form.
 */
const form: { goOn?: () => Promise<void> } = {};

/**
 * Without an argument there is no family invitation; otherwise `invited` is the data that the
 * family has filled in.
 */
const service = (invited?: object) =>
  new PatientLoginSpecificService(
    fakeSignInServices({
      accountViews: {
        createEssentialsView: () => ({ loadPatientGenders: async () => {}, loadProfileData }),
      },
      app: { showLoading: () => {}, hideLoading: () => {} },
      handOver: { redirectToHome: async () => opened(HOME) },
      nativeShell: { isPresent: false },
      navigation: {
        navigate: ({ view }) => opened(view as string),
        open: async (id) => {
          opened(id);
          return form;
        },
      },
      reports: { trackError: () => {} },
      server: new SignInServer(),
      signUp: { current: {} as never },
      visitor: {
        getFeatureFlag: () => undefined,
        getFamilyInvitationData: () => (invited ? { code: 'c', precreationData: invited } : null),
      },
    }),
  );

beforeEach(() => {
  vi.clearAllMocks();
  // An empty list answers every request, in a new `Response` each time because a body can be read
  // only once.
  vi.stubGlobal('fetch', async () => new Response('[]'));
});
afterEach(() => vi.unstubAllGlobals());

const requiredForm = { beforeLoginForm: { id: '1', type: 'beforeLogin', isRequired: true } } as const;
/**
 * Has the same id and type as the required form. An entry with no answers in it is enough for the
 * form to count as filled in.
 */
const answered = { loginForms: [{ id: '1', type: 'beforeLogin', answers: [] }] } as Partial<SignInPageValues>;
const known: Arrival = { id: '7' };
const fresh: Arrival = { id: '7', isNewUser: true };
/**
 * Has no id, unlike `fresh`. This is what makes `?skipEssentials=true` ineffective in the table
 * below.
 */
const unregistered: Arrival = { isNewUser: true };
const incompatible: Arrival = { id: '7', loginInfo: { profileData: { isOrdavioCompatible: false } } };

// Each row gives a label, the user, the query of the page, the globals to set and the expected
// place. `?skipEssentials` without a value skips nothing; only `=true` leads a new patient home. A
// required form concerns new patients only, and comes before the essentials.
test.each<[string, Arrival, string, object, string]>([
  ['a patient', known, '', {}, HOME],
  ['a new patient', fresh, '', {}, '#essentials'],
  ['a new patient whose link says so', fresh, '?skipEssentials=true', {}, HOME],
  ['a new patient whose link says no more', fresh, '?skipEssentials', {}, '#essentials'],
  ['somebody without an account', unregistered, '?skipEssentials=true', {}, '#essentials'],
  ['a new patient with a form to fill in', fresh, '', requiredForm, '#before-login-form'],
  ['a new patient who has filled it in', fresh, '', { ...requiredForm, ...answered }, '#essentials'],
  ['a patient, whatever the form', known, '', requiredForm, HOME],
  ['a patient whose profile lacks something', incompatible, '', {}, HOME],
  ['the same in an edition that asks for it', incompatible, '', { isWhiteLabel: true }, '#essentials'],
])('%s goes to the right place', async (_who, userData, query, values, where) => {
  openTestPage(`https://app.example/m-login/${query}`);
  // The globals of a row are set after the page is opened, and removed again after each test.
  for (const [name, value] of Object.entries(values)) vi.stubGlobal(name, value);
  await service().navigateToMain(userData);
  expect(opened.mock.calls).toEqual([[where]]);
});

test('a new patient goes on when the form is filled in, and is counted once', async () => {
  openTestPage();
  const dataLayer: object[] = [];
  vi.stubGlobal('dataLayer', dataLayer);
  vi.stubGlobal('beforeLoginForm', requiredForm.beforeLoginForm);
  await service().navigateToMain(fresh);
  // The answers appear between the two steps, so `goOn` finds the form filled in and moves on to
  // the essentials.
  vi.stubGlobal('loginForms', answered.loginForms);
  await form.goOn!();
  expect(opened.mock.calls).toEqual([['#before-login-form'], ['#essentials']]);
  // One event for the two moves: going on after the form doesn't count the registration again.
  expect(dataLayer).toEqual([{ event: 'registration_success', user_type: 'Patient' }]);
});

test('what the family has filled in comes before what the provider tells', async () => {
  openTestPage();
  await service({ firstName: 'Ann' }).navigateToMain({ ...fresh, loginInfo: { profileData: { firstName: 'A.' } } });
  // The provider's `A.` is not passed on at all: the single call gets only the family's data.
  expect(loadProfileData).toHaveBeenCalledExactlyOnceWith({ firstName: 'Ann' }, true, true);
});

// The code is the third part of the path, after the language, and what follows is ignored.
// `/confirm/abc` has just two parts and so brings no code.
test.each([
  ['/confirm/bg/abc/rest', 'abc'],
  ['/confirm/abc', undefined],
])('the link %s brings the code %s', (path, code) => {
  openTestPage();
  // Starts without a code, so the value checked below can come only from this link.
  vi.stubGlobal('loginConfirmationCode', undefined);
  service().onUniversalLink({ path, params: {} });
  expect(pageValues.loginConfirmationCode).toBe(code);
});
