/*
 * Plays whole conversations with the symptom checker and checks what it says, sends and reports.
 * `start` builds the checker on fake services, while functions of the real service compute the
 * replies, so expected questions and results depend on that service too. A `FakePatient` answers
 * by the text of the buttons, in the order in which the questions come. Views that open over the
 * chat take their choices from `finds`, and `sent` gives the bodies of the interview requests.
 * Time and storage are faked and reset around the tests.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { answerTo } from '../../../service/checker/botapi';
import { commonLabTests } from '../../../service/checker/lab-lists';
import type { Condition } from '../../records';
import { fakeServices } from '../../shell/fake-services';
import { RequestError } from '../../shell/requests/request-error';
import { plainCopy } from '../../toolkit';
import { fakeDevice } from '../forms/fake-device';
import type { BotPurpose } from './bot-run';
import { BotViewModel } from './bot-view-model';
import { FakePatient } from './fake-patient';
import { CommonLabTestList } from './labs/lab-tests';
import type { SymptomSummaryViewModel } from './results/symptom-summary-view-model';

// The date is 1 June 2026, as months count from 0. Expected ages follow from it: 2026 − 1968 = 58
// for Martha and 2026 − 2010 = 16 for Sofie.
beforeEach(() => void vi.useFakeTimers({ now: new Date(2026, 5, 1) }));
afterEach(() => void vi.useRealTimers());

const symptom = (name: string, isActive = true) => ({ name, isActive }) as Condition['symptoms'][0];
/**
 * An unnamed condition with one present symptom, dated 4 May 2026, unless `fields` says otherwise.
 */
const condition = (fields: Partial<Condition>) =>
  ({
    name: '',
    severity: 3,
    dateCreated: '2026-05-04T09:00:00Z',
    symptoms: [symptom('Cough')],
    ...fields,
  }) as Condition;

interface Facts {
  purpose?: BotPurpose;
  profile?: object;
  conditions?: Condition[];
  /** Choices that the patient makes in the search views, one after the other. */
  finds?: unknown[];
}

const martha = { firstName: 'Martha', lastName: 'Jensen', sex: 2, birthYear: 1968 };
const sofie = { sex: 2, birthYear: 2010 };

const { storage, storageService } = fakeDevice();
// The checker remembers the year of birth in this storage, which the tests share, so a leftover
// would change the next conversation.
afterEach(() => storage.clear());

/** Starts a symptom checker. Functions from the folder `service/checker` answer its requests. */
function start({ conditions = [], finds = [], profile = martha, purpose }: Facts = {}) {
  const postJSON = vi.fn(async (path: string, body: unknown): Promise<unknown> => {
    if (path === 'commonLabTests') return commonLabTests();
    return plainCopy(answerTo(plainCopy(body as Parameters<typeof answerTo>[0])));
  });
  // Martha is the signed-in user and gets the facts of the test. Other ids get Sofie's profile and
  // no conditions.
  const listsOf = (person: string) =>
    person === 'martha' ? { profile: [profile], condition: conditions } : { profile: [sofie], condition: [] };
  const requests = {
    postJSON: postJSON as never,
    apiUrl: (path: string) => path as never,
    ajax: (async (path: string, { person }: { person: string }) =>
      listsOf(person)[path.startsWith('profile') ? 'profile' : 'condition']) as never,
  };
  // The rest of the application shows another member of the family, and the symptom checker must not change that.
  const ofShown = listsOf('sofie');
  const active = { refresh: async () => ofShown.condition, problem: '', decode: (one: Condition) => one };
  const opened: object[] = [];
  // `setId` and `trackError` fail the test when called: the checker must neither switch the shown
  // profile nor run into an unexpected error.
  const services = fakeServices({
    activeProfileService: { getId: () => 'sofie', setId: (id) => expect.fail(id) },
    commonLabTests: new CommonLabTestList({ requests } as never),
    conditionRecords: { active: active as never },
    navigation: { navigate() {} },
    profileService: { profile: async () => ofShown.profile[0] as never },
    reports: { trackError: (error) => expect.fail(String(error)) },
    requests,
    site: { isOnLine: () => true },
    storageService,
    user: { id: 'martha' },
    viewService: {
      navigateToView: ((_view: object, model: object) => {
        opened.push(model);
        // Sets the choice as the search view would. An `undefined` in `finds` stands for a patient
        // who comes back without choosing; once `finds` is empty, the model is left as it is.
        if (finds.length) Object.assign(model, { chosen: finds.shift() });
        // The return comes in a later task, as with a real patient, and lets `visit` resolve.
        setTimeout(() => checker.onViewShown());
      }) as never,
    },
  });
  const checker = new BotViewModel(services, purpose);
  // Leaves out requests for the list of lab tests, so that `sent()[0]` is the first request of the
  // interview.
  const sent = () => postJSON.mock.calls.filter(([path]) => path === 'botapi').map(([, body]) => body as never);
  return { checker, opened, patient: new FakePatient(checker.domService), postJSON, sent };
}

