/*
 * Follows form blocks from the service's format to finished answers. Blocks are converted first,
 * then entries are read by block id, and the readings either become answers or decide which blocks
 * are visible. The language is set before each test because conversion picks the texts.
 */
import { beforeEach, describe, expect, test } from 'vitest';
import { texts } from '../../../localization';
import type { LoginFormBlock } from '../login-form';
import { buildAnswer } from './build-answer';
import { type Conditions, convertBlocks } from './convert-block';
import { type Entries, withInner } from './form-block';
import { readAnswers } from './read-entry';
import { visibleBlocks } from './visible-blocks';

beforeEach(() => {
  texts._language = 'en';
});

/**
 * Discards the collected conditions, so it doesn't suit tests of visibility.
 */
const convert = (...blocks: LoginFormBlock[]) => convertBlocks(blocks, {}, {});

describe('a block in the language of the page', () => {
  test.each<[string, LoginFormBlock['q'], string]>([
    ['has its text', { bg: 'Име', en: 'Name' }, 'Name'],
    ['has the first text where its own is missing', { bg: 'Име', de: 'Name' }, 'Име'],
    ['has the first text where its own is empty', { bg: 'Име', en: '' }, 'Име'],
    ['keeps a plain text', 'Name', 'Name'],
    ['does without a text', null as never, ''],
  ])('%s', (_case, q, label) => {
    expect(convert({ type: 'freetext', q })[0]!.attributes.label).toBe(label);
  });

  test('has choices in every form that the service knows', () => {
    const choices = [
      'Plain',
      5,
      { en: 'By language', de: 'x' },
      { text: { en: 'Text' } },
      { id: 'i', text: 'With id' },
    ];
    // Without an `id`, the text in the page's language doubles as the value. The number 5 stays a
    // number as value, and only its label becomes text.
    expect(convert({ type: 'dropdown', choices })[0]!.attributes.choices).toEqual([
      { label: 'Plain', value: 'Plain' },
      { label: '5', value: 5 },
      { label: 'By language', value: 'By language' },
      { label: 'Text', value: 'Text' },
      { label: 'With id', value: 'i' },
    ]);
    const pictures = ['a.png', { id: 'b', url: 'b.png' }];
    expect(convert({ type: 'picturechoice', choices: pictures })[0]!.attributes.choices).toEqual([
      { label: 'a.png', value: 'a.png', imageUrl: 'a.png' },
      { label: '', value: 'b', imageUrl: 'b.png' },
    ]);
  });

  test('is left out when its type is not known', () => {
    // Plain objects inherit a `constructor` property, so a lookup of types in an object literal
    // would find something here. The lookup in a `Map` doesn't.
    expect(convert({ type: 'constructor' }, { type: 'hologram' })).toEqual([]);
  });
});

const yesOrNo = [
  { id: 1, text: 'Yes' },
  { id: 2, text: 'No' },
];

// Chosen values are entered as lists. `readEntry` unwraps the list for a dropdown, `buildAnswer`
// does so for a single choice, and a picture choice keeps its list even with one value. The date
// block gets no options, so it falls back to month first with "/": "1 31 1984" is 31 January,
// which is month 0 in `Date`.
test.each<[LoginFormBlock, Entries[string], unknown, unknown]>([
  [{ type: 'singlechoice', choices: yesOrNo }, [1], 'Yes', 1],
  [{ type: 'multichoice', choices: yesOrNo }, [1, 2], 'Yes, No', [1, 2]],
  [{ type: 'picturechoice', choices: yesOrNo }, [2], 'No', [2]],
  [{ type: 'dropdown', choices: yesOrNo }, [2], 'No', 2],
  [{ type: 'freetext' }, ' 1e5 ', '1e5', '1e5'],
  [{ type: 'number' }, ' 1,500 ', '1500', 1500],
  [{ type: 'form_select_date' }, '1 31 1984', '01/31/1984', { date: new Date(1984, 0, 31) }],
])('the answer to %o after %o', (block, entry, a, answerData) => {
  const [question] = convert({ id: 'x', q: 'Q', ...block });
  const answers = readAnswers([question!], { x: entry });
  expect(buildAnswer(question!, answers)).toEqual({ id: 'x', q: 'Q', a, answerData });
  expect(buildAnswer(question!, {})).toBeUndefined();
});

test('answers decide what follows, but not those to questions that went away', () => {
  // `convertBlocks` fills this object, and `visibleBlocks` reads it later, so both must get the
  // same one.
  const conditions: Conditions = {};
  const blocks = convertBlocks(
    [
      { type: 'singlechoice', id: 'smokes', choices: yesOrNo },
      { type: 'number', id: 'years', condition: { id: 'smokes', eq: 1 } },
      {
        type: 'group',
        id: 'help',
        innerBlocks: [{ type: 'statement', id: 'long', condition: { id: 'years', gte: 10 } }],
      },
      { type: 'redirect', id: 'elsewhere', condition: { id: 'years', gt: 50 } },
      { type: 'freetext', id: 'last' },
    ],
    conditions,
    {},
  );
  const shown = (entries: Entries) => withInner(visibleBlocks(blocks, conditions, entries)).map(({ id }) => id);
  // The group `help` has no condition of its own, so it stays even when its only inner block is
  // hidden.
  expect(shown({})).toEqual(['smokes', 'help', 'last']);
  expect(shown({ smokes: [1], years: '9' })).toEqual(['smokes', 'years', 'help', 'last']);
  expect(shown({ smokes: [1], years: '10' })).toEqual(['smokes', 'years', 'help', 'long', 'last']);
  // The entry "10" still exists, but `years` is hidden and is never added to the answered
  // questions, so `long` has nothing to compare with.
  expect(shown({ smokes: [2], years: '10' })).toEqual(['smokes', 'help', 'last']);
  // 51 meets both conditions on `years`. The visible redirect then ends the form, which removes
  // `last`.
  expect(shown({ smokes: [1], years: '51' })).toEqual(['smokes', 'years', 'help', 'long', 'elsewhere']);
});
