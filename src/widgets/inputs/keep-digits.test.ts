import { expect, test } from 'vitest';
import { keepDigits } from './keep-digits';

// "|" is the caret.
test.each([
  ['12|', '12|'],
  ['12a|', '12|'],
  ['1a|2', '1|2'],
  ['1 |2', '1|2'],
  ['0|12', '|12'],
  ['|012', '|12'],
  ['00 (1) 2-3|', '123|'],
  ['000|', '|'],
  ['102|3', '102|3'],
  ['٣1|', '1|'],
])('%s becomes %s', (typed, kept) => {
  const result = keepDigits({ text: typed.replace('|', ''), caret: typed.indexOf('|') });
  // As in an input, the caret can't stand behind the end.
  const caret = Math.min(result.caret, result.text.length);
  expect(`${result.text.slice(0, caret)}|${result.text.slice(caret)}`).toBe(kept);
});
