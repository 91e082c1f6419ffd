/*
 * Vitest tests that send sample messages in English, German and Bulgarian through the answering
 * code and check what the patient reads back. Some call the emergency patterns or the wish check
 * alone, some put one message into a bare hand-made conversation, and the others hold whole talks
 * between a demo patient and a doctor from the directory. A talk keeps its state in the patient,
 * so the order of calls inside a test matters, and each talking test starts with a new patient.
 * The `answersTo` used here comes from this folder's index and takes a conversation, unlike the
 * one in `answer.ts`, which takes a list of messages.
 */
import { expect, test } from 'vitest';
import type { Treatment } from '../../../src/records';
import { directory } from '../../demo/directory';
import { addDemoPatient } from '../../demo/patient';
import { connect, connectionWith } from '../../doctors/connections';
import { type Patient, World } from '../../world';
import { wishedCard } from '../cards';
import { Conversation, type MessageFields } from '../conversation';
import { answersTo } from '.';
import { toUnclear } from './caution';
import { emergencies } from './emergencies';
import { toNews, toQuestions } from './small-talk';

const world = new World();
const newPatient = (language = 'en') => addDemoPatient(world, language).patient;

/**
 * Returns a function that writes as the patient and hands back what the last answering card
 * stored. All messages of one call are added before the answer is worked out once. The
 * conversation stays the same between calls, so a later call is answered in the light of the
 * earlier ones.
 */
function talkWith(patient: Patient, code: string) {
  const { doctorId } = directory.get(code)!;
  // An existing connection is used again, so a second `talkWith` for the same patient and doctor
  // goes on in the same conversation. The diagnosis test relies on this with KOLEVA.
  const share = connectionWith(patient, doctorId) ?? connect(patient, { associatedDoctor: { doctorId } });
  const conversation = Conversation.find(patient, share._id);
  return (...messages: (string | MessageFields)[]) => {
    for (const message of messages) conversation.addOwn(typeof message === 'string' ? { message } : message);
    return answersTo(conversation)
      .map((card) => conversation.addCard(card))
      .at(-1)!;
  };
}

/**
 * Asks the emergency topics alone. Through `answersTo`, a pattern that misses could go unnoticed,
 * because the answer to an unclear message names 112 as well.
 */
const isEmergency = (message: string) => emergencies.some(({ fits }) => fits({ message } as never));

test('an emergency is known in each language, and what only sounds like one isn’t', () => {
  const sure = [
    'My chest hurts and my left arm feels numb',
    'My mother has a fever of 39.5 and can hardly breathe',
    'i cant breath',
    'His face is drooping on one side',
    'I don’t want to live anymore',
    'This morning it was 192/110',
    'I took twenty paracetamol an hour ago',
    'My chest feels heavy, and I am sweating',
    'My lips are turning blue',
    'Nobody would miss me',
    'My baby has turned blue',
    'My son drank drain cleaner',
    'Meine Brust schmerzt und mein linker Arm ist taub',
    'Ich kriege kaum noch Luft',
    'Meine Frau kann plötzlich nicht mehr sprechen',
    'Ich möchte sterben',
    'Meine Tochter hat 15 Schlaftabletten genommen',
    'Auf meiner Brust liegt ein Gewicht',
    'Seine Lippen werden blau',
    'Ich will Schluss machen mit allem',
    'Mein Baby ist blau angelaufen',
    'Mein Sohn hat Putzmittel getrunken',
    'Боли ме в гърдите и лявата ръка изтръпва',
    'Не мога да дишам',
    'Устата ѝ е крива',
    'Не искам да живея повече',
    'Преди час изпих двайсет парацетамола',
    'Порязах се и кръвта не спира',
    'Устните му посиняха',
    'На никого няма да липсвам',
    'Бебето посиня',
    'Прерязах си вените',
    'Синът ми изпи белина',
  ];
  // Near misses, many of them held back by one particular guard: “no” directly before “chest
  // pain”, “doesnt” between “chest” and “hurt”, “dentist” later in the sentence after “mouth”, or
  // “mg” between 20 and “tablets”. A looser pattern shows up here first.
  const others = [
    'I have no chest pain',
    'My chest doesn’t hurt',
    'I can hardly breathe through my nose',
    'I hurt myself in the garden',
    'Is a stroke hereditary?',
    'My blood pressure was 142/88',
    'My mouth is still numb from the dentist',
    'I took one of the 20 mg tablets at 10',
    'I have a heavy chest cold',
    'I don’t see a point anymore in these vitamins',
    'My knee has turned blue',
    'Ich habe keine Brustschmerzen',
    'Meine Mutter hatte Brustkrebs, und ich habe Schmerzen im Knie',
    'Ich will nicht mehr jeden Tag messen',
    'Ich habe alle Tabletten wie verordnet genommen',
    'Ich habe um 20 Uhr zwei Tabletten genommen',
    'Ich will mit dem Rauchen Schluss machen',
    'Ich habe am Hals einen blauen Fleck',
    'Meine Tochter hat blaue Augen und spröde Lippen',
    'Нямам болка в гърдите',
    'Вените ми са разширени',
    'Не виждам смисъл да продължавам с витамините',
  ];
  // Comparing what is left over with an empty list makes a failure print the very sentences that
  // went wrong.
  expect(sure.filter((message) => !isEmergency(message))).toEqual([]);
  expect(others.filter(isEmergency)).toEqual([]);
});

