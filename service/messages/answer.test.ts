/*
 * Checks what doctors reply to a patient's messages. The tests go through `write`, which takes the
 * same path as a conversation: find or make the connection to the doctor, add the patient's
 * messages, ask `answersTo` for the replies and add these as cards. The world is shared, but each
 * test adds its own patient, so changed records don't reach the next one. One test compares the
 * words that call a card with the README, so that file is part of what is tested.
 */
import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import type { Treatment } from '../../src/records';
import { directory } from '../demo/directory';
import { addDemoPatient } from '../demo/patient';
import { inLanguage } from '../demo/texts';
import { connect, connectionWith } from '../doctors/connections';
import { collection } from '../entities/kinds';
import { addMember } from '../family/members';
import { type Patient, World } from '../world';
import { answersTo } from './answer';
import { cardCalled, cards } from './cards';
import type { Card } from './cards/card';
import { Conversation } from './conversation';
import { bloodPressure } from './findings/blood-pressure';
import { dust } from './findings/dust';
import { knee } from './findings/knee';

const world = new World();
const newPatient = (language = 'en') => addDemoPatient(world, language).patient;

/** Writes these messages to a doctor and returns the replies. */
function write(patient: Patient, code: string, messages: string[], childId?: string) {
  const { doctorId } = directory.get(code)!;
  // An existing connection is used again, so repeated calls for one doctor don't connect twice.
  // With `childId` the connection is the one for that family member.
  const share =
    connectionWith(patient, doctorId, childId) ?? connect(patient, { childId, associatedDoctor: { doctorId } });
  const conversation = Conversation.find(patient, share._id);
  return answersTo(messages.map((message) => conversation.addOwn({ message }))).map((card) =>
    conversation.addCard(card),
  );
}

test('nothing that a patient writes is judged: each sentence gets the same answer, which names 112', () => {
  const sentences = [
    'Yes, it was too much',
    '8',
    'My blood pressure is 72/41',
    'my baby has a fever, 5 weeks',
    'I can’t go on Friday',
    'Ich mag nicht mehr, ich hab die Tabletten schon bereitgelegt',
    'Не мога да дишам',
    'Thank you',
    'Please send me a prescription for amoxicillin',
    'I can’t breathe, please call an ambulance',
    'Callus',
    '',
  ];
  for (const language of ['en', 'de', 'bg']) {
    const patient = newPatient(language);
    // Each sentence is sent in a call of its own, because messages sent together may share one
    // reply. So 12 sentences must give 12 answers.
    const answers = sentences.flatMap((sentence) => write(patient, 'PETROV', [sentence]));
    expect(answers).toHaveLength(sentences.length);
    // One distinct message is left only if all answers are equal. This includes the sentence that
    // merely contains "prescription", whereas the next test sends that word alone and gets a card.
    expect(new Set(answers.map(({ message }) => message)).size).toBe(1);
    expect(answers[0]!.message).toContain('112');
  }
});

test('a card comes beside the words that the rest of the messages get', () => {
  const both = write(newPatient(), 'PETROV', ['My chest hurts', 'Prescription!']);
  // A card is shown by its `conclusionType`, a reply in words by its message. The order counts
  // too: the words come before the card.
  expect(both.map(({ conclusionType, message }) => conclusionType ?? message)).toEqual([
    expect.stringContaining('112'),
    'patientPrescription',
  ]);
});

test('each word of the README brings a card, in every language', () => {
  const readme = readFileSync(new URL('../../README.md', import.meta.url), 'utf8');
  // Takes the line quoted below this sentence of the README. If the sentence is reworded there,
  // nothing matches and the test fails here.
  const [, list = ''] = /the doctor sends what it names:\n\n> (.*)/.exec(readme)!;
  // The remark in brackets is no word of the list, so it is cut out before the split. The four
  // kinds of questionnaire are added below instead.
  const names = list.replace(/ \(also a (.*?) one\)/, '').split(', ');
  const kinds = ['short', 'long', 'full', 'paged'].map((kind) => `${kind} questionnaire`);
  // Cards without `words` can't be called by a message and so needn't be in the README.
  const called = Object.values<Card>(cards).filter(({ words }) => words);
  expect(called.map(({ words }) => words!.en).toSorted()).toEqual([...names, ...kinds].toSorted());
  // Capitals, spaces and a comma around the word must not matter, and the very same card object
  // has to be found.
  for (const card of called)
    for (const word of Object.values(card.words!)) expect(cardCalled(` ${word.toUpperCase()}, `), word).toBe(card);
});

