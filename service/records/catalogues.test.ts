/*
 * Checks the catalogues of illnesses, treatments and interactions, mostly through HTTP requests
 * injected into a real service. One service and one patient are created before the tests, and
 * `read` sends that patient's session with its requests. Interactions are checked by calling their
 * function directly.
 */
import type { FastifyInstance } from 'fastify';
import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import { createService } from '../server';
import { aboutIllnesses } from './about-illnesses';
import { illnesses } from './illnesses';
import { interactionsBetween } from './interactions';

let service: FastifyInstance;
let headers: Record<string, string>;

beforeAll(async () => {
  service = await createService();
  const { session } = (await service.inject({ method: 'POST', url: '/control/patients' })).json();
  headers = { 'x-vemora-session': session };
});
afterAll(() => service.close());

/**
 * Parses the body whatever the status is, so a refused request shows up as a wrong value or a
 * parsing error.
 */
const read = async (url: string) => (await service.inject({ url, headers })).json();

describe('names are found', () => {
  test.each([
    ['conditions/flu', ['Flu']],
    ['conditions/Hypothyroidism', ['Underactive thyroid']],
    // The German name of this illness has an invisible hyphen before "unter", which patients don't type.
    ['conditions/schilddrüsenunter', ['Underactive thyroid']],
    ['conditions/diabetes', ['Type 1 diabetes', 'Type 2 diabetes']],
    ['conditions/Fever%2038.5%2F39%3F', []],
    ['conditions/%5B%5D', []],
    ['treatments/Ibuprofen', ['Ibuprofen 200 mg', 'Ibuprofen 400 mg']],
    ['treatments/ibuprofen%20400%20mg', ['Ibuprofen 400 mg']],
    ['treatments/Calcium%20tablets', ['Calcium with vitamin D']],
    ['treatments/Evening%20walk', []],
    ['conditionNameAutoComplete?pageSize=20&value=Hypertens&language=en', ['High blood pressure']],
    ['treatmentItemNameAutoComplete?pageSize=20&value=rami&language=en&fullValue=rami', ['Ramipril']],
    ['symptomNameAutoComplete?pageSize=20&value=head&language=en&fullValue=Fever%3B%20head', ['Headache']],
  ])('%s', async (path, names) => {
    // The order of names counts here: "diabetes" must give type 1 before type 2.
    expect((await read(`/api/v1/${path}`)).map(({ name }: { name: string }) => name)).toEqual(names);
  });
});

test('a medicine has a leaflet', async () => {
  const [{ info }] = await read('/api/v1/treatments/Ramipril');
  const { medicineHtmlsBasePath } = await read('/user-data');
  // The leaflet's address has two sources: the base path comes from the user data, the folder from
  // the treatment's `setId`.
  const page = await service.inject({ url: `${medicineHtmlsBasePath}/${info[0].setId}/index.html` });
  expect(page.body).toContain('<h1>Ramipril</h1>');
});

test('an illness is explained by its code, and an unknown one is said to have no information', async () => {
  const address = (code: string) =>
    `/medical-info/service?mainSearchCriteria.v.cs=2.16.840.1.113883.6.90&knowledgeResponseType=application/json&mainSearchCriteria.v.c=${code}`;
  expect(await read(address('E03.9'))).toMatchObject({
    feed: { entry: [{ title: { _value: 'Underactive thyroid' } }] },
  });
  // Plain objects inherit a property called `constructor`, so a bare lookup by code would find a
  // function instead of nothing.
  expect(await read(address('constructor'))).toEqual({ feed: { entry: [] } });
  const codes = illnesses.flatMap((illness) => illness.codes);
  // Lists texts whose code belongs to no illness. The reverse is allowed: L70.0 is an illness
  // without a text.
  expect(Object.keys(aboutIllnesses).filter((code) => !codes.includes(code))).toEqual([]);
});

test.each([
  [['Levothyroxine 50 mcg', 'Calcium with vitamin D', 'Evening walk'], ['Moderate']],
  [['Омепразол', 'Levothyroxin'], ['N/A']],
  [
    ['Ibuprofen', 'Warfarin', 'Acetylsalicylic acid'],
    ['Moderate', 'Critical', 'Critical'],
  ],
  [['Ibuprofen 200 mg', 'Ibuprofen 400 mg'], []],
])('interactions between %j', (names, severities) => {
  // There is one severity for each interacting pair, so three medicines can give three. Both sides
  // are sorted because the order of pairs doesn't matter.
  const found = interactionsBetween(names, 'en').map(({ severity }) => severity);
  expect(found.toSorted()).toEqual(severities.toSorted());
});
