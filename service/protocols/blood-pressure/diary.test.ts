/*
 * Runs the diary script from its text in the component's metadata, as `defineProtocol` read it,
 * and checks which measurements `keep` accepts.
 */
import { expect, test } from 'vitest';
import { bloodPressure } from '.';

const { expressions } = bloodPressure.meta.components!.find(({ componentId }) => componentId === 'diary')!;
const exports: { default?: new (protocol: object, locals: object) => { keep(items: object[]): unknown[] } } = {};
new Function('exports', expressions!)(exports);
const diary = new exports.default!({}, { current: { unlikely: 'unlikely' } });

// 80/120 fails because the lower value may be at most systolic - 1, here 79. A pulse of 7 is below
// 30, while an empty one isn't checked.
test.each([
  ['128', '81', '', true],
  ['190', '115', '80', true],
  ['80', '120', '', false],
  ['1200', '80', '', false],
  ['128', '81', '7', false],
])('a measurement of %s/%s with the pulse "%s" is kept: %s', (systolic, diastolic, pulse, isKept) => {
  const keep = () => diary.keep([{ systolic, diastolic, pulse }]).length;
  // Two elements are the entry and the function that `keep` appends. The function isn't called
  // here, so the test needs no `$ps`.
  if (isKept) expect(keep()).toBe(2);
  else expect(keep).toThrow('unlikely');
});