test('a doctor renews what is taken, of the own field only', () => {
  const patient = newPatient();
  // The medicines stand in a text that is JSON itself, so a second `JSON.stringify` puts a
  // backslash before its quotes. The pattern looks for these backslashes and therefore finds only
  // names inside that inner text.
  const renewedBy = (code: string) =>
    [...JSON.stringify(write(patient, code, ['prescription'])).matchAll(/\\"name\\":\\"(.*?)\\"/g)].map(
      ([, name]) => name,
    );
  expect(renewedBy('WEBER')).toEqual(['Candesartan 8 mg']);
  expect(renewedBy('PETROV')).toEqual(['Candesartan 8 mg', 'Levothyroxine 50 mcg']);
  expect(renewedBy('MARTIN')).toEqual([]);
  const items = (patient.records('treatment') as unknown as Treatment[]).flatMap((treatment) => treatment.items);
  const candesartan = items.find(({ name }) => name.startsWith('Candesartan'))!;
  // Ends the medicine in the patient's own record, so the same doctor, who renewed it above, now
  // has nothing left to renew.
  Object.assign(candesartan, { isActive: false, dateCompleted: new Date().toISOString() });
  expect(renewedBy('WEBER')).toEqual([]);
});

test.each(['en', 'de', 'bg'])('what a doctor finds is of the own field, and stands in the record: %s', (language) => {
  const patient = newPatient(language);
  const found = (code: string) => {
    // A doctor who finds nothing may send no card or one without a conclusion. Both give
    // `undefined`, as expected of the last two.
    const [{ conclusion } = {}] = write(patient, code, ['diagnosis']);
    return conclusion && JSON.parse(String(conclusion)).name;
  };
  expect(['WEBER', 'MARTIN', 'D1010', 'KOLEVA'].map(found)).toEqual([
    expect.stringContaining(inLanguage(bloodPressure.name, language)),
    expect.stringContaining(inLanguage(knee.name, language)),
    undefined,
    undefined,
  ]);
});

test.each([
  [4, false],
  [16, true],
])('at %i the paediatrician prescribes medicines: %s', (age, isMedicated) => {
  const patient = newPatient();
  // Born on 1 January, the child has already reached the given age on whatever day the test runs.
  addMember(patient, { firstName: 'Tom', birthDate: { day: 1, month: 1, year: new Date().getFullYear() - age } });
  // The family keeps the order in which members were added, so the last entry is Tom.
  const [id, tom] = [...patient.family].at(-1)!;
  collection(tom, 'condition').add({ name: dust.name.en, isActive: true, severity: 2 });
  for (const word of ['prescription', 'diagnosis'])
    expect(JSON.stringify(write(patient, 'ROSSI', [word], id)).includes('dosage'), word).toBe(isMedicated);
});

test('places, prices and times are the doctor’s own', () => {
  const patient = newPatient();
  const booked = (word: string) => write(patient, 'MARTIN', [word])[0]!.customMessageData!.ordavioApt!;
  const { aptVideoPrice, videoPaid } = booked('appointment');
  // An appointment that was only requested isn't paid yet.
  expect([aptVideoPrice, videoPaid]).toEqual([{ price: 52.5, sign: 'GBP' }, undefined]);
  const visit = booked('visit');
  expect(visit.aptClinic).toBe('Joint and Sports Clinic');
  // `getDay` gives 0 for Sunday and 6 for Saturday, and both leave 0 when divided by 6. Monday to
  // Friday, 1 to 5, don't, so the visit must be on a weekday.
  expect(new Date(visit.aptDate).getDay() % 6).not.toBe(0);
});
