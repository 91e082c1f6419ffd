/*
 * Checks how a form is picked by id and language, and how placeholders in its definition are
 * filled.
 */
import { expect, test } from 'vitest';
import { chooseForm, withTexts } from './choose-form';

test.each([
  ['the one that was asked for', 'weekly', 'weekly'],
  ['the first one without a choice', 'default', 'first'],
  ['the first one for a language that the other lacks', 'german', 'first'],
])('%s', (_name, id, expected) => {
  // "first" has no `languages`, and "default" matches no id. "german" matches by id but not by
  // language, so both fall back to the first form.
  const forms = [{ id: 'first' }, { id: 'german', languages: ['de'] }, { id: 'weekly', languages: ['en'] }];
  expect(chooseForm({ forms }, id)?.id).toBe(expected);
});

// `{no}` has no text and becomes empty, while "Yes" and `true` pass through unchanged.
test('texts come from the protocol, at any depth, and the definition stays as it was', () => {
  const form = { id: 'pain', questions: [{ q: '{pain.question} ({unit})', choices: ['{no}', 'Yes'], required: true }] };
  const before = structuredClone(form);
  const texts = { pain: { question: 'How strong?' }, unit: '0–10' };
  expect(withTexts(form, texts).questions).toEqual([{ q: 'How strong? (0–10)', choices: ['', 'Yes'], required: true }]);
  expect(form).toEqual(before);
});