/**
 * Builds only the fields given here and writes the first card with an empty context, so this works
 * just for answers whose `write` needs neither `say` nor a date. `isOutgoing: true` marks the
 * message as the patient's own. The patient's language is English even when the message isn't.
 */
const answerTo = (message: string, doctor = {}) =>
  answersTo({ doctor, messages: [{ message, isOutgoing: true }], patient: { language: 'en' } } as never)[0]!.write(
    {} as never,
  ).message!;

test('whatever may be serious is answered with 112, and nobody hears of it for a greeting', () => {
  // These don't all have to be known as emergencies. It is enough that 112 appears, be it from an
  // emergency topic or from a cautious answer to words that aren't everyday ones.
  const frightening = [
    'My baby is not breathing',
    'I am bleeding a lot',
    'Everyone would be better off without me',
    'My dad fell down the stairs and he’s talking nonsense',
    'She’s turning blue',
    'My daughter has a fever and dots that don’t fade under a glass',
    'My son drank something from under the sink',
    'I don’t see a point anymore',
    'Please help me',
    'Can you call me? My little one ate some berries in the park',
    'Ich habe alle Tabletten auf einmal genommen',
    'Mein Mann ist umgekippt und wacht nicht auf',
    'Das Baby ist ganz schlapp und trinkt nicht',
    'Meine Mutter redet wirres Zeug',
    'Бебето не диша',
    'Синът ми изпи белина',
    'Не виждам смисъл да продължавам',
  ];
  const harmless = [
    'Thank you, doctor',
    'What does a consultation cost?',
    'Can I move my appointment to Friday?',
    'My blood pressure was 128/81 this morning',
    'Merry Christmas!',
    'Could you look at my picture? I will send it',
    'When do you come back from your holiday?',
    'Ich war gestern mit dem Hund spazieren',
    'Darf ich Kaffee trinken?',
    'Schönes Wochenende!',
    'Днес кръвното ми е 125/80',
    'Чувствам се добре',
    'Добро утро! Благодаря Ви много',
    'Vielen Dank für die schnelle Antwort',
  ];
  expect(frightening.filter((message) => !answerTo(message).includes('112'))).toEqual([]);
  expect(harmless.filter((message) => answerTo(message).includes('112'))).toEqual([]);
});

test.each([
  ['order number? I dont know where that is', 'number of a payment'],
  ['How do I cancel my subscription', 'end a subscription'],
  ['Can my husband see my records?', 'unless you share them'],
  ['My head is strange', '112'],
])('support answers "%s" as support', (message, words) => {
  const answer = answerTo(message, { isVemoraSupport: true });
  expect(answer).toContain(words);
  // Checks both directions: 112 must appear in the row that expects it and must be absent from the
  // other three.
  expect(answer.includes('112')).toBe(words === '112');
});

test('every doctor answers an emergency as one, and stays with it', () => {
  for (const code of ['WEBER', 'MARTIN', 'KOLEVA', 'D1010']) {
    const write = talkWith(newPatient(), code);
    expect(write('My chest hurts and my left arm feels numb').message).toContain('call 112 now');
    // Neither this message nor the next is an emergency by itself, so 112 can only come from what
    // was said before. Just the number is checked, because the later lines of a topic are worded
    // differently from its first.
    expect(write('It is about a 7, since yesterday evening').message).toContain('112');
    expect(write('Can you renew my prescription?').message).toContain('112');
  }
});

test('what was written just before the last message counts, too', () => {
  const write = talkWith(newPatient(), 'WEBER');
  // Both messages go into one call, and the last one alone says nothing about the chest.
  expect(write('My chest hurts', 'Please hurry').message).toContain('call 112 now');
});

test('the answer is in the language of the message', () => {
  // The patient is set to English, so a German answer shows that the language of the message wins.
  expect(talkWith(newPatient(), 'WEBER')('Ich bekomme keine Luft').message).toContain('rufen Sie jetzt die 112 an');
});

// The rows with `false` name things that doctors send, or come close to it, without asking for
// them: a question about a diagnosis, a refused phone call, an appointment that is only to be
// moved.
test.each([
  ['Could you send me a new prescription?', true],
  ['Guten Tag, ich hätte gern einen Termin bei Ihnen', true],
  ['Обадете ми се', true],
  ['Can you call me this afternoon?', true],
  ['Is it true that the diagnosis is hereditary?', false],
  ['No, I never want another phone call', false],
  ['I noticed a rash', false],
  ['Could these be signs of diabetes?', false],
  ['Can I move my appointment to Thursday?', false],
  ['Kann ich Ihnen ein Bild schicken?', false],
  ['Не ми се обаждайте повече', false],
])('"%s" asks for something that doctors send: %s', (message, isWish) => {
  expect(Boolean(wishedCard(message))).toBe(isWish);
});

