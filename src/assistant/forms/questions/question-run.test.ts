/*
 * Plays a patient who fills in forms: `QuestionRun` asks through a `DomService`, and the tests
 * answer with the values that its widgets would return. `cases` serves both as the form and as the
 * source of inputs and expected answers. `device` keeps one store of progress, while its `open`
 * starts a new chat and run on that store, so leaving a form is simply opening it again. After
 * each answer or step back, a test has to await `isReady` before it reads the question. The last
 * tests check `prepareQuestions` alone.
 */
import { expect, test, vi } from 'vitest';
import { fakeServices } from '../../../shell/fake-services';
import type { FilesAnswerViewModel } from '../../chat/answers/files-answer-view-model';
import { DomService } from '../../chat/dom-service';
import type { FormQuestion } from '../../model/medical-form';
import { fakeDevice } from '../fake-device';
import { MedicalFormSavingService } from '../medical-form-saving-service';
import { prepareQuestions } from './prepare-questions';
import { QuestionRun } from './question-run';

const image = (_id: string) => ({ _id, images: [{ _id, name: `${_id}.jpg` }], date: '2026-01-01' });
const doctor = { name: 'Dr. Weber', specialty: 'Cardiology', userId: 'd1', avatarId: 'a1' };

/** Questions, each with the value that its control returns and the expected answer in the form. */
const cases: [FormQuestion, unknown, object | undefined][] = [
  [{ type: 'form_bot_message', q: 'Welcome' }, undefined, undefined],
  [{ type: 'freetext', q: 'Why?', id: 'why' }, { text: 'Pain' }, { a: 'Pain', id: 'why' }],
  [
    { type: 'singlechoice', q: 'Smoker?', id: 'smokes', choices: ['Yes', 'No'] },
    2,
    { a: 'No', answerData: 1, id: 'smokes' },
  ],
  [{ type: 'freetext', q: 'How many?', condition: { id: 'smokes', eq: 'Yes' } }, undefined, undefined],
  [
    { type: 'multichoice', q: 'Ill?', choices: [{ text: 'Flu', id: 'flu' }, 'Cold', 'Asthma'], hiddenForPatient: true },
    [0, 2],
    { a: 'Flu, Asthma', answerData: ['flu', 2], hiddenForPatient: true },
  ],
  [{ type: 'multichoice', q: 'Well?', choices: ['Very'], noneOfTheseText: 'No' }, [], { a: 'No', answerData: [] }],
  [
    { type: 'select_from_range', q: 'Pain?', choices: ['1', '2'], minText: 'low', maxText: 'high' },
    1,
    { a: '1', answerData: 0 },
  ],
  [
    { type: 'select_doctor', q: 'Doctor?', answer_action: 'book_doctor' },
    doctor,
    { a: 'Dr. Weber, Cardiology', answerData: doctor, answerAction: 'book_doctor' },
  ],
  [
    { type: 'select_value', q: 'Food?', values: ['Meat', 'Fish'] },
    { text: 'Fish', values: ['Fish'] },
    { a: 'Fish', answerData: { values: ['Fish'] } },
  ],
  [
    { type: 'form_file_upload', q: 'One?' },
    { answerImages: [image('i1')] },
    {
      a: '1 attached file',
      answerAction: 'attached_files',
      answerData: { answerImages: [{ _id: 'i1', formImgIndex: 0 }] },
    },
  ],
  [
    { type: 'form_select_date', q: 'When?' },
    new Date(2020, 3, 3),
    { a: '03 Apr 2020', answerData: { date: new Date(2020, 3, 3).toISOString() } },
  ],
  [
    { type: 'form_file_upload', q: 'More?' },
    { answerImages: [image('i2'), image('i3')] },
    {
      a: '2 attached files',
      answerData: {
        answerImages: [
          { _id: 'i2', formImgIndex: 1 },
          { _id: 'i3', formImgIndex: 2 },
        ],
      },
    },
  ],
  [
    { type: 'signature', q: 'Sign' },
    'data:image/svg+xml,x',
    {
      a: 'Attached signature',
      answerAction: 'attached_signature',
      answerData: { signatureData: { signature: 'data:image/svg+xml,x' } },
    },
  ],
  [{ type: 'from_the_future', q: 'Unknown' }, undefined, { q: 'Unknown' }],
  [{ type: 'freetext', q: 'Last?' }, { text: 'No' }, { a: 'No' }],
];
const questions = cases.map(([question]) => question);
/**
 * Keyed by the text of the question, so no two cases may share a text. Entries whose value is
 * `undefined` still count for `has`, which is how `answer` recognizes a question of this form.
 */
