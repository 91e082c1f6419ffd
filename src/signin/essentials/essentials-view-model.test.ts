/*
 * Exercises the sign-in form for personal data from its opening to the last redirect, with mocked
 * services and page settings stubbed as globals. A test opens a form through one helper, changes
 * fields directly, calls `next()` and then looks at the visible problems, the data handed to the
 * sign-up, the requests or the redirect. New people without an account end in `signUpUser`,
 * whereas people with an account end in a PUT request. The mocks are shared by the tests, so they
 * are reset, and the globals removed, around each one.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { shippedConfiguration } from '../../config';
import { texts } from '../../localization';
import english from '../../localization/texts/signin/en';
import { ViewModel } from '../../toolkit';
import { readChosenDay } from '../../widgets/dates/chosen-day';
import type { EssentialsConfig, SignInPageValues } from '../page-values';
import { SignInServer } from '../server/sign-in-server';
import { fakeSignInServices } from '../services';
import { ServerTextError } from '../sign-in-error';
import { openTestPage } from '../test-page';
import type { ProfileData } from '../user-data';
import { EssentialsViewModel } from './essentials-view-model';

const navigate = vi.fn();
const redirectToHome = vi.fn();
const setEssentials = vi.fn<(data: Partial<ProfileData>) => void>();
const showError = vi.fn();
const signUpUser = vi.fn<() => Promise<undefined>>();
const fetched = vi.fn<typeof fetch>();

/**
 * Later steps need just a `done` event, so an empty view model is enough. The one instance
 * outlives a single test and keeps the listeners bound to it, because resetting mocks doesn't
 * touch it.
 */
class DoctorsForm extends ViewModel<{ done: object }> {}
const doctorsForm = new DoctorsForm();

/**
 * Spreads the shipped settings first, so that a test changes only the settings it names and the
 * rest stay as shipped.
 */
const features = (settings: object) => ({ featuresConfig: { ...shippedConfiguration.featuresConfig, ...settings } });
/**
 * Dotted paths stay flat keys: `required('fullName.middleName')` gives `{ 'fullName.middleName': {
 * required: true } }`. `isFieldRequired` looks the rule up by that whole string.
 */
const required = (...paths: string[]): EssentialsConfig =>
  Object.fromEntries(paths.map((path) => [path, { required: true }]));
/**
 * The value is the number 2, while the profile further down has the text "2". The form must take
 * over the value of the list.
 */
const genders = [
  { text: 'Not set', value: '' },
  { text: 'Female', value: 2 },
];

interface Page extends Partial<SignInPageValues> {
  featuresConfig?: object;
  featureFlags?: Record<string, unknown>;
}

/** Opens the form for a new patient who has accepted the terms. */
async function openForm(
  page: Page = {},
  profile: ProfileData = {},
  isNewUser = true,
  provider = 'amazon',
): Promise<EssentialsViewModel> {
  // Globals must be set before the form is constructed, because `timezoneVisible` reads the
  // configuration while the fields are initialized. `page` is spread last, so that a test can
  // replace the genders, even with undefined.
  for (const [name, value] of Object.entries({ patientGendersLoader: Promise.resolve(genders), ...page }))
    vi.stubGlobal(name, value);
  const form = new EssentialsViewModel(
    fakeSignInServices({
      app: { showLoading: () => {}, hideLoading: () => {} },
      handOver: { redirectToHome },
      messages: { showError },
      navigation: { navigate, open: async () => doctorsForm },
      page: { isNativeShell: false },
      privateKeys: { read: () => ({ privateKey: 'key' }) as never },
      server: new SignInServer(),
      signUp: {
        current: {
          getEmail: () => 'ann@example.com',
          // Nothing was entered earlier, so the profile passed to `openForm` isn't overridden when
          // a new person's form is filled.
          getEssentials: () => ({}),
          getProvider: () => provider,
          // Returned even if no document needs signing. This lets a test notice a signature that
          // is sent without need.
          getSignatureData: () => ({ signature: 'Ann Lind' }),
          setEssentials,
          signUpUser,
          updateAcceptedTermsList: () => {},
        } as never,
      },
      terms: { markTermsAccepted: () => {} },
      visitor: { getFamilyInvitationData: () => null, getFeatureFlag: (name) => page.featureFlags?.[name] },
    }),
  );
  // Must come before `loadProfileData`, which compares the person's sex with the loaded genders.
  // With an empty list, "2" would stay a text instead of becoming 2.
  await form.loadPatientGenders();
  form.loadProfileData(profile, isNewUser);
  // Counts only while the form has no consents. Once there are some, `hasAgreed` looks at them and
  // ignores this flag.
  form.isTermsAccepted = true;
  return form;
}

