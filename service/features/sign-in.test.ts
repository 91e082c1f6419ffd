/*
 * Tests registration and sign-in from request to reply, through a service that is called with
 * `inject` and so needs no open port. Most cases register an account with `register` or prepare a
 * profile through a `/control` route, then sign in with `exchange` and compare the reply. Some
 * also look into `world` directly, for the tokens of the identity service and for stored records.
 */
import type { FastifyInstance } from 'fastify';
import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import { createService, noPages } from '../server';
import { World } from '../world';

/**
 * All tests share this world, and nothing resets it between them. Each account therefore needs an
 * e-mail address of its own, otherwise its registration ends in status 409.
 */
const world = new World();
let service: FastifyInstance;

beforeAll(async () => {
  service = await createService(noPages, world);
});
afterAll(() => service.close());

const post = (url: string, payload: object) => service.inject({ method: 'POST', url, payload });

/**
 * `query` is appended to an address that already has parameters, so it must start with `&`.
 */
const exchange = (provider: string, idtoken: string, query = '') =>
  service.inject({
    method: 'POST',
    url: `/auth/${provider}?language=en&tzOffset=0${query}`,
    headers: { 'content-type': 'application/x-www-form-urlencoded' },
    payload: new URLSearchParams({ idtoken, authenticateOnly: '1' }).toString(),
  });

/** Returns the token that Google or Apple would issue for this person. */
const tokenOf = (email: string) => ['', JSON.stringify({ sub: `of ${email}`, email }), ''].map(btoa).join('.');

const person = {
  firstName: 'Ada',
  lastName: 'Berg',
  birthDate: { day: 1, month: 2, year: 1980 },
  patientPhone: { code: '+359', phoneNumber: '888123456' },
  language: 'bg',
};
const register = (account: object) => post('/api/v1/registerNewProfile', { ...person, account });

describe('a new account', () => {
  test('by password signs in with the token of the identity service', async () => {
    const account = { email: 'Ada@Example.com', password: 'Good-Health-1', provider: 'amazon' };
    expect((await register(account)).statusCode).toBe(200);
    const token = world.identity.issueToken(world.identity.user('ada@example.com'), 'id');
    const reply = await exchange('amazon', token);
    expect(reply.json()).toMatchObject({ language: 'bg', isNewUser: false, customData: { profileName: 'Ada Berg' } });
    const headers = { 'x-vemora-session': reply.headers['x-vemora-session'] };
    const [profile] = (await service.inject({ url: '/api/v1/profile/all', headers })).json();
    // The code was sent as `+359` and comes back without the plus sign. The year is taken from
    // `birthDate`.
    expect(profile).toMatchObject({ birthYear: 1980, patientPhone: { code: '359' } });

    // The address now has an owner, and the request names no profile to take over, so the same
    // registration is refused.
    expect((await register(account)).statusCode).toBe(409);
    expect((await exchange('amazon', 'made up')).statusCode).toBe(400);
  });

  test('by another provider is told apart from an account with the same e-mail', async () => {
    const email = 'bo@example.com';
    const token = tokenOf(email);
    // Signing in alone creates no account. The reply only hands back what a registration needs;
    // `toEqual` makes sure that it contains nothing else.
    expect((await exchange('google', token)).json()).toEqual({
      newRegistrationAccount: { realEmail: email, subId: `of ${email}` },
    });
    await register({ email, provider: 'google', token });
    expect((await exchange('google', token)).json().loginInfo).toMatchObject({ provider: 'google', email });
    // Address and subject are the same as before, only the provider differs. The reply names the
    // provider of the existing account instead of signing in.
    const other = await exchange('apple', token);
    expect([other.statusCode, other.json()]).toEqual([409, { foundExistingAccount: { email, provider: 'google' } }]);
  });

  test('keeps what the device collected without one', async () => {
    const visit = await service.inject(
      `/user-data-mobile/${encodeURIComponent('{"language":"de"}')}?userAccepted=true`,
    );
    const { user } = visit.json();
    // The device sends back the user it was given. The same id in the reply shows that no second
    // patient was created.
    const again = await service.inject(`/user-data-mobile/${encodeURIComponent(JSON.stringify(user))}`);
    expect(again.json()).toMatchObject({ id: user.id, language: 'de', termsAccepted: true });
    // This keeps a reference to the stored record. The last check of this test reads it again, so
    // registration has to change this record rather than put a new one in its place.
    const [profile] = world.patients.get(user.id)!.records('profile');
    expect(profile).toMatchObject({ notifyByEmail: false, notificationEmail: '' });

    const token = tokenOf('cy@example.com');
    // The id and the pass together let the registration take over the profile that was used
    // without an account.
    const extraAccountData = { anonymousUser: user.id, pass: user.anonymousPass };
    await register({ email: 'cy@example.com', provider: 'apple', token, extraAccountData });
    // The two sign-ins run one after the other, because the second `await` starts only when the
    // first is done. `anonymousUpdated` may be true only the first time.
    const told = [await exchange('apple', token), await exchange('apple', token)].map((reply) => reply.json());
    expect(told.map(({ id, loginInfo }) => [id, loginInfo.anonymousUpdated])).toEqual([
      [user.id, true],
      [user.id, false],
    ]);
    expect(profile).toMatchObject({ notifyByEmail: true, notificationEmail: 'cy@example.com' });
  });

  test.each([
    ['a password alone accepts no terms', {}, false],
    ['a form without a name accepts them', { firstName: '', acceptedTermsList: [{ name: 'terms' }] }, true],
  ])('that takes over a profile: %s', async (_case, form, termsAccepted) => {
    const { id } = (await post('/control/patients', { isWaiting: true })).json();
    const [email, password] = [`gil-${termsAccepted}@example.com`, 'Good-Health-1'];
    const account = { email, password, provider: 'amazon', extraAccountData: { resetAccountId: id } };
    // Uses `post` instead of `register`, which would add the name and the other details of
    // `person` to the form.
    await post('/api/v1/registerNewProfile', { ...form, account });
    const token = world.identity.issueToken(world.identity.user(email), 'id');
    expect((await exchange('amazon', token)).json()).toMatchObject({ id, termsAccepted });
  });

  test('keeps what a clinic has prepared and the form of the sign-in doesn’t show', async () => {
    const { id } = (await post('/control/patients', { isWaiting: true })).json();
    const signedIn = await exchange('google', tokenOf('hal@example.com'), `&resetAccountId=${id}`);
    const { firstName, lastName, coreSharedProfile } = signedIn.json().loginInfo.profileData;
    expect(coreSharedProfile).toMatchObject({ address: '14 Maple Road', insurances: [] });
    const headers = { 'x-vemora-session': signedIn.headers['x-vemora-session'] };
    // Sends the city alone, as a form would that doesn't show the address and the insurances.
    const payload = { firstName, lastName, coreSharedProfile: { city: 'Leeds' } };
    await service.inject({ method: 'PUT', url: '/api/v1/essentials', headers, payload });
    const [profile] = (await service.inject({ url: '/api/v1/profile/all', headers })).json();
    // The city is merged into the prepared data: `14 Maple Road` has to survive next to `Leeds`.
    // `toEqual` also fails if any other prepared field gets lost.
    expect(profile.coreSharedProfile).toEqual({ ...coreSharedProfile, city: 'Leeds' });
  });

  test('takes over only a profile that waits for its owner', async () => {
    const make = async (isWaiting: boolean) => (await post('/control/patients', { isWaiting })).json();
    const [waiting, owned] = [await make(true), await make(false)];
    const take = (id: string, email: string) => exchange('google', tokenOf(email), `&resetAccountId=${id}`);
    expect((await take(waiting.id, 'di@example.com')).json()).toMatchObject({ id: waiting.id, isNewUser: true });
    // A profile that isn't waiting is not handed over. The person is treated as unknown and asked
    // to register.
    expect((await take(owned.id, 'ed@example.com')).json()).toHaveProperty('newRegistrationAccount');
    // No account is created if somebody else has already activated the profile with the id `resetAccountId`.
    const extraAccountData = { resetAccountId: waiting.id };
    // Nobody uses this address yet, so the check for a taken address passes, and the refusal comes
    // from the check for an activated profile.
    const again = await register({ email: 'flo@example.com', provider: 'apple', token: 't', extraAccountData });
    expect([again.statusCode, again.body]).toEqual([400, 'This profile has been activated already. Please sign in.']);
    // After a lost reply, a page repeats its registration. Status 409 then tells it that its own account exists.
    const repeated = await register({ email: 'di@example.com', provider: 'google', token: 't', extraAccountData });
    // Both checks would refuse this request. The status shows that registration looks at the
    // address first; in the other order, it would be 400.
    expect(repeated.statusCode).toBe(409);
  });
});

