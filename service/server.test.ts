/*
 * Tests the service as a whole through injected requests: the files and settings of a clinic,
 * sessions and shared links, the private key, the dates of collections, family members, vital
 * signs, and the control interface for tests. One service serves the whole file, and a new patient
 * is made before each test. Most requests go through a helper that adds the session and private
 * key of this patient; those that must come without them, or from somebody else, call the service
 * directly.
 */
import { mkdirSync, mkdtempSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { FastifyInstance, InjectOptions } from 'fastify';
import { afterAll, beforeAll, beforeEach, describe, expect, test, vi } from 'vitest';
import type { TestPatient } from './control/contract';
import { createService } from './server';

let service: FastifyInstance;
/**
 * Replaced before each test. Tables of test.each are built earlier, so they may read it only
 * inside functions.
 */
let patient: TestPatient;

beforeAll(async () => {
  service = await createService();
});
afterAll(() => service.close());
beforeEach(async () => {
  patient = (await service.inject({ method: 'POST', url: '/control/patients' })).json();
});

/** Sends a request of the patient, with the private key. */
const ask = (method: InjectOptions['method'], url: string, payload?: object, headers: Record<string, string> = {}) =>
  service.inject({
    method,
    url,
    payload,
    headers: { 'x-vemora-session': patient.session, 'x-vemora-user-key': patient.securityKey.privateKey, ...headers },
  });

/**
 * Gives one time for each collection, by which a device learns what to load again.
 */
const dates = async (): Promise<Record<string, string>> => (await ask('GET', '/user-data')).json().dates;

test('a clinic sees each change of its files at the next reload, and its settings over all but the outside systems', async () => {
  const clinic = mkdtempSync(join(tmpdir(), 'clinic-'));
  // The service is already running at this point, so the test also shows that the folder is looked
  // up at the time of a request.
  vi.stubEnv('CLINIC', clinic);
  const read = async (url: string) => (await service.inject({ url })).body;
  const settings = async () => {
    const page: Record<string, unknown> = {};
    // The settings must also work in a browser that refuses its storage.
    const refuse = () => {
      throw new DOMException('Access is denied', 'SecurityError');
    };
    // A getter that throws behaves like a browser where the mere access to localStorage fails. A
    // missing property would give undefined and test something else.
    Object.defineProperty(page, 'localStorage', { get: refuse });
    // Runs the script as a browser would, with an empty object as its window, and collects the
    // settings that it assigns there.
    new Function('window', 'self', await read('/m/config.js'))(page, page);
    return page;
  };
  // The address stays the same for both texts, so a copy kept from the first request would be
  // noticed at the second.
  for (const text of ['first', 'second']) {
    writeFileSync(join(clinic, 'clinic.js'), text);
    expect(await read('/m/clinic.js?again')).toBe(text);
  }
  // Read before the clinic has a config.js, as the measure for what its settings change.
  const usual = await settings();
  // Ends in a comment without a line break: anything that the service puts after it has to start
  // on a new line, or the comment would swallow it.
  writeFileSync(
    join(clinic, 'config.js'),
    `window.casesCountries = ['de']; window.vemoraDomainUrl = 'https://rosenhof.example' // no end`,
  );
  // The country list is taken over, while the domain keeps its usual value.
  expect(await settings()).toEqual({ ...usual, casesCountries: ['de'] });
  mkdirSync(join(clinic, '.git'));
  writeFileSync(join(clinic, '.git/config'), 'secret');
  // clinic.js itself exists and was served above, so these two are refused because of the query
  // alone.
  const modules = ['/m/clinic.js?import', '/m/clinic.js?t=1&import'];
  // Covers a hidden folder and two encoded ways out of the folder, one with encoded dots and one
  // with an encoded slash. The hidden file was written just before, so its 404 isn't due to a
  // missing file.
  for (const address of ['/m/.git/config', '/m/%2e%2e/package.json', '/m/..%2fpackage.json', ...modules])
    expect((await service.inject({ url: address })).statusCode).toBe(404);
  vi.unstubAllEnvs();
});

test('behind https a page is told addresses with https, but for the booking partner’s at a port of its own', async () => {
  // What a web server in front passes on: the host that the browser asked for, and that it used
  // https although the service itself is spoken to in plain http.
  const headers = { host: 'app.example', 'x-forwarded-proto': 'https' };
  const { body } = await service.inject({ url: '/m/config.js', headers });
  // Collects every address with http in the script. Just two may remain, and both carry a port.
  expect(body.match(/http:[^"]*/g)).toEqual(Array(2).fill('http://app.example:0'));
  expect(body).toContain('"databaseURL":"https://app.example/');
  const order = { price: 20, currency: 'EUR', paymentPurpose: 'doctorConsultationPayment' };
  const payment = await ask('POST', '/api/v1/requestHyperPay', order, headers);
  expect(payment.json()).toMatch('https://app.example/hyperpay-widget');
});

describe('a session', () => {
  // The headers are functions because the patient doesn't exist yet when this table is built.
  test.each([
    ['its cookie', () => ({ cookie: Object.values(patient.cookie).join('=') }), 200],
    ['its header', () => ({ 'x-vemora-session': patient.session }), 200],
    ['neither', () => ({}), 401],
    ['a wrong cookie', () => ({ cookie: `${patient.cookie.name}=123` }), 401],
  ])('is known by %s', async (_name, headers, status) => {
    // Three different routes, so that a check missing on one of them is noticed.
    for (const url of ['/user-data', '/api/v1/condition/all', '/api/v1/profile/all'])
      expect((await service.inject({ url, headers: headers() })).statusCode).toBe(status);
  });

  // Encoded once here, because it serves both as part of an address and as a key in the table of
  // expected answers.
  const documents = `image/where/${encodeURIComponent('{"isRecording":{"$ne":true}}')}`;

  // Each row has a choice of the share, then the status for the profile and the status for the
  // records.
  test.each([
    [{}, 200, 200],
    [{ profileVisible: false }, 401, 200],
    [{ dataVisibilityType: 3 }, 200, 401],
    [{ visible: false }, 401, 401],
  ])(
    'isn’t needed for what the link of a share shows, and changes nothing of it: %j',
    async (choice, profile, records) => {
      const [share] = (await ask('GET', '/api/v1/share/all')).json();
      await ask('PUT', `/api/v1/share/${share._id}`, choice);
      // A second patient, who is signed in but has nothing to do with the share.
      const other: TestPatient = (await service.inject({ method: 'POST', url: '/control/patients' })).json();
      // '%70' is an encoded "p", so the second path means the same as the first and must get the
      // same answer. The lab panel is open whatever the share allows.
      const ways = {
        'profile/all': profile,
        '%70rofile/all': profile,
        'condition/all': records,
        [documents]: records,
        'labPanels/101': 200,
      };
      for (const [path, status] of Object.entries(ways)) {
        const url = `/api/v1/${path}?shareId=${share._id}`;
        const reply = await service.inject({ url });
        expect(reply.statusCode, path).toBe(status);
        // With a link it is the share that decides and not the session: the stranger gets the same
        // body as somebody without a session, refusals included.
        expect((await service.inject({ url, headers: { 'x-vemora-session': other.session } })).body).toBe(reply.body);
      }
    },
  );

  test('opens nobody their own records in place of those that aren’t shared', async () => {
    const [share] = (await ask('GET', '/api/v1/share/all')).json();
    expect((await ask('GET', `/shares/${share._id}`)).statusCode).toBe(200);
    await ask('PUT', `/api/v1/share/${share._id}`, { visible: false });
    // The request carries the owner's own session and is still refused, so a hidden share doesn't
    // fall back to the records of the visitor.
    expect((await ask('GET', `/shares/${share._id}`)).statusCode).toBe(404);
  });

  test('isn’t needed for the days that a share is for, and no other is read', async () => {
    const [share] = (await ask('GET', '/api/v1/share/all')).json();
    const images: { date: string }[] = (await ask('GET', `/api/v1/${documents}`)).json();
    // The latest day with a document. The ISO dates sort correctly as text.
    const startDate = images
      .map(({ date }) => date)
      .toSorted()
      .at(-1);
    // Clears both ends first, so that a period from the call before doesn't narrow the next one.
    const countOf = async (period: object) => {
      await ask('PUT', `/api/v1/share/${share._id}`, {
        dataVisibilityType: 2,
        startDate: null,
        endDate: null,
        ...period,
      });
      return (await service.inject({ url: `/api/v1/${documents}?shareId=${share._id}` })).json().length;
    };
    // From the latest date on there is one document, and up to the year 2000 there is none.
    expect([await countOf({ startDate }), await countOf({ endDate: '2000-01-01' })]).toEqual([1, 0]);
    // The end belongs to the period: with the latest date as the end, every document is counted.
    expect(await countOf({ endDate: startDate })).toBe(images.length);
  });

  test('ends with the sign-out', async () => {
    await ask('GET', '/m-logout');
    expect((await ask('GET', '/user-data')).statusCode).toBe(401);
  });

  test('is open to pages of the native shell, which come from elsewhere', async () => {
    // The question a browser asks before a request to another origin. It comes without a session,
    // so it has to be answered before any sign-in is checked.
    const reply = await service.inject({
      method: 'OPTIONS',
      url: '/api/v1/share/all',
      headers: { origin: 'https://localhost', 'access-control-request-method': 'GET' },
    });
    expect(reply.statusCode).toBe(204);
    // A browser holds back a header that isn't named here, and the secured records need this one.
    expect(reply.headers['access-control-allow-headers']).toContain('X-Vemora-User-Key');
  });
});

describe('secured records', () => {
  test.each(['share/all', 'message/where/{"date":{"$gt":"2000-01-01T00:00:00.000Z"}}'])(
    '%s: only with the right private key',
    async (path) => {
      const url = `/api/v1/${path}`;
      // There must be something to read with the right key, or the refusals below would prove
      // little.
      expect((await ask('GET', url)).json()).not.toEqual([]);
      // No key, one of a plausible form with 64 hexadecimal digits, and one that isn't hexadecimal
      // at all.
      for (const key of ['', 'ab'.repeat(32), 'no key'])
        expect((await ask('GET', url, undefined, { 'x-vemora-user-key': key })).statusCode).toBe(400);
    },
  );
});

describe('the dates of collections', () => {
  test('move with every write, to the time of the record', async () => {
    const before = await dates();
    const [condition] = (await ask('GET', '/api/v1/condition/where/{"isActive":true}')).json();
    const symptom = (await ask('POST', `/api/v1/symptom/${condition._id}`, { name: 'Thirst' })).json();
    const after = await dates();
    expect(after.activeConditions).toBe(symptom.dateUpdated);
    expect(after.activeConditions! > before.activeConditions!).toBe(true);
    // The spread keeps all other dates as they were, so a write that moves one date too many fails
    // here.
    expect(after).toEqual({ ...before, activeConditions: symptom.dateUpdated, allConditions: symptom.dateUpdated });
  });

  test('a completed condition takes its treatment along', async () => {
    const [condition] = (await ask('GET', '/api/v1/condition/where/{"isActive":true}')).json();
    // One second ahead, so that it is later than the dates written when the patient was made.
    const dateUpdated = new Date(Date.now() + 1000).toISOString();
    await ask('PUT', `/api/v1/condition/${condition._id}`, {
      isActive: false,
      dateCompleted: dateUpdated,
      dateUpdated,
    });
    const url = `/api/v1/treatment/where/{"conditionId":{"$objectId":"${condition._id}"}}`;
    expect((await ask('GET', url)).json()).toMatchObject([{ isActive: false, dateCompleted: dateUpdated }]);
    // The record leaves one list and enters another, so the dates of both have to move, for the
    // condition and for its treatment.
    const moved = { activeConditions: dateUpdated, oldConditions: dateUpdated, activeTreatments: dateUpdated };
    expect(await dates()).toMatchObject({ ...moved, oldTreatments: dateUpdated });
  });

  test('a changed connection is found by its date, a lost one makes the whole list stale', async () => {
    const before = await dates();
    const [share] = (await ask('GET', '/api/v1/share/all')).json();
    await ask('PUT', `/api/v1/share/${share._id}`, { profileVisible: false });
    // What a device does after it has seen a newer date: it asks only for connections changed
    // since its last one.
    const filter = JSON.stringify({ dateUpdated: { $gt: before.sharesLastItem } });
    expect((await ask('GET', `/api/v1/share/where/${filter}`)).json()).toMatchObject([{ _id: share._id }]);
    // A change leaves this date alone, and only the deletion below moves it, because no search by
    // date can find a record that is gone.
    expect((await dates()).shares).toBe(before.shares);
    await ask('DELETE', `/api/v1/share/${share._id}`);
    expect((await dates()).shares! > before.shares!).toBe(true);
  });
});

test('a family member has records of their own', async () => {
  const [profile] = (await ask('GET', '/api/v1/profile/all')).json();
  const member = profile.familyMembers[0]._id;
  // Added to the usual headers: the session is still that of the patient, and only the profile
  // differs.
  const asMember = { 'x-vemora-profile': member };
  expect((await ask('GET', '/api/v1/profile/all', undefined, asMember)).json()).toMatchObject([{ userId: member }]);
  const names = async (headers?: Record<string, string>) =>
    (await ask('GET', '/api/v1/condition/where/{"isActive":true}', undefined, headers))
      .json()
      .map(({ name }: { name: string }) => name);
  expect(await names(asMember)).toEqual(['Allergic cold', 'Acne']);
  expect(await names()).not.toContain('Acne');
  // An unknown profile is refused and doesn't fall back to the patient's own records.
  expect((await ask('GET', '/api/v1/condition/all', undefined, { 'x-vemora-profile': 'x' })).statusCode).toBe(404);
});

test('the header menu is there for a patient without an account', async () => {
  // Asks without a session and gets a new one in the answer, as on the first start of the app.
  const { sessionCookie } = (
    await service.inject(`/user-data-mobile/${encodeURIComponent('{"language":"de"}')}`)
  ).json();
  const headers = { 'x-vemora-session': sessionCookie };
  expect((await service.inject({ url: '/api/v1/specific-menu-data', headers })).json()).toMatchObject({ initials: '' });
});

test('a replaced vital sign goes to its history, also when it was measured again; a correction does not', async () => {
  const [profile] = (await ask('GET', '/api/v1/profile/all')).json();
  const { pulseRate } = profile;
  // The second weight follows at once and counts as a correction of the first. The pulse is sent
  // with its old value, as when it was measured again.
  for (const change of [{ weight: 150 }, { weight: 149 }, { pulseRate }])
    await ask('PUT', `/api/v1/profile/${profile._id}`, change);
  const [changed] = (await ask('GET', '/api/v1/profile/all')).json();
  expect(changed.weight).toBe(149);
  expect(changed.oldWeights).toHaveLength(profile.oldWeights.length + 1);
  // The value from before both changes is remembered; 150 never reaches the history.
  expect(changed.oldWeights.at(-1).oldValue).toBe(profile.weight);
  expect(changed.oldPulseRates).toHaveLength(profile.oldPulseRates.length + 1);
});

test('readings that no longer fit into the record are in the archive, and none is lost', async () => {
  const [profile] = (await ask('GET', '/api/v1/profile/all')).json();
  const start = Date.UTC(2020, 0);
  // Fills the list with one reading an hour. The first has no value, since hour 0 becomes null, so
  // the archive must also take a reading without one.
  const oldWeights = Array.from({ length: 1000 }, (_, hour) => ({
    oldValue: hour || null,
    dateChanged: new Date(start + hour * 3_600_000).toISOString(),
  }));
  const url = `/control/patients/${patient.id}/records/profile/${profile._id}`;
  // The control interface writes the list, which the patient's own requests aren't meant to set.
  await service.inject({ method: 'PUT', url, payload: { oldWeights } });
  await ask('PUT', `/api/v1/profile/${profile._id}`, { weight: 160 });
  const [{ oldWeights: kept }] = (await ask('GET', '/api/v1/profile/all')).json();
  // The present weight joins the 1000 old ones, and the oldest has to leave: the list stays at
  // 1000 and now begins with the value 1.
  expect([kept.length, kept[0].oldValue, kept.at(-1).oldValue]).toEqual([1000, 1, profile.weight]);
  const filter = JSON.stringify({ type: 1, date: { $gt: '2019-12-31T00:00:00.000Z' } });
  const archived = (await ask('GET', `/api/v1/vitalArchive/where/${encodeURIComponent(filter)}`)).json();
  // The reading that fell out is the one without a value, and it keeps its own time.
  expect(archived).toMatchObject([{ type: 1, date: oldWeights[0]!.dateChanged, details: { oldValue: null } }]);
});

describe('a test', () => {
  const control = (method: InjectOptions['method'], path: string, payload?: object) =>
    service.inject({ method, url: `/control/patients/${patient.id}/${path}`, payload });

  test('fails the next requests of its own patient, and reads what came', async () => {
    const other = (await service.inject({ method: 'POST', url: '/control/patients' })).json();
    // The next two matching requests fail, and the third goes through again. The path is only the
    // end of the address used below.
    await control('POST', 'disturbances', {
      path: '/notifications',
      method: 'POST',
      times: 2,
      status: 503,
      body: 'Later',
    });
    const url = '/api/v1/notifications';
    const payload = { sendNotifications: false };
    const headers = { 'x-vemora-session': other.session };
    // Another patient sends the same request first. It succeeds and uses up none of the two
    // failures.
    expect((await service.inject({ method: 'POST', url, payload, headers })).statusCode).toBe(200);
    const statuses = [1, 2, 3].map(async () => (await ask('POST', url, payload)).statusCode);
    // The three run at the same time, so which of them succeeds isn't fixed; sorting makes the
    // result comparable.
    expect((await Promise.all(statuses)).toSorted()).toEqual([200, 503, 503]);
    // Failed requests are listed as well, and that of the other patient is not: exactly three
    // entries.
    expect((await control('GET', 'requests')).json()).toMatchObject(
      Array(3).fill({ method: 'POST', url, body: payload }),
    );
  });

  test.each<[string, InjectOptions, number]>([
    ['this machine', { remoteAddress: '::1', headers: { host: '[::1]:8080' } }, 200],
    ['a page of the service', { headers: { 'sec-fetch-site': 'same-origin' } }, 200],
    ['another machine', { remoteAddress: '192.168.1.7' }, 403],
    ['another machine through one here', { headers: { host: 'demo.example' } }, 403],
    ['another machine through a web server', { headers: { host: 'localhost', 'x-forwarded-proto': 'https' } }, 403],
    ['a website whose name leads here', { headers: { host: '127.0.0.1.evil.example:8080' } }, 403],
    ['a website', { headers: { 'sec-fetch-site': 'cross-site' } }, 403],
    ['a page of another program here', { headers: { 'sec-fetch-site': 'same-site' } }, 403],
  ])('from %s is let in or not', async (_where, options, status) => {
    const reply = await service.inject({ method: 'POST', url: '/control/patients', ...options });
    expect(reply.statusCode).toBe(status);
  });
});