/**
 * The card with the result has an `onShow` handler, which marks the end of the interview.
 */
const isOver = (patient: FakePatient) => 'onShow' in patient.card;

test('for oneself: what the profile says isn’t asked, and the answers lead to a result with all of them', async () => {
  const { checker, opened, patient, sent } = start({ finds: ['Headache'] });
  await patient.answer('Myself');
  expect(checker.hasUnsavedChanges()).toBe(false);
  await patient.answer('Add symptom');
  expect(checker.hasUnsavedChanges()).toBe(true);
  await patient.answer("I'm done adding", 'No, proceed forward');
  // A plain text presses one button, an array ticks several answers, and an empty array confirms
  // without ticking, which the summary records as "None of these".
  await patient.answer('High', 'Less than one day', ['One side'], ['Bright light', 'Noise'], []);
  await patient.answer(['Sensitivity to light', 'Nausea'], 'Less than one day', 'Low', 'Less than one day');
  // Answers the remaining questions with nothing ticked, so the test doesn't depend on how many
  // there are.
  while (!isOver(patient)) await patient.answer([]);
  // The result is there but hasn't been opened, so leaving would still lose it.
  expect(checker.hasUnsavedChanges()).toBe(true);

  (patient.card.onShow as () => void)();
  await vi.waitFor(() => expect(checker.hasUnsavedChanges()).toBe(false));
  const { person, summary } = opened.at(-1) as SymptomSummaryViewModel;
  expect(person).toBe('Martha Jensen · Female · Year of birth 1968');
  expect(summary).toMatchObject({ yearOfBirth: 1968, genderId: 2, specialties: ['Neurology'] });
  expect(summary.dsyn[0]).toEqual({ icd10: 'G43.909' });
  const [headache, ...others] = summary.present;
  // The summary starts with the period, although the patient was asked for the severity first.
  expect(headache!.details.map(({ answer }) => answer.present)).toMatchObject([
    [{ en: 'Less than one day' }],
    [{ en: 'High' }],
    [{ en: 'One side' }],
    [{ en: 'Bright light' }, { en: 'Noise' }],
    [{ noneOfTheseAnswer: { en: 'None of these', pl: 'Żadne z powyższych' } }],
  ]);
  expect(others.map(({ name }) => name)).toMatchObject([{ en: 'Sensitivity to light' }, { en: 'Nausea' }]);
  expect(summary.absent).toContainEqual({ name: expect.objectContaining({ en: 'Fever' }) });

  const [first, ...rest] = sent() as Record<string, unknown>[];
  expect(first).toMatchObject({ version: 'v4', type: 'map', data: { age: 58, gender: 'F', symptoms: ['Headache'] } });
  // With four further requests this expects three times `null` and then `summaryQuestions`: only
  // the last request asks for the summary questions.
  expect(rest.map(({ options }) => options)).toEqual([...rest.slice(1).map(() => null), { summaryQuestions: true }]);
  expect([first!.options, rest.some((body) => 'response' in body)]).toEqual([undefined, false]);
});

// Sofie is the profile shown in the application. "Myself" means her (16) when the checker opens
// from a condition or from a conversation shared for her, and otherwise the signed-in Martha (58).
test.each<[string, BotPurpose, number]>([
  ['the list', {}, 58],
  ['a condition', { condition: condition({ name: 'Migraine' }) }, 16],
  ['a conversation', { thread: { otherParticipant: { originalShare: {} } as never } }, 58],
  ['hers', { thread: { otherParticipant: { originalShare: { childId: 'sofie' } } as never } }, 16],
])('from %s "Myself" is whom it belongs to, whoever was looked at last', async (_from, purpose, age) => {
  const { patient, sent } = start({ purpose, finds: ['Fatigue'] });
  await patient.answer('Myself', 'Add symptom', "I'm done adding");
  // Some of these paths ask one more question before the first request. The last button moves on
  // without adding anything.
  if (!sent().length) await patient.answer(patient.choices!.at(-1)!);
  expect(sent()[0]).toMatchObject({ data: { age, isMyself: true } });
});