/** Returns the visible error messages by the name of their field. */
const problemsOf = (form: EssentialsViewModel) => Object.fromEntries(form.problems.map((p) => [p.field, p.text]));
/**
 * Months count from 1 here, and 0 means that a part wasn't chosen: `day(0, 0, 1984)` is a year
 * alone.
 */
const day = (date: number, month: number, year: number) => readChosenDay({ day: date, month, year });

beforeEach(() => {
  // Removes implementations as well as recorded calls, so the default answer of `fetched` has to
  // be set again after it.
  vi.resetAllMocks();
  openTestPage();
  Object.assign(texts, english);
  // Creates a new response for each request, because a body can be read only once. The empty
  // object reports no error, so validation passes by default.
  fetched.mockImplementation(async () => new Response('{}'));
  vi.stubGlobal('fetch', fetched);
});
afterEach(() => {
  vi.useRealTimers();
  // Removes the page's settings, which would otherwise still hold in the next test.
  vi.unstubAllGlobals();
});

/**
 * Rules for required fields take effect only together with this flag. The last row of the table
 * below has a rule without it and expects no message.
 */
const partner = { isOrdavioLogin: true };
const asking = (...paths: string[]): Page => ({ ...partner, patientEssentialsConfig: required(...paths) });
const birthday = (birthDate: EssentialsViewModel['birthDate']) => ({ birthDate });

// Each row has a label, the page's settings, the entries made after opening, and the expected
// messages by field. An empty last object means that the form is accepted.
test.each<[string, Page, Partial<EssentialsViewModel>, object]>([
  ['no terms', {}, { isTermsAccepted: false }, { hasAgreed: english.clientAlertAgreeTerms }],
  ['nothing but the terms', {}, {}, {}],
  ['a date', {}, birthday(day(29, 2, 1984)), {}],
  ['today', {}, birthday(day(10, 6, 2024)), {}],
  ['tomorrow', {}, birthday(day(11, 6, 2024)), { birthDate: english.clientFillPastBirthday }],
  ['31 April', {}, birthday(day(31, 4, 1984)), { birthDate: english.clientFillValidBirthday }],
  ['only a year', {}, birthday(day(0, 0, 1984)), { birthDate: english.clientFillValidBirthday }],
  ['no date where one is asked for', asking('birthDate'), {}, { birthDate: english.clientFillCompleteBirthday }],
  ['a blank name', asking('firstName'), { firstName: ' ' }, { firstName: english.clientFillFirstName }],
  ['no number', asking('patientPhone.phoneNumber'), {}, { phoneNumberText: english.clientFillPhone }],
  [
    'a number without a country',
    partner,
    { phoneNumberText: '881234567' },
    { selectedCodeOption: english.clientMfaEmptyCountryCode },
  ],
  ['a number', partner, { phoneNumberText: '881234567', selectedCodeOption: 'Bulgaria +359' }, {}],
  ['no gender', asking('sex'), {}, { sex: english.clientSelectSex }],
  ['no gender where the list could not be had', { ...asking('sex'), patientGendersLoader: undefined }, {}, {}],
  [
    'no middle name',
    { ...asking('fullName.middleName'), ...features({ profileMiddleNameEnabled: true }) },
    {},
    { middleName: english.clientFillMiddleName },
  ],
  [
    'somebody who has none',
    { ...asking('fullName.middleName'), ...features({ profileMiddleNameEnabled: true }) },
    { hasNoMiddleName: true },
    {},
  ],
  ['a rule of a field that only the service checks', asking('coreSharedProfile.city'), {}, {}],
  ['a rule where no configuration holds', { patientEssentialsConfig: required('firstName') }, {}, {}],
])('checks %s', async (_entry, page, entries, problems) => {
  // Only `Date` is faked, so real timers still run for awaited work. Month 5 is June, as `Date`
  // counts from 0, which makes `day(10, 6, 2024)` today and the 11th tomorrow.
  vi.useFakeTimers({ now: new Date(2024, 5, 10, 12), toFake: ['Date'] });
  const form = await openForm(page);
  // Comes after `openForm`, so that a row can take back the accepted terms.
  Object.assign(form, entries);
  await form.next();
  expect(problemsOf(form)).toEqual(problems);
  // A single problem must keep the account from being created; without problems there is exactly
  // one sign-up.
  expect(signUpUser).toHaveBeenCalledTimes(Object.keys(problems).length ? 0 : 1);
});