test.each([
  ['http://localhost:80/apple-code', 200],
  ['javascript:alert(1)', 400],
  ['https://evil.example/apple-code', 400],
])("a provider's answer goes to %s: %i", async (redirect_uri, status) => {
  // With `email` in the query, the provider answers at once instead of showing the page on which a
  // person is chosen. Injected requests have the host `localhost:80`, which is why only the first
  // address counts as registered.
  const query = new URLSearchParams({ redirect_uri, response_mode: 'form_post', email: 'go@example.com' });
  expect((await service.inject(`/providers/apple/auth/authorize?${query}`)).statusCode).toBe(status);
});

test('a code proves an address, until it was guessed too often', async () => {
  const email = 'fi@example.com';
  await post('/api/v1/sendCode', { email, language: 'en', otherCodeData: { isActivation: true } });
  const [code] = (await service.inject(`/control/codes/${email}`)).json();
  // Gives undefined for a correct code, because the reply is then an empty object.
  const check = async (typed: string) => (await post('/api/v1/verifyCode', { email, code: typed })).json().code;
  expect(await check(code)).toBeUndefined();
  // The correct check above neither used up the code nor counted as a try, so the link with the
  // same code still works.
  const link = await service.inject(`/api/v1/getEmailByVerificationCode/${code}`);
  expect(link.json()).toMatchObject({ email, isActivation: true });
  // The fifth wrong code still counts as a mismatch and raises the number of tries to 5. From then
  // on, even the correct code is refused, because the tries are checked before the code.
  for (let tries = 0; tries < 5; tries++) expect(await check('wrong')).toBe('CodeMismatchException');
  expect(await check(code)).toBe('MaxRetriesException');
});

test('a link of a partner signs in once', async () => {
  const { id } = (await post('/control/patients', {})).json();
  const { token } = (await service.inject({ method: 'POST', url: `/control/patients/${id}/links` })).json();
  const open = () => post('/api/v1/loginSAMLUser', { auth_token: token });
  expect((await open()).json()).toMatchObject({ id, securityKey: { vemoraUserId: id } });
  // The same token is sent again. The first sign-in has used it up.
  expect((await open()).statusCode).toBe(400);
});
