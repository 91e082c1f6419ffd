/*
 * Checks the order, the pauses and the answers of the window queue. Each test opens windows on a
 * new service, closes them as a user or an abort signal would, and moves the fake clock over the
 * 500 ms pause. The callbacks write to `answers`, which thus shows both who was called and in
 * which order.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { WindowService } from './window-service';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('windows open in the order asked, half a second after the one before was closed', () => {
  const service = new WindowService();
  const answers: string[] = [];
  const title = () => service.current?.title;
  // Asks for the fourth window while the first is closing. `isWindowOpened` is still true then, so
  // it queues behind the third.
  service.showMessage('1', () => service.showMessage('4', undefined, { title: 'fourth' }), { title: 'first' });
  service.showConfirm(
    '2',
    () => answers.push('yes'),
    () => answers.push('no'),
    'Keep,Drop',
    'second',
    'wide',
  );
  service.showMessage('3', () => answers.push('read'), { title: 'third' });
  expect(title()).toBe('first');

  service.confirmModalView();
  // The second tap finds no current window and returns early. Otherwise it would start another
  // timer, and two windows would leave the queue.
  service.confirmModalView();
  vi.advanceTimersByTime(499);
  expect(title()).toBeUndefined();
  vi.advanceTimersByTime(1);
  expect(service.current).toMatchObject({
    confirmLabel: 'Keep',
    cancelLabel: 'Drop',
    title: 'second',
    modalClass: 'wide',
  });

  service.cancelModalView();
  vi.advanceTimersByTime(500);
  expect(title()).toBe('third');
  // A message passes the same callback for both buttons, so cancelling it also gives `read`.
  service.cancelModalView();
  vi.advanceTimersByTime(500);
  expect([title(), answers]).toEqual(['fourth', ['no', 'read']]);
});

test('a question that is taken back is answered with no, open or waiting', () => {
  const service = new WindowService();
  const answers: string[] = [];
  const [first, second] = [new AbortController(), new AbortController()];
  for (const [name, { signal }] of Object.entries({ first, second })) {
    const answer = (word: string) => () => answers.push(`${name} ${word}`);
    service.showConfirm(name, answer('yes'), answer('no'), undefined, undefined, undefined, undefined, signal);
  }
  // `second` is still waiting, so it leaves the queue and is answered at once; `first` is open and
  // closes like a cancelled window.
  second.abort();
  first.abort();
  vi.advanceTimersByTime(500);
  expect([service.current, service.isWindowOpened, answers]).toEqual([undefined, false, ['second no', 'first no']]);
});

test('a callback that fails leaves the queue running', () => {
  const service = new WindowService();
  service.showMessage('1', () => {
    throw new Error('broken');
  });
  service.showMessage('2');
  // The error reaches the caller, but the timer for the next window was started before the
  // callback ran.
  expect(() => service.confirmModalView()).toThrow('broken');
  vi.advanceTimersByTime(500);
  expect(service.current?.message).toBe('2');
});

test.each([
  [false, ['no']],
  [true, []],
])('Escape answers no, but not where that button goes on too: %s', (isChoice, expected) => {
  const service = new WindowService();
  const answers: string[] = [];
  const note = (answer: string) => () => answers.push(answer);
  service.showConfirm('Send?', note('yes'), note('no'), 'Send,Send as urgent', 'Send', undefined, isChoice);
  service.dismissModalView();
  expect([service.current, answers]).toEqual([undefined, expected]);
});