// The stored name is used only if the person is new and signed in with Apple. After another kind
// of sign-in it could belong to somebody else, and a known profile keeps its own name.
test.each([
  ['a new account of Apple', 'apple', true, 'Bo Berg'],
  ['a new account with a password', 'amazon', true, 'Ann Lind'],
  ['an account that is there already', 'apple', false, 'Ann Lind'],
])('the name that Apple told fills the form of %s: %#', async (_who, provider, isNewUser, name) => {
  localStorage.setItem('appleAccountData', '{"givenName":"Bo","familyName":"Berg"}');
  const form = await openForm({}, { firstName: 'Ann', lastName: 'Lind' }, isNewUser, provider);
  expect(`${form.firstName} ${form.lastName}`).toBe(name);
});

test('a problem is no longer said once the entry is another one', async () => {
  const form = await openForm(asking('firstName'));
  await form.next();
  expect(form.problemWith('firstName')).toBe(english.clientFillFirstName);
  // The problem stays in the list with the refused value "". `problemWith` hides it because the
  // field now holds "A".
  form.firstName = 'A';
  expect(form.problemWith('firstName')).toBe('');
});

describe('a new account', () => {
  test('is made of the plain form', async () => {
    const form = await openForm(features({ timezoneSupport: true }));
    // The spaces around the name test the trimming. The time zone is set explicitly, because the
    // form starts with that of the device, which differs between machines.
    Object.assign(form, { firstName: ' Ann ', lastName: 'Lind', sex: 2, patientTimezone: 'Europe/Sofia' });
    await form.next();
    expect(setEssentials.mock.lastCall).toEqual([
      {
        acceptedTermsList: [],
        firstName: 'Ann',
        lastName: 'Lind',
        birthDate: null,
        sex: 2,
        coreSharedProfile: { patientTimezone: 'Europe/Sofia' },
        customEssentials: {},
        shouldValidateEssentials: false,
      },
    ]);
    // Validation is skipped as `shouldValidateEssentials` is false, and the account is made by
    // `signUpUser` rather than by a request of the form.
    expect(fetched).not.toHaveBeenCalled();
    expect(localStorage.getItem('profileName')).toBe('Ann Lind');
    expect(redirectToHome).toHaveBeenCalledOnce();
  });

  test('takes the address of the sign-up along, and asks where a provider told none', async () => {
    const form = await openForm(partner);
    expect(form.emailVisible).toBe(false);
    await form.next();
    expect(setEssentials.mock.lastCall![0].personalEmail).toBe('ann@example.com');

    const nameless = await openForm(partner);
    // An address without a full domain is refused. `next()` then also reveals the hidden e-mail
    // field, since the person couldn't correct it otherwise.
    nameless.personalEmail = 'ann@facebook';
    await nameless.next();
    expect(nameless.emailVisible).toBe(true);
    expect(nameless.problemWith('personalEmail')).toBe(english.clientEnterValidEmail);
  });

  test('is asked for once, however often the button is pressed', async () => {
    const form = await openForm();
    form.firstName = 'Ann';
    signUpUser.mockRejectedValueOnce(new Error('lost'));
    // The second call finds `loading` already set by the first and returns at once.
    await Promise.all([form.next(), form.next()]);
    expect(signUpUser).toHaveBeenCalledOnce();
    expect(showError).toHaveBeenCalledWith(new Error('lost'));
    // After a failure the entries are kept and `loading` is false again, so the next press can
    // succeed.
    expect(form).toMatchObject({ firstName: 'Ann', loading: false });
    await form.next();
    expect(redirectToHome).toHaveBeenCalledOnce();
  });

  test('comes with every consent that the service asks for, as it wrote them', async () => {
    // Consents come as plain text or as an object. The form shows the text of either, but must
    // send back the original, including `key`.
    const termsConsents = ['My doctor may see my records.', { text: 'I am of age.', key: 'age' }];
    const terms = { title: 'Terms', name: 'terms', language: 'en', priority: 1 };
    const form = await openForm({ ...partner, termsConsents, termsData: [terms] });
    expect(form.consents.map(({ text }) => text)).toEqual(['My doctor may see my records.', 'I am of age.']);
    form.consents[0]!.isAccepted = true;
    await form.next();
    // One of two consents isn't enough, although `isTermsAccepted` is true since the form was
    // opened.
    expect(form.problemWith('hasAgreed')).toBe(english.clientAlertAgreeTerms);
    form.consents[1]!.isAccepted = true;
    await form.next();
    expect(setEssentials.mock.lastCall![0]).toMatchObject({ consents: termsConsents });
  });

  test('waits for the signature, and for a name to sign with', async () => {
    const terms = { title: 'Terms', name: 'terms', language: 'en', priority: 1, withSignature: true };
    const form = await openForm({ termsData: [terms] });
    await form.next();
    // No rule requires the name here. It is demanded because a document has to be signed, and the
    // signature must match the name.
    expect(form.problemWith('firstName')).toBe(english.clientFillFirstName);
    form.firstName = 'Ann';
    await form.next();
    expect(signUpUser).not.toHaveBeenCalled();
    const { viewModel } = navigate.mock.lastCall![0];
    expect(viewModel.fullName).toBe('Ann');
    // The listener puts its promise on the passed object, so that must be a real object. `trigger`
    // itself isn't awaited, hence the polling below.
    viewModel.trigger('done', {});
    await expect.poll(() => redirectToHome).toHaveBeenCalledOnce();
  });

  test('comes after the form of a doctor, also when the person went back from there', async () => {
    const form = await openForm({ afterEssentialsForm: { id: '1', type: 'afterEssentials' } });
    await form.next();
    form.firstName = 'Ann';
    // Submits a second time, as after going back. Two listeners now wait on the same doctor's
    // form, each with its own data.
    await form.next();
    expect(signUpUser).not.toHaveBeenCalled();
    // Both listeners are called, but the first holds outdated data and does nothing. Otherwise the
    // account would be requested twice, once without the name.
    doctorsForm.trigger('done', {});
    await expect.poll(() => redirectToHome).toHaveBeenCalled();
    expect(signUpUser).toHaveBeenCalledOnce();
    expect(setEssentials.mock.lastCall![0].firstName).toBe('Ann');
  });

  test('says where the person has heard of us', async () => {
    const patientSources = [{ name: 'A friend' }, { name: 'A site', showExtraField: true }];
    const form = await openForm({ ...partner, ...features({ patientSources }) });
    // Assigning the source isn't enough: `onSourceChange` derives the name to send and shows or
    // hides the extra field.
    const choose = (index: number) => {
      form.selectedSource = form.patientSources[index];
      form.onSourceChange();
      return form.next();
    };
    // The form puts an entry for no choice before the configured sources, so index 2 is "A site"
    // and index 1 "A friend".
    await choose(2);
    expect(problemsOf(form)).toEqual({ patientSourceExtra: english.clientFillSpecifiedSource });
    form.patientSourceExtra = 'example.org ';
    await choose(2);
    await choose(1);
    await choose(0);
    // The refused first attempt never reached `setEssentials`, so four attempts leave three calls.
    // "example.org " is sent trimmed after the source's name, and index 0 sends no source.
    const sent = setEssentials.mock.calls.map(([data]) => (data as { patientSource?: string }).patientSource);
    expect(sent).toEqual(['A site: example.org', 'A friend', undefined]);
  });
});

