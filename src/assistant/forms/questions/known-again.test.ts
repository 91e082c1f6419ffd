/*
 * Checks that stored answers and unsent texts return to their own questions when a form is opened
 * again after it, its language or the patient's gender has changed. `ways` writes the same pairs
 * of questions in three styles, since the way a question is recognized depends on its ids.
 * `device` keeps one storage for all openings of a form. Its `open` starts a run on the stored
 * progress, and `fill` answers what is still open and reports which texts had to be written again.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { texts } from '../../../localization';
import { fakeServices } from '../../../shell/fake-services';
import { DomService } from '../../chat/dom-service';
import type { FormQuestion } from '../../model/medical-form';
import { fakeDevice } from '../fake-device';
import { MedicalFormSavingService } from '../medical-form-saving-service';
import { prepareQuestions } from './prepare-questions';
import { QuestionRun } from './question-run';

/**
 * `open` changes the language in the shared `texts`, so it is set back after each test.
 */
const { _language } = texts;
afterEach(() => {
  Object.assign(texts, { _language });
});

const illnesses = {
  en: { pregnancy: 'Pregnant?', pressure: 'High pressure?', sugar: 'Diabetes?', asthma: 'Asthma?' },
  de: { pregnancy: 'Schwanger?', pressure: 'Hoher Druck?', sugar: 'Zucker?', asthma: 'Luftnot?' },
};
type Illness = keyof (typeof illnesses)['en'];

interface Form {
  about: Illness[];
  at?: keyof typeof illnesses;
  gender?: string;
}

/** Returns two questions about an illness. The second one has the same text for every illness. */
const pair = (illness: Illness, at: keyof typeof illnesses): [FormQuestion, FormQuestion] => {
  // This is false for the other illnesses, and spreading false adds no property, so everybody is
  // asked those questions.
  const people = illness === 'pregnancy' && { propertyCondition: { prop: 'gender', value: 'Female' } };
  const choices = at === 'en' ? ['Yes', 'No'] : ['Ja', 'Nein'];
  return [
    { type: 'singlechoice', q: illnesses[at][illness], choices, ...people },
    { type: 'freetext', q: at === 'en' ? 'Since when?' : 'Seit wann?', ...people },
  ];
};

/** Different ways in which doctors write a form with these questions. */
const ways: Record<string, typeof pair | ((...about: Parameters<typeof pair>) => FormQuestion[])> = {
  'with ids': (illness, at) => {
    // Only the first question gets an id. The follow-up is recognized through its condition, which
    // names that id.
    const [has, since] = pair(illness, at);
    return [
      { ...has, id: illness },
      { ...since, condition: { id: illness, eq: has.choices![0] } },
    ];
  },
  'of an older kind': (illness, at) => {
    const [has, since] = pair(illness, at);
    return [{ ...has, type: 'yes_no', sub: { q: since.q } }];
  },
  'without ids': pair,
};

/** Simulates a device on which a form is left and opened again. */
function device(way: string) {
  const services = fakeServices({ storageService: fakeDevice().storageService });
  const progress = new MedicalFormSavingService(services, 'm1');

  async function open({ about, at = 'en', gender = 'Female' }: Form) {
    // The language has to be set before `prepareQuestions`, because the keys of the questions
    // contain it.
    texts._language = at;
    const chat = new DomService(services);
    const form = about.flatMap((illness) => ways[way]!(illness, at));
    const questions = prepareQuestions(form, [{ label: '', name: 'gender', value: gender }]);
    const saved = progress.getAnsweredQuestions();
    const run = new QuestionRun(chat, { questions, doneLabel: 'Send', pause: 0, saved, progress });
    void run.run();
    const isReady = () => vi.waitUntil(() => chat.isWaiting, { interval: 1 });
    await isReady();
    // "Since when?" doesn't name its illness, so this takes the last illness named up to `index`.
    // With `about` as pressure and sugar, index 1 gives pressure and index 3 gives sugar.
    const illnessAt = (index: number) => {
      const named = questions.slice(0, index + 1).flatMap(({ q }) => about.filter((one) => illnesses[at][one] === q));
      return named.at(-1)!;
    };
    return {
      chat,
      run,
      /** Returns the illness that the current question is about; undefined at the end of the form. */
      asked: () => (questions[run.answered.length] ? illnessAt(run.answered.length) : undefined),
      // Waits until the chat is ready for input again, since the next question appears
      // asynchronously.
      async press(button: () => void) {
        button();
        await isReady();
      },
      /** Returns each answer in writing with its illness. */
      written: () => run.answered.flatMap(({ a, type }, index) => (type === 'freetext' ? [[illnessAt(index), a]] : [])),
    };
  }

  /** Answers all open questions. Returns the illnesses for which a text had to be written. */
  async function fill(form: Form) {
    const { asked, chat, press, written } = await open(form);
    const again: Illness[] = [];
    for (let illness = asked(); illness; illness = asked())
      if (chat.isWriting) {
        // A text that is already in the box was found again and is sent as it is. Only an empty
        // box counts as asked again.
        if (!chat.text) again.push(illness);
        chat.text ||= `since ${illness}`;
        await press(() => chat.sendText());
      } else await press(() => chat.answer(1));
    // Each text names its illness, so an answer that has moved to another question with the same
    // wording is noticed here.
    for (const [illness, answer] of written()) expect(answer).toBe(`since ${illness}`);
    return again;
  }
  return { fill, open, progress };
}

