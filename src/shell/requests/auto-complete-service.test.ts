/*
 * Checks which value the caret selects in a text with several values, and how overlapping requests
 * for suggestions end. The tests share one service, whose fake `getJSON` obeys the abort signal,
 * so a running request can be ended early.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { texts } from '../../localization';
import { fakeServices } from '../fake-services';
import { AutoCompleteService } from './auto-complete-service';

beforeEach(() => {
  texts._language = 'en';
});

/** Fake search: resolves a moment later with a list that contains the searched value, or with an empty list for
 *  "none". */
const getJSON = vi.fn(
  (url: string, { signal }: { signal: AbortSignal }) =>
    new Promise((resolve, reject) => {
      const value = new URL(url, 'https://app.example').searchParams.get('value');
      // After an abort, the timer still fires, but its `resolve` has no effect because the promise
      // is already rejected.
      signal.addEventListener('abort', () => reject(new Error('given up')));
      setTimeout(() => resolve(value === 'none' ? [] : [value]));
    }),
);
const service = new AutoCompleteService(
  fakeServices({ site: { apiRoot: '/api/v1/' }, requests: { getJSON: getJSON as never } }),
);

// With the caret at 3, the text before it is "cou", which contains no ";", so the index is 0. At
// 12, the text splits into two parts, so the index is 1.
test.each([
  ['cough; fever', 12, '; ', { value: 'fever', fullValue: 'cough; fever', index: 1, separator: '; ' }],
  ['cough; fever', 3, '; ', { value: 'cough', fullValue: 'cough; fever', index: 0, separator: '; ' }],
  ['cough; fever', 12, undefined, { value: 'cough; fever' }],
])('%s with the caret at %i, separated by %j', (text, caret, separator, options) => {
  expect(service.getSearchOptions(text, caret, separator)).toEqual(options);
});

test('each request ends in one callback, and the next one ends it early', async () => {
  const ends: unknown[] = [];
  const ask = (value: string) =>
    service.performRequest(
      { value, fullValue: 'a & b' },
      'symptom',
      (items) => ends.push(items),
      (error) => ends.push(`${error ? 'failed' : 'none'} for ${value}`),
    );
  // Both calls start in the same turn, so the second aborts the first before its timer can fire.
  await Promise.all([ask('first'), ask('second')]);
  await ask('none');
  expect(ends).toEqual(['failed for first', ['second'], 'none for none']);
  expect(getJSON.mock.calls[0]![0]).toBe(
    '/api/v1/symptomNameAutoComplete?pageSize=20&value=first&language=en&fullValue=a%20%26%20b',
  );
});