test('for a child: sex and year are asked, the year is remembered, and "Let’s start again!" begins anew', async () => {
  // The condition is Martha's. For someone else it isn't offered: after the year, the chat goes
  // straight to adding symptoms.
  const { patient, sent } = start({ finds: ['Fever'], conditions: [condition({})] });
  const child = ['Someone else', 'Male', '2018', 'Add symptom', "I'm done adding", 'No, proceed forward'];
  await patient.answer(...child, 'Medium', 'Less than one day');
  expect(patient.heard).toEqual(expect.arrayContaining(['What year was he born?', 'Since when does he have fever?']));
  while (!isOver(patient)) await patient.answer([]);
  // 2026 − 2018 = 8.
  expect(sent()[0]).toMatchObject({ data: { age: 8, gender: 'M', isMyself: false } });

  (patient.card.onRestart as () => void)();
  await patient.listen();
  // The list holds just the opening lines, so the restart has removed the earlier conversation.
  expect(patient.heard).toEqual([
    'Welcome to Vemora Chatbot. Let’s see what’s going on.',
    'Are you answering for yourself or someone else?',
  ]);
  await patient.answer('Someone else', 'Male');
  expect(storage.getItem('birthYearElseMale')).toBe('2018');
});

/**
 * A reply that stays pending, for a request that is still under way when the patient leaves.
 */
const later = new Promise(() => {});
// The first three rows reject; the others resolve with a body that is no usable reply. All must
// lead to the same message and the same button.
test.each<[string, () => unknown]>([
  ['refused', () => Promise.reject(new RequestError('No', 400))],
  ['without a line', () => Promise.reject(new RequestError('Offline', 0))],
  ['too late', () => Promise.reject(new RequestError('Late', 0, '', true))],
  ['with an error inside', async () => ({ error: true, request: { initialSymptoms: [], steps: [] } })],
  ['of the wrong form', async () => ({ request: { initialSymptoms: 'Fever' } })],
  ['that says nothing', async () => null],
])('each request that is answered %s comes again unchanged, as often as the patient wants', async (_how, answer) => {
  const { patient, postJSON, sent } = start({ finds: ['Rattling'] });
  await patient.answer('Myself', 'Add symptom', "I'm done adding");
  for (const presses of [['No, proceed forward'], ['Medium', 'Less than one day'], [[]], [[]], [[]]]) {
    const known = sent().length;
    // The next two requests fail and the third gets the real reply, so one press of "Try again"
    // isn't enough.
    postJSON.mockImplementationOnce(answer as never).mockImplementationOnce(answer as never);
    await patient.answer(...presses);
    if (patient.choices?.[0] !== 'Try again') continue;
    expect(patient.heard.at(-1)).toBe('There was a problem processing your request.');
    await patient.answer('Try again', 'Try again');
    // The message is withdrawn after the retry and doesn't pile up in the chat.
    expect(patient.heard).not.toContain('There was a problem processing your request.');
    // Of the three requests of this turn, the two repeats must equal the first, so a retry neither
    // loses nor doubles an answer.
    const [one, two, three] = sent().slice(known);
    expect([two, three]).toEqual([one, one]);
  }
  expect(isOver(patient)).toBe(true);
});

test('a run that was left draws nothing more and sends nothing', async () => {
  const { checker, patient, postJSON, sent } = start({ finds: ['Fever'] });
  const onClose = vi.fn();
  checker.bind('assistant-close', onClose);
  await patient.answer('Myself', 'Add symptom', "I'm done adding");
  postJSON.mockReturnValueOnce(later);
  await patient.answer('No, proceed forward');
  const { signal } = postJSON.mock.lastCall!.at(2) as unknown as { signal: AbortSignal };
  // Taken before the checker is disposed, to compare with what the chat holds afterwards.
  const { heard } = patient;
  checker.dispose();
  await patient.listen();
  // The pending request is aborted, no second one follows, the chat has no new lines and there is
  // nothing left to press.
  expect([signal.aborted, sent().length, patient.heard, patient.choices]).toEqual([true, 1, heard, undefined]);
  expect(onClose).toHaveBeenCalledOnce();
});

