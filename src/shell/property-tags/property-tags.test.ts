/*
 * Runs the options helper on a real client and replaces only fetch, so the tests cover the
 * request, the conversion and the handling of errors together. A test calls `answer` first,
 * because the client looks up the global fetch when it sends the request. The stub is removed
 * after each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { texts } from '../../localization';
import { PropertyTagsClient } from './property-tags-client';
import { TagOptionsHelper } from './tag-options-helper';

const trackError = vi.fn();
const client = new PropertyTagsClient({ apiRoot: 'https://service.example/api/v1/', trackError });
const helper = new TagOptionsHelper(client);

const answer = (status: number, body: string) =>
  vi.stubGlobal(
    'fetch',
    vi.fn(async (_address: string) => new Response(body, { status })),
  );

beforeEach(() => {
  trackError.mockClear();
  Object.assign(texts, { _language: 'de', notSet: 'Nicht angegeben' });
});
afterEach(() => vi.unstubAllGlobals());

test('states come sorted in the language of the page, "not set" first', async () => {
  const propertyTags = [
    { id: 7, tagValue: 'tx', name: 'en: Texas, de: Texas' },
    { id: 8, name: 'en: Bavaria, de: Bayern' },
  ];
  answer(200, JSON.stringify({ propertyTags }));
  // Bayern has no tagValue, so its value is the id 8, while Texas gives 'tx' instead of 7.
  expect(await helper.getCustomTagsBindingList('US / states', { sortAlphabetically: true })).toEqual([
    { text: 'Nicht angegeben', value: '' },
    { text: 'Bayern', value: 8 },
    { text: 'Texas', value: 'tx' },
  ]);
  const [[address]] = vi.mocked(fetch).mock.calls as [[string]];
  expect(address).toBe('https://service.example/api/v1/getAllTagsByParentName?tagParentName=US%20%2F%20states');
});

test('a list that the server refuses is empty and reported once', async () => {
  answer(500, 'Out of order');
  // The client turns any status but 200 into an error and returns an empty list, to which the
  // helper adds no "not set" option.
  expect(await helper.getPatientGenders()).toEqual([]);
  expect(trackError.mock.calls).toEqual([[new Error('Out of order')]]);
});
