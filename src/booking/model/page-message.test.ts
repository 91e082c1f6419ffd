/*
 * Checks that `readPageMessage` hands over a partner's message only if origin, frame, name and
 * text fields all fit.
 */
import { expect, test } from 'vitest';
import { readPageMessage } from './page-message';

const ORIGIN = 'https://booking.example';
const frame = {} as Window;
const data = { message: 'ordavioLoaded', url: '/patient' };

test('a message of the partner’s own page in the frame is taken', () => {
  expect(readPageMessage({ data, origin: ORIGIN, source: frame }, frame, ORIGIN)).toBe(data);
});

// Each row replaces one field of an acceptable event, so that field alone causes the refusal.
test.each([
  ['another origin', { origin: 'https://booking.example.evil.example' }],
  ['another frame', { source: {} as Window }],
  ['an unknown name', { data: { message: 'ordavioEverything' } }],
  ['a name that every record has', { data: { message: 'constructor' } }],
  ['no data', { data: undefined }],
  ['a plain text', { data: 'ordavioLoaded' }],
  ['an address that is no text', { data: { ...data, url: { toString: () => '/patient' } } }],
])('%s is nobody the application listens to', (_who, event) => {
  expect(readPageMessage({ data, origin: ORIGIN, source: frame, ...event }, frame, ORIGIN)).toBeUndefined();
});

test('without a frame, or where no partner is set, nobody is heard', () => {
  expect(readPageMessage({ data, origin: ORIGIN, source: null }, undefined, ORIGIN)).toBeUndefined();
  // Here both origins are empty and therefore equal, so comparing them isn't enough: the function
  // has to refuse an empty `partnerOrigin` itself.
  expect(readPageMessage({ data, origin: '', source: frame }, frame, '')).toBeUndefined();
});
