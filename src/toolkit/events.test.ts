/*
 * Checks that an error in one listener is reported, while `trigger` goes on and returns normally.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { Listeners } from './events';

afterEach(() => vi.unstubAllGlobals());

test('a listener that fails is reported, and costs neither the others nor the caller anything', () => {
  const reportError = vi.fn();
  vi.stubGlobal('reportError', reportError);
  const events = new Listeners<{ drawn: { title: string } }>();
  events.bind('drawn', () => {
    throw new Error('a typing error');
  });
  // Bound after the failing listener, because handlers run in the order of binding: the title is
  // set only if the loop continues past the error.
  events.bind('drawn', (record) => void Object.assign(record, { title: 'Rosenhof' }));
  const record = { title: '' };
  events.trigger('drawn', record);
  expect([record.title, reportError.mock.calls.length]).toEqual(['Rosenhof', 1]);
});