const inputs = new Map(cases.map(([{ q }, input]) => [q, input]));

/** Waits until the chat asks the next question, or shows the button that ends the form. */
const isReady = (chat: DomService) => vi.waitUntil(() => chat.isWaiting, { interval: 1 });

/** Simulates a device on which the form is opened again and again. */
function device() {
  const services = fakeServices({
    imageService: { uploadAndSaveImages: async () => [image('new')] },
    storageService: fakeDevice().storageService,
  });
  // Made once per device, so each `open` finds what the ones before it have stored.
  const progress = new MedicalFormSavingService(services, 'm1');
  const asked: string[] = [];

  async function open(form = questions) {
    const chat = new DomService(services);
    const run = new QuestionRun(chat, {
      questions: prepareQuestions(form, []),
      doneLabel: 'Send',
      pause: 0,
      saved: progress.getAnsweredQuestions(),
      progress,
    });
    // Isn't awaited, because it doesn't resolve until the closing button is pressed. `open` hands
    // the promise out inside an object, since an async function that returned it directly would
    // wait for it too.
    const result = run.run();
    await isReady(chat);
    const question = () => chat.groups.findLast(({ side }) => side === 'bot')!.rows.at(-1)!.text!;
    return {
      chat,
      result,
      question,
      /** Answers the next `count` questions, by default all, with the values from `inputs`. */
      async answer(count = Infinity) {
        // With the default, `left` stays `Infinity`, so the loop ends when the latest bot text
        // isn't in `inputs`, which happens at the end of the form.
        for (let left = count; left > 0 && inputs.has(question()); left--) {
          asked.push(question());
          chat.answer(inputs.get(question()));
          await isReady(chat);
        }
      },
      /** Presses the button that ends the form. */
      async end() {
        chat.answer();
        return result;
      },
    };
  }
  return { asked, open, progress };
}

test('every kind of question has its answer, and documents their order', async () => {
  const form = await device().open();
  await form.answer();
  const { formAnswers, formImages } = await form.end();
  // Cases without an expected answer drop out: 'Welcome' only shows a text, and 'How many?' is
  // skipped, since place 2 at 'Smoker?' means 'No' while its condition wants 'Yes'. That leaves 13
  // of 15.
  const expected = cases.flatMap(([{ q }, , answer]) => (answer ? { q, ...answer } : []));
  expect(formAnswers).toMatchObject(expected);
  expect(formAnswers).toHaveLength(expected.length);
  // The index runs on through the whole form: 'One?' takes 0, and 'More?' goes on with 1 and 2
  // although a date is asked between them.
  expect(formImages.map(({ _id, formImgIndex }) => [_id, formImgIndex])).toEqual([
    ['i1', 0],
    ['i2', 1],
    ['i3', 2],
  ]);
});

test('left at any question, the form goes on there: no answer is lost, and none asked for twice', async () => {
  const whole = await device().open();
  await whole.answer();
  const expected = await whole.end();
  const { asked, open } = device();
  for (;;) {
    // Each round opens the form, answers one question and abandons the run, whose promise stays
    // pending. Only the round that finds no question left presses the button.
    const { answer, end, question } = await open();
    if (inputs.has(question())) await answer(1);
    else {
      // The round trip through JSON drops properties that are `undefined`, which may differ
      // between answers kept in memory and answers read back from storage.
      expect(JSON.parse(JSON.stringify(await end()))).toEqual(JSON.parse(JSON.stringify(expected)));
      break;
    }
  }
  expect(asked).toEqual([...new Set(asked)]);
});

