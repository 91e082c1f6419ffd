// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { markPhone } from './phone-marks';

/**
 * The resize listener reads both sizes from the root element, so they must be set before the event
 * is raised.
 */
function resize(width: number, height: number): void {
  vi.spyOn(document.documentElement, 'clientWidth', 'get').mockReturnValue(width);
  vi.spyOn(document.documentElement, 'clientHeight', 'get').mockReturnValue(height);
  dispatchEvent(new Event('resize'));
}

test('a page is marked for its height and for the keyboard, which a turned phone is no sign of', () => {
  // 500 is above the limit of 450 and within that of 510, which gives "small-phone".
  vi.stubGlobal('innerHeight', 500);
  resize(390, 500);
  markPhone({ isPresent: false, device: { system: 'ios', majorVersion: 18 } as never });
  const isUp = () => document.body.classList.contains('is-keyboard-up');
  expect(document.body.className).toBe('small-phone');
  resize(390, 250);
  expect(isUp()).toBe(true);
  resize(390, 500);
  expect(isUp()).toBe(false);
  // The width has changed, so 390 becomes the new full height and the class stays as it was. Only
  // then does a height of 200 count as an open keyboard.
  resize(500, 390);
  expect(isUp()).toBe(false);
  resize(500, 200);
  expect(isUp()).toBe(true);
});

test('a field scrolls into view when the keyboard has come', () => {
  markPhone({ isPresent: false, device: {} as never });
  document.body.innerHTML = '<input class="auto-scroll">';
  const field = document.querySelector('input')!;
  field.scrollIntoView = vi.fn();
  field.focus();
  // The focus only marks the field. The next resize scrolls to it.
  expect(field.scrollIntoView).not.toHaveBeenCalled();
  resize(390, 250);
  expect(field.scrollIntoView).toHaveBeenCalled();
});
