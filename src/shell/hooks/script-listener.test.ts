import { afterEach, expect, test, vi } from 'vitest';
import { Listeners } from '../../toolkit/events';
import { scriptListener } from './script-listener';

afterEach(() => vi.unstubAllGlobals());

test('a fault in a script costs its own step, and it can be unbound', () => {
  const reportError = vi.fn();
  vi.stubGlobal('reportError', reportError);
  const events = new Listeners<{ drawn: { title: string } }>();
  const fault = () => {
    throw new Error('a typing error');
  };
  events.bind('drawn', scriptListener(fault));
  events.bind('drawn', (record) => void Object.assign(record, { title: 'Rosenhof' }));
  const record = { title: '' };
  events.trigger('drawn', record);
  expect([record.title, reportError.mock.calls.length]).toEqual(['Rosenhof', 1]);
  events.unbind('drawn', scriptListener(fault));
  events.trigger('drawn', record);
  expect(reportError).toHaveBeenCalledOnce();
});