test('taking back leads to the last question that was answered, with what was answered', async () => {
  const { open, progress } = device();
  const { answer, chat, question } = await open();
  await answer(3);
  expect(question()).toBe('Well?');
  chat.onUndo();
  await isReady(chat);
  expect([question(), chat.widget!.props]).toMatchObject(['Ill?', { chosen: [0, 2] }]);
  chat.onUndo();
  await isReady(chat);
  // 'How many?' lies between the two but was skipped, so one step back passes over it. Single
  // choices count from 1, hence 2 for 'No'.
  expect([question(), chat.widget!.props]).toMatchObject(['Smoker?', { chosen: 2 }]);
  chat.onUndo();
  await isReady(chat);
  // A text goes back into the chat's text box, not into a widget. Of the answered questions, the
  // store now holds just 'Welcome', because each step back also removes there what it takes back.
  expect([question(), chat.text, progress.getAnsweredQuestions().map(({ q }) => q)]).toEqual([
    'Why?',
    'Pain',
    ['Welcome'],
  ]);
  chat.onUndo();
  await isReady(chat);
  // Going back from the first question that takes an answer removes 'Welcome' too and asks both
  // again. The exact list shows that no old bubble stays behind.
  expect(chat.groups.flatMap(({ rows }) => rows.map(({ text }) => text))).toEqual(['Welcome', 'Why?']);
});

test('whoever takes answers back and leaves finds them again, and what was uploaded without going on', async () => {
  const { open } = device();
  const first = await open();
  await first.answer(3);
  for (let times = 0; times < 3; times++) {
    first.chat.onUndo();
    await isReady(first.chat);
  }
  const again = await open();
  expect([again.question(), again.chat.text]).toEqual(['Why?', 'Pain']);
  await again.answer(1);
  // The answer to 'Smoker?' was taken back two openings ago, so it has to outlast both the
  // reopening and the new answer to 'Why?'.
  expect((await open()).chat.widget!.props).toMatchObject({ chosen: 2 });

  const files = await open([{ type: 'form_file_upload', q: 'One?' }]);
  const { vm } = files.chat.widget!.props as { vm: FilesAnswerViewModel };
  await vm.upload();
  const { chat } = await open([{ type: 'form_file_upload', q: 'One?' }]);
  // This is the view model's own array, so removing an item from it has to reach the store without
  // another call.
  const { answerImages: kept } = (chat.widget!.props as { vm: FilesAnswerViewModel }).vm;
  expect(kept).toMatchObject([{ _id: 'new' }]);
  // Documents that were removed don't come back.
  kept.pop();
  const last = await open([{ type: 'form_file_upload', q: 'One?' }]);
  expect(last.chat.widget!.props).toMatchObject({ vm: { answerImages: [] } });
});

const signed = 'data:image/svg+xml,x';
test.each<[FormQuestion, unknown, object]>([
  [{ type: 'singlechoice', q: 'Smoker?', choices: ['Yes', 'No'] }, 2, { chosen: 2 }],
  [{ type: 'multichoice', q: 'Ill?', choices: ['Flu', 'Cold', 'Asthma'] }, [0, 2], { chosen: [0, 2] }],
  [{ type: 'form_select_date', q: 'When?' }, new Date(2020, 3, 3), { initial: new Date(2020, 3, 3).toISOString() }],
  [{ type: 'signature', q: 'Sign' }, signed, { signed }],
])('what is entered at $type is there again after a step back', async (question, entered, expected) => {
  const { chat } = await device().open([{ type: 'freetext', q: 'Why?' }, question]);
  const goOn = async () => {
    chat.answer({ text: 'Pain' });
    await isReady(chat);
  };
  await goOn();
  // Only reports a change without calling `chat.answer`, so the value exists just as an answer
  // that was begun.
  (chat.widget!.props as { onChange(value: unknown): void }).onChange(entered);
  chat.onUndo();
  await isReady(chat);
  await goOn();
  expect(chat.widget!.props).toMatchObject(expected);
});