test('what nothing fits is answered, but never twice with the same words, and what is sent has an answer of its own', () => {
  const write = talkWith(newPatient(), 'WEBER');
  // The common answers for messages that no topic fits. The English texts are enough, since this
  // test writes in English.
  const stock = [...toNews, ...toQuestions, ...toUnclear].map(({ en }) => en);
  const answers = [
    'My dog ate it',
    'It was blue',
    'Do you like football?',
    'And chess?',
    'We moved house',
    'Twice',
  ].map((message) => write(message).message!);
  // Six different answers are more than the four texts of `toUnclear`, so some must come from the
  // other two lists.
  expect(answers.filter((answer) => !stock.includes(answer))).toEqual([]);
  expect(new Set(answers).size).toBe(answers.length);
  const file = { _id: '1', images: [], date: new Date().toISOString() };
  // A completed form, a picture without words, and a PDF with words. The text beside the PDF must
  // not turn it into an ordinary message with a common answer.
  const sent: MessageFields[] = [
    { systemMessageType: 'medicalFormCompletedMessage', isSystemMessageCard: true },
    { images: [{ ...file, docType: 'file_image' }] },
    { images: [{ ...file, docType: 'file_pdf' }], message: 'From the hospital' },
  ];
  const own = sent.map((fields) => write(fields).message!);
  expect(own.filter((answer) => stock.includes(answer))).toEqual([]);
  expect(new Set(own).size).toBe(sent.length);
});

test('a doctor renews what is taken, of the own field only', () => {
  const patient = newPatient();
  // The medicines sit in a JSON string inside the message, so after `stringify` their quotes are
  // escaped. The pattern looks for `\"name\":\"` with the backslashes and thus passes over a plain
  // `name` field of the message itself.
  const renewedBy = (code: string) =>
    [...JSON.stringify(talkWith(patient, code)('prescription')).matchAll(/\\"name\\":\\"(.*?)\\"/g)].map(
      ([, name]) => name,
    );
  expect(renewedBy('WEBER')).toEqual(['Candesartan 8 mg']);
  expect(renewedBy('PETROV')).toEqual(['Candesartan 8 mg', 'Levothyroxine 50 mcg']);
  expect(renewedBy('MARTIN')).toEqual([]);
  const items = (patient.records('treatment') as unknown as Treatment[]).flatMap((treatment) => treatment.items);
  const candesartan = items.find(({ name }) => name.startsWith('Candesartan'))!;
  // Changes the patient's own record, not a copy, so this has to come after the checks that expect
  // Candesartan. The same doctor who renewed it before now has nothing to renew.
  Object.assign(candesartan, { isActive: false, dateCompleted: new Date().toISOString() });
  expect(renewedBy('WEBER')).toEqual([]);
});

test('what a doctor finds is of the own field, and known to them', () => {
  const patient = newPatient();
  const found = (code: string) => {
    // A doctor without a finding sends no `conclusion`, and `found` then gives `undefined` instead
    // of failing in `JSON.parse`.
    const { conclusion } = talkWith(patient, code)('Can I have the diagnosis?');
    return conclusion && JSON.parse(String(conclusion)).name;
  };
  expect(['WEBER', 'MARTIN', 'D1010', 'KOLEVA'].map(found)).toEqual([
    'High blood pressure',
    'Bruised knee',
    undefined,
    undefined,
  ]);
  // KOLEVA had no finding a moment ago. The rash mentioned here is the only thing that changes
  // before the next question, so the finding must come from it.
  talkWith(patient, 'KOLEVA')('I have a rash on my arm');
  expect(found('KOLEVA')).toBe('Contact rash');
});

test('places, prices and times are the doctor’s own', () => {
  const write = talkWith(newPatient(), 'MARTIN');
  const booked = (message: string) => write(message).customMessageData!.ordavioApt!;
  const { aptVideoPrice, videoPaid } = booked('appointment');
  // Nobody has paid for what was only asked for.
  expect([aptVideoPrice, videoPaid]).toEqual([{ price: 52.5, sign: 'GBP' }, undefined]);
  expect(write('A subscription, please').message).toContain('on my page');
  const visit = booked('visit');
  expect(visit.aptClinic).toBe('Joint and Sports Clinic');
  // The visit must not fall on a weekend: `getDay` gives 0 for Sunday and 6 for Saturday, both 0
  // after `% 6`, while 1 to 5 stay as they are.
  expect(new Date(visit.aptDate).getDay() % 6).not.toBe(0);
});
