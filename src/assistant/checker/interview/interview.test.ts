/*
 * Checks parts of the interview without a running chat: how choices are split into cards and
 * reported, what happens to a question that can't be asked, and how the summary and the short
 * texts are built. Where a whole object would be needed, a cast lets a test pass just a part of
 * it. Texts are expected in English.
 */
import { expect, test, vi } from 'vitest';
import { ownTable } from '../../../localization/texts/tables';
import type { Services } from '../../../shell/services';
import type { BotConditions, SummaryQuestions } from '../../model/bot-protocol';
import { noneOfThese } from '../bot-locals';
import type { BotRun } from '../bot-run';
import { newBotState } from '../bot-state';
import { resolvePeriod, resolveSeverity, resolveSymptoms } from '../display-texts';
import { createSummary } from '../protocol/create-summary';
import { ChoiceCarouselViewModel } from './choice-carousel-view-model';
import { askDetails } from './symptom-details';

const facts = (count: number) =>
  Array.from({ length: count }, (_, index) => ({ cuis: [`c${index}`], name: `${index}` }));

// `sizes` and `buttons` have one entry for each card, in order. The rows cover unsplit lists, a
// split that needs a single card, uneven splits, and an even one whose last button is "Done"
// before anything is marked.
test.each<[count: number, isSplit: boolean, label: string | undefined, sizes: number[], buttons: string[]]>([
  [7, false, "I can't say", [7], ["I can't say"]],
  [5, false, undefined, [5], ['None of these']],
  [2, true, undefined, [2], ['None of these']],
  [7, true, undefined, [4, 3], ['Continue', 'None of these']],
  [9, true, undefined, [5, 4], ['Continue', 'None of these']],
  [11, true, undefined, [6, 5], ['Continue', 'None of these']],
  [12, true, undefined, [6, 6], ['Continue', 'Done']],
])('%i facts, split: %s, stand on cards of %4$j', (count, isSplit, label, sizes, buttons) => {
  const { cards } = new ChoiceCarouselViewModel('Where?', facts(count), isSplit, label);
  expect([cards.map(({ items }) => items.length), cards.map(({ button }) => button)]).toEqual([sizes, buttons]);
});

test('what is marked on any card counts, and the last button says so', () => {
  const carousel = new ChoiceCarouselViewModel('Where?', facts(7), true);
  const complete = vi.fn();
  carousel.bind('complete', complete);
  // Seven facts make cards of four and three, so this marks fact 1 on the first card, while the
  // button that has to change is on the second.
  carousel.onItemClick(carousel.cards[0]!.items[1]!);
  expect(carousel.cards.map(({ button }) => button)).toEqual(['Continue', 'Done']);
  carousel.onButton();
  // The first press moves on to the second card and must not complete the question yet.
  expect([carousel.current, complete.mock.calls]).toEqual([1, []]);
  carousel.onButton();
  expect(complete).toHaveBeenCalledExactlyOnceWith({
    result: {
      symptoms: ['c1'],
      negSymptoms: ['c0', 'c2', 'c3', 'c4', 'c5', 'c6'],
      answer: { present: ['1'], absent: ['0', '2', '3', '4', '5', '6'] },
    },
  });
});

test('a detail of an unknown kind is reported, and the interview goes on without that symptom’s details', async () => {
  const trackError = vi.fn();
  const services = { reports: { trackError } } as unknown as Services;
  // The cast lets through a kind that the type forbids but a reply could contain at run time.
  // `run` needs no `chat` here, because the error is reported before anything is asked.
  const question = { type: 'location', answer: 'drawing' as never, name: 'Where?', facts: facts(2) } as const;
  expect(await askDetails({ services } as BotRun, [question])).toEqual({ symptomInfo: {}, factDetails: [] });
  expect(trackError).toHaveBeenCalledExactlyOnceWith('unexpected answer type: drawing');
});

test('a summary has each symptom once, and none that the service calls by another name', () => {
  const values = ['1', '2', '3', '4', '5'];
  const questions: SummaryQuestions = { severity: { question: 'How?', values }, period: { question: 'When?', values } };
  const fever = { en: 'Fever', de: 'Fieber' };
  // "Hedache" has no entry in `factDetails` under that spelling and must be left out. The two
  // fevers are separate objects with the same content, so they have to be compared by value to
  // become one.
  const names = { positiveSymptoms: ['Hedache', fever, { ...fever }], negativeSymptoms: ['Rash', 'Rash'] };
  // Zero stands for the first of `values` and must not be taken for a missing answer.
  const fact = { period: 0, details: [] };
  const state = {
    ...newBotState(),
    factDetails: [
      { symptom: 'headache', ...fact },
      { symptom: 'fever', severity: 4, ...fact },
    ],
  };
  const conditions: BotConditions = {
    dsyn: [],
    specialties: [
      { name: 'A', count: 1 },
      { name: 'B', count: 3 },
    ],
  };
  const answered = (question: string, value: string) => ({ question, answer: { present: [value], absent: [] } });
  // Grades are indexes from 0, so severity 4 gives "5". `toMatchObject` still compares the lengths
  // of arrays, so a repeated symptom would fail. The specialty with the higher count is expected
  // first.
  expect(createSummary(names, state, conditions, questions)).toMatchObject({
    present: [{ name: fever, details: [answered('When?', '1'), answered('How?', '5')] }],
    absent: [{ name: 'Rash' }],
    specialties: ['B', 'A'],
  });
});

test('long lists and unknown grades have short texts', () => {
  const list = ['a', 'b', 'c', 'd', 'e'].map((name) => ({ name }));
  expect(resolveSymptoms(list).map(({ name }) => name)).toEqual(['a', 'b', 'c', 'and 2 more']);
  // Exactly three names are the limit: they stay as they are, without a fourth entry.
  expect(resolveSymptoms(list.slice(2))).toHaveLength(3);
  expect([resolveSeverity(0), resolveSeverity(6), resolveSeverity(5), resolvePeriod(6)]).toEqual([
    '',
    '',
    'Very High',
    '',
  ]);
});

test('doctors read "None of these" as their own page says it', () => {
  const languages = Object.keys(noneOfThese);
  expect(languages.toSorted()).toEqual(['bg', 'de', 'en', 'es', 'pl']);
  // A translation that is changed in one of the two places but not in the other fails here.
  expect(Object.fromEntries(languages.map((id) => [id, ownTable(id).noneOfThese]))).toEqual(noneOfThese);
});
