/*
 * Plays whole interviews against the real tables of symptoms and illnesses and checks where they
 * lead. `ask` stands in for the patient: it begins an interview, answers each round of suggestions
 * by adding a step, and reads the outcome when no step is left. Other tests look at single parts,
 * such as the symptoms at the beginning or the texts about illnesses.
 */
import { expect, test } from 'vitest';
import type { BotStart } from '../../src/assistant';
import { inLanguage, text } from '../demo/texts';
import { aboutIllnesses } from '../records/about-illnesses';
import { begin, type Interview, nextQuery, outcome } from './interview';
import { pictures } from './pictures';

const start = (fields: Partial<BotStart>): BotStart => ({
  lang: 'en',
  labs: [],
  symptoms: [],
  isMyself: true,
  age: 58,
  gender: 'F',
  ...fields,
});

/** Runs an interview to its end. The patient has the initial symptoms and, of those that the interview asks about, only
 *  `signs`. */
function ask(fields: Partial<BotStart>, signs: string[]) {
  const interview: Interview = begin(start(fields));
  const named = interview.initialSymptoms.flatMap(({ symptoms }) => symptoms);
  // The first step confirms the symptoms that the patient came with, before any question is asked.
  interview.steps.push({ positive: named.map(({ cui }) => ({ cui, period: 2 })), negative: [] });
  let rounds = 0;
  // The 5 only lets the loop begin. After that, `nextStep` of each reply decides, and 0 ends the
  // interview.
  for (let left = 5; left > 0; rounds++) {
    const { nextStep, suggestions } = nextQuery(interview);
    const cuis = suggestions.flatMap((suggestion) => suggestion.cuis);
    // Each suggestion gets an answer, positive or negative, so none is left open.
    interview.steps.push({
      positive: cuis.filter((cui) => signs.includes(cui)).map((cui) => ({ cui, period: 2 })),
      negative: cuis.filter((cui) => !signs.includes(cui)).map((cui) => ({ cui })),
    });
    left = nextStep;
  }
  const { conditions } = outcome(interview);
  // Undefined if no illness was found, which the table below expects for chest pain at the age of
  // 4.
  return { first: conditions.dsyn[0]?.icd10, specialties: conditions.specialties.map(({ name }) => name), rounds };
}

// The rows cover symptoms in three languages, free text, laboratory values without any symptom,
// and the influence of age.
test.each([
  [{ symptoms: ['Headache', 'Black stool'] }, ['lightSensitivity', 'nausea'], 'G43.909'],
  [{ symptoms: ['Kopfschmerzen'], lang: 'de' }, ['fever', 'musclePain', 'chills'], 'J11.1'],
  [{ symptoms: ['A dry cough since Monday'] }, ['breathlessness', 'wheezing'], 'J45.909'],
  [{ symptoms: ['Умора'], lang: 'bg' }, ['thirst', 'frequentUrine'], 'E11.9'],
  [{ labs: [{ loinc: '3016-3', value: 1 }] }, [], 'E03.9'],
  [{ symptoms: ['Chest pain'] }, [], 'I21.9'],
  [{ symptoms: ['Chest pain'], age: 4 }, [], undefined],
  [{ symptoms: ['Fieber'], lang: 'de' }, [], 'J11.1'],
  [{ symptoms: ['Fatigue'], labs: [{ loinc: '2276-4', value: -1 }] }, ['paleSkin'], 'D50.9'],
])('%j with %j leads to %s', (fields, signs, code) => {
  const { first, rounds } = ask(fields, signs);
  expect(first).toBe(code);
  expect(rounds).toBeLessThanOrEqual(3);
});

test('each symptom is asked about, also one that stands in no list', () => {
  const { initialSymptoms } = begin(start({ symptoms: ['Band round my chest', 'Нощно изпотяване', 'Sneezing'] }));
  // Unknown symptoms keep the patient's words and are asked about their strength. Sneezing is
  // known and has no `hasSeverity`, so it isn't.
  expect(initialSymptoms.map(({ name, symptoms }) => [name, symptoms.map(({ askSeverity }) => askSeverity)])).toEqual([
    ['Band round my chest', [true]],
    ['Нощно изпотяване', [true]],
    ['Sneezing', [false]],
  ]);
});

test('a child is sent to a doctor for children', () => {
  const signs = ['fever', 'musclePain', 'chills'];
  // Both ages get the same symptoms and answers, so only the age can make the difference.
  expect([8, 58].map((age) => ask({ symptoms: ['Fever'], age }, signs).specialties)).toEqual([
    expect.arrayContaining(['Paediatrics']),
    expect.not.arrayContaining(['Paediatrics']),
  ]);
});

test('whatever the interview ends with can be read about', () => {
  // Keeps the pictures whose illness has no Bulgarian text, so that a failure shows which ones
  // they are.
  const unknown = pictures.filter(({ code }) => !inLanguage(aboutIllnesses[code] ?? text(''), 'bg'));
  expect(unknown).toEqual([]);
});