const all: Illness[] = ['pregnancy', 'pressure', 'sugar', 'asthma'];
const less: Illness[] = ['pregnancy', 'sugar', 'asthma'];
const turned: Illness[] = ['pregnancy', 'sugar', 'pressure', 'asthma'];

// The last two columns list the illnesses whose text has to be written again, with ids and in the
// other two styles. Without ids, a key contains the words of the question before. When "pressure"
// is gone, the keys of sugar and asthma change too. Pregnancy is asked only of some people, so the
// keys of the others don't build on it, and another gender changes nothing for them.
test.each<[string, Form, Illness[], Illness[]]>([
  ['as it was', { about: all }, [], []],
  ['with a question less', { about: less }, [], ['sugar', 'asthma']],
  ['with a question less at the end', { about: all.slice(0, 3) }, [], []],
  ['in another order', { about: turned }, [], ['sugar', 'pressure', 'asthma']],
  ['for another sex', { about: all, gender: 'Male' }, [], []],
  ['in another language', { about: all, at: 'de' }, [], all],
  ['in another language and order', { about: turned, at: 'de' }, [], turned],
  ['in another language, with a question less', { about: less, at: 'de' }, [], less],
])('an answer stays with its question, or is asked for again: a form %s', async (_, changed, withIds, without) => {
  for (const way of Object.keys(ways)) {
    // Each style gets its own device, so that no answers of another style are found.
    const { fill } = device(way);
    expect(await fill({ about: all })).toEqual(all);
    expect([way, await fill(changed)]).toEqual([way, way === 'with ids' ? withIds : without]);
    // Going back to the first form requires no text again, so the changed form in between must not
    // have removed any answers.
    expect([way, await fill({ about: all })]).toEqual([way, []]);
  }
});

test.each(Object.keys(ways))('after steps back each text is where it was written: a form %s', async (way) => {
  const { asked, chat, press } = await device(way).open({ about: ['pressure', 'sugar'] });
  await press(() => chat.answer(1));
  chat.text = 'since pressure';
  await press(() => chat.sendText());
  await press(() => chat.answer(1));
  // Both follow-ups have the same wording, yet the text about pressure must not appear for sugar.
  expect([asked(), chat.text]).toEqual(['sugar', '']);
  chat.text = 'since sug';
  // The first step leads back to the choice for sugar, the second to the text about pressure. The
  // unfinished "since sug" has to survive both.
  for (let steps = 0; steps < 2; steps++) await press(() => chat.onUndo());
  expect([asked(), chat.text]).toEqual(['pressure', 'since pressure']);
  await press(() => chat.sendText());
  await press(() => chat.answer(1));
  expect([asked(), chat.text]).toEqual(['sugar', 'since sug']);
});

test.each<[string, Form, string]>([
  ['the same form', { about: ['pressure', 'sugar'] }, 'Ibupro'],
  ['another language', { about: ['pressure', 'sugar'], at: 'de' }, 'Ibupro'],
  ['another question in its place', { about: ['asthma', 'sugar'] }, ''],
])('what was being written is there with its question only: %s', async (_, form, text) => {
  const { open } = device('with ids');
  const first = await open({ about: ['pressure', 'sugar'] });
  await first.press(() => first.chat.answer(1));
  first.chat.text = 'Ibupro';
  first.run.keepText();
  const { asked, chat, press } = await open(form);
  // If the chat isn't at a text yet, the choice before it is answered first.
  if (!chat.isWriting) await press(() => chat.answer(1));
  expect([asked(), chat.text]).toEqual([form.about[0], text]);
});

test('answers that an earlier version has kept count while the form is the same', async () => {
  const { fill, progress } = device('without ids');
  const old = () => {
    // Without a key, `isSameQuestion` is false for every question, so these answers have to be
    // matched in another way.
    const answers = progress.getAnsweredQuestions().map(({ key: _, ...answer }) => answer);
    progress.restore({ answeredQuestions: answers });
  };
  await fill({ about: all });
  old();
  expect(await fill({ about: all })).toEqual([]);
  old();
  // With "pressure" gone, sugar and asthma no longer stand where they were answered. Pregnancy
  // still does, so its answer counts.
  expect(await fill({ about: less })).toEqual(['sugar', 'asthma']);
});