test('the newest condition without a name can be checked: with each symptom that it shows as present, once', async () => {
  const present = ['Cough', 'Fever', 'Chills'].map((name) => symptom(name));
  // "Fever" appears both as ended and as present, and counts as present. "Headache" has only
  // ended, so it isn't offered.
  const ended = [symptom('Fever', false), symptom('Headache', false)];
  const newest = condition({ symptoms: [...ended, ...present], dateCreated: '2026-05-05T09:00:00Z' });
  // None of these may be picked: one has a name, one has no present symptom, and the last is a day
  // older than `newest`.
  const others = [condition({ name: 'Flu' }), condition({ symptoms: ended }), condition({})];
  // 'fever' is already among the symptoms of the condition and 'headache' repeats 'Headache', so
  // of the three finds only 'Headache' is added. Case makes no difference.
  const { patient, sent } = start({ conditions: [newest, ...others], finds: ['fever', 'Headache', 'headache'] });
  await patient.answer('Myself');
  expect(patient.heard.at(-1)).toBe('Do you want to check symptoms of your latest condition?');
  expect((patient.card.condition as Condition).symptoms.map(({ name }) => name)).toEqual(['Fever', 'Cough', 'Chills']);
  // The button still says "Add symptom" after 'fever', because that find added nothing, and
  // changes to "Add another symptom" after 'Headache'.
  await patient.answer('Yes, check this condition', 'Add symptom', 'Add symptom', 'Add another symptom');
  await patient.answer("I'm done adding", 'No, proceed forward');
  expect(sent()[0]).toMatchObject({ data: { symptoms: ['Headache', 'Fever', 'Cough', 'Chills'] } });
});

const { tests, options } = commonLabTests();
const [{ name, tests: measured }] = tests as [(typeof tests)[0]];
/**
 * Has the form of a choice in the lab test view: the group's name, the code of its first test and
 * the possible answers.
 */
const haemoglobin = { name, loinc: measured[0]!.loinc, options };

// The leading `undefined` cancels the first view. The patient then adds the other kind, and the
// chat must still offer the cancelled one before it goes on.
test.each([
  ['Add symptom', [undefined, haemoglobin], ['Add lab result', 'High'], 'Do you want to add more symptoms?'],
  ['Add lab result', [undefined, 'Headache'], ['Add symptom'], 'Do you want to add lab results?'],
])('whoever cancels "%s" and adds something else can still do it', async (cancelled, finds, added, question) => {
  const { patient } = start({ finds });
  await patient.answer('Myself', cancelled, ...added, "I'm done adding");
  expect([patient.heard.at(-1), patient.choices]).toEqual([question, [cancelled, 'No, proceed forward']]);
});

test('from a condition: symptoms first, then results of the laboratory, of which the last one counts', async () => {
  const { patient, sent } = start({
    purpose: { condition: condition({}) },
    finds: ['Fatigue', haemoglobin, undefined, haemoglobin],
  });
  await patient.answer('Myself', 'No, I will add another one');
  // From a condition, lab results have their own later step, so this question offers symptoms
  // alone.
  expect(patient.choices).toEqual(['Add symptom']);
  await patient.answer('Add symptom', "I'm done adding", 'Yes', 'High', 'Add another lab result');
  await patient.answer('Add another lab result', 'Low', 'Done');
  // The second answer replaces the first for the same test: one entry remains, and its -1 comes
  // from "Low".
  expect(sent()[0]).toMatchObject({ data: { symptoms: ['Fatigue'], labs: [{ loinc: '718-7', value: -1 }] } });
  await patient.answer('Medium', 'More than one year');
  while (!isOver(patient)) await patient.answer([]);
});

test('for a doctor: the summary leaves once the patient agrees, and the chat closes', async () => {
  const thread = { otherParticipant: { displayName: 'Dr. Weber' } } as NonNullable<BotPurpose['thread']>;
  const { checker, patient } = start({ purpose: { thread }, finds: ['Sneezing'] });
  const [onClose, onFinish] = [vi.fn(), vi.fn()];
  checker.bind('assistant-close', onClose);
  checker.bind('assistant-finish', onFinish);
  await patient.answer('Myself', 'Add symptom', "I'm done adding", 'No, proceed forward', 'Less than one day');
  while (patient.choices?.[0] !== 'Send') await patient.answer([]);
  // Until the patient agrees, nothing has been sent, so the answers still count as unsaved.
  expect([patient.heard.at(-1), checker.hasUnsavedChanges()]).toEqual([
    'You completed the test, please confirm you want to send results to Dr. Weber?',
    true,
  ]);
  await patient.answer('Send');
  // Leaving after "Send" must not report `assistant-close`, since the result has already gone out
  // with `assistant-finish`.
  checker.dispose();
  expect([checker.hasUnsavedChanges(), onClose.mock.calls]).toEqual([false, []]);
  expect(onFinish).toHaveBeenCalledExactlyOnceWith({
    summary: expect.objectContaining({ dsyn: [{ icd10: 'J30.1' }] }),
  });
});
