/*
 * Checks how SharedFields combines stored values, loaded lists and the user's input into the value
 * to be saved. The tests build the fields with fake services, await `load`, change a field and
 * then read `value` or call `onto`. Feature switches have to be set before `load`, because it
 * copies them into the visibility of the fields. All tests write to the same `config` and `texts`
 * objects, so these are refilled before each one.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { config } from '../../config';
import { featuresConfig } from '../../config/features-config';
import { texts } from '../../localization';
import { homeTable } from '../../localization/texts/tables';
import { fakeServices } from '../../shell/fake-services';
import { SharedFields } from './shared-fields';

// The features are cloned deeply because tests write into the nested `ordavioSharedFields`; with a
// shallow copy, a switch set in one test would still be set in the next.
beforeEach(() => {
  Object.assign(texts, homeTable('en'), { _language: 'en' });
  Object.assign(config, { featuresConfig: structuredClone(featuresConfig) });
});
afterEach(() => vi.unstubAllGlobals());

/**
 * Id 9 is deliberately missing from `insurers` below, so a stored row can be seen to keep an id
 * that the list doesn't know.
 */
const insurances = [
  { id: '1', name: 'Linden Health', code: 'LH-1' },
  { id: '9', name: 'Closed Care', code: 'CC-9' },
];
const stored = { insurance: { id: '1', name: 'Linden Health' }, insurances };
const insurers = [
  { id: '', name: 'Not set' },
  { id: '1', name: 'Linden Health' },
  { id: '3', name: 'Rila Care' },
];

/**
 * No feature flag is set here, so `load` never asks for tags and needs neither `reports` nor
 * `site`.
 */
const open = (loadOrdavioEntities: () => Promise<typeof insurers>) =>
  new SharedFields(
    fakeServices({ profileService: { loadOrdavioEntities }, user: { getFeatureFlag: async () => undefined } }),
    stored,
  );

test.each([
  [
    'several insurers',
    true,
    ({ insurances }: SharedFields) => {
      // Both rows start without an id. "Rila Care" gets 3 from the list by its name, while
      // "Unknown" stays empty.
      insurances.push({ id: '', name: 'Rila Care', code: 'RC' }, { id: '', name: 'Unknown', code: 'U' });
    },
    [...insurances, { id: '3', name: 'Rila Care', code: 'RC' }, { id: '', name: 'Unknown', code: 'U' }],
  ],
  [
    'one insurer',
    false,
    (fields: SharedFields) => Object.assign(fields, { insurerCode: 'LH-2' }),
    [{ ...insurances[0], code: 'LH-2' }],
  ],
])('%s: only what the platform knows has an id', async (_case, multipleInsurances, enter, expected) => {
  Object.assign(config.featuresConfig.ordavioSharedFields, { insurances: true, multipleInsurances });
  const fields = open(async () => insurers);
  await fields.load();
  // Loading lists isn't a change, so the stored values come back as they were.
  expect(fields.value).toEqual(stored);
  enter(fields);
  expect(fields.value!.insurances).toEqual(expected);
});

test('a list that cannot be read is said once, and takes nothing away', async () => {
  Object.assign(config.featuresConfig.ordavioSharedFields, { insurances: true, multipleInsurances: true });
  const fields = open(() => Promise.reject(new Error('offline')));
  await expect(fields.load()).rejects.toThrow('offline');
  // The new code no longer matches the stored row. Without a list to look in, the row keeps its
  // own id 1 instead of losing it.
  fields.insurances[0]!.code = 'LH-2';
  expect(fields.value!.insurances).toEqual([{ ...insurances[0], code: 'LH-2' }, insurances[1]]);
});

test('states come from the list that the edition names', async () => {
  const propertyTags = [
    { id: 'TX', name: 'Texas' },
    { id: 'CA', name: 'California' },
  ];
  // A new Response is made for each call, since a body can be read only once.
  vi.stubGlobal('fetch', async () => new Response(JSON.stringify({ propertyTags })));
  const flag = { usStatesField: { enabled: true, parentTagName: 'States' } };
  const services = fakeServices({
    profileService: {},
    reports: {},
    site: { apiRoot: '/api/v1/' },
    user: { getFeatureFlag: async () => flag },
  });
  // The stored name differs from the one in the list, which shows that an untouched choice is
  // saved as stored.
  const fields = new SharedFields(services, { state: { id: 'TX', name: 'Тексас' } });
  await fields.load();
  expect(fields.state.options.map(({ text }) => text)).toEqual(['Not set', 'California', 'Texas']);
  expect([fields.state.isVisible, fields.sexAtBirth.isVisible, fields.value!.state]).toEqual([
    true,
    false,
    { id: 'TX', name: 'Тексас' },
  ]);
});

test('the edition’s time zone is shown to whoever has none, and goes along with a change', async () => {
  Object.assign(config.featuresConfig, { timezoneSupport: true });
  const services = fakeServices({
    profileService: {},
    user: { getFeatureFlag: async (name) => (name === 'defaultTimezone' ? 'Europe/Sofia' : undefined) },
  });
  const none = { insurances: [], region: null, state: null, sexAtBirth: null, patientTimezone: '', city: 'Varna' };
  const fields = new SharedFields(services, none);
  await fields.load();
  // The suggested zone is shown but doesn't count as touched, so there is nothing to save yet.
  expect([fields.timezone.id, fields.value]).toEqual(['Europe/Sofia', none]);
  fields.region.id = 'VA';
  expect(fields.value).toMatchObject({ patientTimezone: 'Europe/Sofia', region: { id: 'VA' } });
  const chosen = new SharedFields(services, { ...none, patientTimezone: 'Europe/London' });
  await chosen.load();
  expect(chosen.value!.patientTimezone).toBe('Europe/London');
  // An empty zone that the user has chosen is kept; it must not fall back to the stored zone.
  chosen.timezone.id = '';
  expect(chosen.value!.patientTimezone).toBe('');
});

test('what another device has shared stays, also an insurance', async () => {
  Object.assign(config.featuresConfig.ordavioSharedFields, { insurances: true, multipleInsurances: true });
  const fields = open(async () => insurers);
  await fields.load();
  fields.region.id = 'VA';
  const added = { id: '3', name: 'Rila Care', code: 'RILA-7' };
  // Only the region was changed here, so the city and the third insurance come from the newer
  // stored values.
  expect(fields.onto({ ...stored, city: 'Varna', insurances: [...insurances, added] })).toMatchObject({
    city: 'Varna',
    region: { id: 'VA' },
    insurances: [...insurances, added],
  });
});