test('who is new but has an account already gets no second one', async () => {
  const form = await openForm();
  // Loads the profile again with `hasAccount` set to true, which by default is the opposite of
  // `isNewUser`. It alone decides between sign-up and update.
  form.loadProfileData({ firstName: 'Ann' }, true, true);
  await form.next();
  expect((fetched.mock.lastCall![0] as Request).method).toBe('PUT');
  expect(signUpUser).not.toHaveBeenCalled();
  expect(redirectToHome).toHaveBeenCalledOnce();
});

test.each([
  [true, { signature: 'Ann Lind' }],
  [undefined, undefined],
])('who has an account and is asked to sign (%s) sends the signature %o', async (withSignature, signatureData) => {
  const termsData = [{ title: 'Terms', name: 'terms', language: 'en', priority: 1, withSignature }];
  const form = await openForm({ termsData }, { firstName: 'Ann' }, false);
  await form.next();
  // Without a document to sign, `next()` has already saved, and there is no further view model to
  // complete.
  if (withSignature) navigate.mock.lastCall![0].viewModel.trigger('done', {});
  await expect.poll(() => redirectToHome).toHaveBeenCalledOnce();
  // JSON leaves out undefined properties, so the second row finds no `signatureData` in the body.
  expect((await (fetched.mock.lastCall![0] as Request).json()).signatureData).toEqual(signatureData);
});