const choice = (id: string, more: Partial<FormQuestion> = {}): FormQuestion => ({
  type: 'singlechoice',
  id,
  q: `${id}?`,
  choices: ['Yes', 'No'],
  ...more,
});

// Each row has a form that replaces `a`, `b`, `c` after `a` was answered with 'Yes' and `b` with
// 'No', and the question at which it should open. Answers are found by question, not by position:
// in another order both still count and `c?` comes next, while `a` with other choices is asked
// again.
test.each<[string, FormQuestion[], string]>([
  ['nothing else', [choice('a'), choice('b'), choice('c')], 'c?'],
  ['a new question before', [choice('new'), choice('a'), choice('b'), choice('c')], 'new?'],
  ['a new question between', [choice('a'), choice('new'), choice('b'), choice('c')], 'new?'],
  ['other choices', [choice('a', { choices: ['Maybe'] }), choice('b'), choice('c')], 'a?'],
  ['another order', [choice('b'), choice('a'), choice('c')], 'c?'],
  ['a question less', [choice('b'), choice('c')], 'c?'],
  ['a condition that holds now', [choice('a'), choice('b'), choice('x', { condition: { id: 'b', eq: 'No' } })], 'x?'],
  [
    'a condition that holds no more',
    [choice('a'), choice('b', { condition: { id: 'a', eq: 'No' } }), choice('c')],
    'c?',
  ],
])('a form that has changed since: %s', async (_name, changed, expected) => {
  const { open } = device();
  const before = await open([choice('a'), choice('b'), choice('c')]);
  before.chat.answer(1);
  await isReady(before.chat);
  before.chat.answer(2);
  await isReady(before.chat);
  const { chat, question } = await open(changed);
  expect(question()).toBe(expected);
  if (expected === 'new?') {
    chat.answer(1);
    await isReady(chat);
    expect(question()).toBe(changed[0]!.id === 'new' ? 'a?' : 'b?');
    // Old answers behind the new question aren't lost but filled in: place 1 for `a`, or place 2
    // for `b`.
    expect(chat.widget!.props).toMatchObject({ chosen: changed[0]!.id === 'new' ? 1 : 2 });
  }
});

test.each<[string, Partial<FormQuestion>, string[]]>([
  ['a yes', { sub: { q: 'Which?' } }, ['Yes']],
  ['a no', { sub_no: { q: 'Which?' } }, ['No']],
  [
    'a yes with an id',
    {
      sub: { q: 'Which?' },
      choices: [
        { text: 'Yes', id: 'y' },
        { text: 'No', id: 'n' },
      ],
    },
    ['y'],
  ],
])('an old kind of question asks more after %s', (_name, more, [eq]) => {
  // Without an id of its own, the question gets a generated one, because the condition of the
  // follow-up question has to refer to it. `eq` is the id of the choice where it has one,
  // otherwise its text.
  const prepared = prepareQuestions([choice('x', { id: undefined, type: 'yes_no', ...more })], []);
  expect(prepared).toMatchObject([
    { type: 'singlechoice', id: 'converted-question-0' },
    { type: 'freetext', q: 'Which?', condition: { id: 'converted-question-0', eq } },
  ]);
});

test.each([
  ['40', 40, true],
  ['40', '41', false],
  [undefined, null, true],
  [undefined, 'x', false],
])('a question for people whose detail is %j, with %j wanted: %j', (own, value, expected) => {
  // `undefined` stands for a patient who has no such detail at all. That matches a wanted `null`,
  // just as '40' matches the number 40.
  const patientProps = own === undefined ? [] : [{ name: 'age', label: 'Age', value: own }];
  const question = choice('x', { propertyCondition: { prop: 'age', value } });
  expect(prepareQuestions([question], patientProps)).toHaveLength(Number(expected));
});
