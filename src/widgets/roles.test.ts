/*
 * Checks that attribute texts are converted by option type, that an absent option is left out, and
 * that attributes which aren't options are ignored.
 */
import { expect, test } from 'vitest';
import { readOptions } from './roles';

test('options of markup arrive with the types of the props', () => {
  const options = { rows: Number, extend: Boolean, allowEmpty: Boolean, format: String, type: String };
  const dataset = {
    rows: '2',
    extend: '',
    allowEmpty: 'false',
    format: '5',
    role: 'datepickerext',
    bind: 'value: date',
  };
  expect(readOptions({ options }, dataset)).toEqual({ rows: 2, extend: true, allowEmpty: false, format: '5' });
});