describe('a patient whose profile lacks something', () => {
  // Names are in German, and the ids differ in type from those in the profile below: the region
  // has "2" here and 2 there, the sex at birth the other way round.
  const lists = {
    ordavioRegions: [
      { id: '', name: 'Nicht angegeben' },
      { id: '2', name: 'Sofia' },
    ],
    sexAtBirthOptions: [
      { id: '', name: 'Nicht angegeben' },
      { id: 2, name: 'Weiblich' },
    ],
  };
  const page: Page = {
    ...partner,
    ...lists,
    ...features({ ordavioSharedFields: { regions: true } }),
    featureFlags: {
      defaultPhoneCode: '+49',
      patientProps: {
        useCoreAddressFields: true,
        usStatesField: { enabled: true },
        sexAtBirthField: { enabled: true },
      },
    },
  };
  const profile: ProfileData = {
    firstName: 'Ann',
    lastName: 'Lind',
    personalEmail: 'ann@example.com',
    patientPhone: { code: '359', phoneNumber: '881234567' },
    birthDate: { day: 1, month: 2, year: 1984 },
    sex: '2',
    coreSharedProfile: {
      region: { id: 2, name: 'София' },
      state: { id: 7, name: 'Texas' },
      sexAtBirth: { id: '2', name: 'Female' },
      address: 'Main Street 1',
      city: 'Sofia',
    },
  };
  // Reads the body of the latest request, which works only once per request.
  const sent = async () => {
    const request = fetched.mock.lastCall![0] as Request;
    return { url: request.url, method: request.method, body: await request.json() };
  };

  test('keeps what is known, whatever the language of the lists', async () => {
    const form = await openForm(page, profile, false);
    expect(form).toMatchObject({ existingUserName: 'Ann Lind', initials: 'AL' });
    await form.next();
    expect(signUpUser).not.toHaveBeenCalled();
    const { body, ...request } = await sent();
    expect(request).toEqual({ url: 'https://app.example/api/v1/essentials', method: 'PUT' });
    // The known code "359" gets its plus sign and wins over the default "+49", and the sex becomes
    // the number from the list.
    expect(body).toMatchObject({
      patientPhone: { code: '+359', phoneNumber: '881234567' },
      birthDate: { day: 1, month: 2, year: 1984 },
      sex: 2,
      privateKey: 'key',
    });
    // Region and sex at birth are matched by id and sent as the list has them, not with the
    // profile's names. The state is left out; the page offers no list of states.
    expect(body.coreSharedProfile).toEqual({
      region: { id: '2', name: 'Sofia' },
      sexAtBirth: { id: 2, name: 'Weiblich' },
      address: 'Main Street 1',
      address2: '',
      city: 'Sofia',
      zipCode: '',
    });
    expect(body).not.toHaveProperty('personalEmail');
    expect(redirectToHome).toHaveBeenCalledOnce();
  });

  test('learns what the service finds wrong before anything is saved', async () => {
    const form = await openForm(page, profile, false);
    // Answers the validation, which is the first request. The status is 200, so the refusal shows
    // only in the body.
    fetched.mockResolvedValueOnce(new Response('{"hasError":true,"message":"Too young"}'));
    await form.next();
    // The latest request is still the validation, which proves that no update followed.
    expect((await sent()).url).toBe('https://app.example/api/v1/validateEssentials');
    expect(showError.mock.calls).toEqual([[new ServerTextError('Too young')]]);
    expect(showError.mock.lastCall![0].serverErrorText).toBe('Too young');
    expect(form.loading).toBe(false);
  });

  // A refusal with a message is shown as the service's text, other failures carry the status. A
  // successful answer needn't be JSON, as "Saved" shows.
  test.each([
    [400, '{"hasError":true,"message":"Too young"}', { serverErrorText: 'Too young' }],
    [400, '"invalidOrdavioEssentials"', { xhr: { status: 400 } }],
    [500, 'Out of order', { xhr: { status: 500 } }],
    [200, 'Saved', undefined],
  ])('when the service answers %i %s', async (status, reply, failure) => {
    const form = await openForm(page, profile, false);
    // The first answer lets the validation pass, so that the tested one meets the update.
    fetched.mockResolvedValueOnce(new Response('{}')).mockResolvedValueOnce(new Response(reply, { status }));
    await form.next();
    expect(showError).toHaveBeenCalledTimes(failure ? 1 : 0);
    if (failure) expect(showError.mock.lastCall![0]).toMatchObject(failure);
    expect(redirectToHome).toHaveBeenCalledTimes(failure ? 0 : 1);
  });
});
