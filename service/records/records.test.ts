/*
 * Tests the health records through the HTTP interface of the service, without opening a port. One
 * service runs for the whole file, while each test gets a new patient, whose session the helpers
 * send along; so tests can change and delete records without disturbing each other. Most tests
 * create a condition with its treatment in one request, change it through further requests and
 * then read back records, history or dates. The last group replaces the patient by one whose
 * illnesses it chooses itself.
 */
import type { FastifyInstance, InjectOptions } from 'fastify';
import { afterAll, beforeAll, beforeEach, describe, expect, test } from 'vitest';
import type { Condition, HistoryAction, Treatment, TreatmentItem } from '../../src/records';
import type { TestPatient } from '../control/contract';
import type { TestIllnesses } from '../control/illnesses';
import { createService } from '../server';

let service: FastifyInstance;
/**
 * Set anew before each test and again by start() below. The helpers read it at the time of the
 * call, so they follow the change.
 */
let patient: TestPatient;

beforeAll(async () => {
  service = await createService();
});
afterAll(() => service.close());
beforeEach(async () => {
  patient = (await service.inject({ method: 'POST', url: '/control/patients' })).json();
});

/**
 * The path goes into the address as it is, filters in JSON included. Answers with an error status
 * are returned and not thrown, so that tests can check them.
 */
const ask = (method: InjectOptions['method'], path: string, payload?: object) =>
  service.inject({ method, url: `/api/v1/${path}`, payload, headers: { 'x-vemora-session': patient.session } });

/**
 * Lies outside /api/v1, which is why it doesn't go through ask.
 */
const dates = async (): Promise<Record<string, string>> =>
  (await service.inject({ url: '/user-data', headers: { 'x-vemora-session': patient.session } })).json().dates;

const startDate = '2026-01-05T08:00:00.000Z';
/**
 * The second symptom and the treatment leave out fields on purpose: what the service fills in is
 * checked in the first test.
 */
const flu = {
  name: 'Flu',
  severity: 4,
  startDate,
  symptoms: [{ name: 'Fever', isActive: true }, { name: 'Cough' }],
  treatments: [{ name: 'Paracetamol', isActive: true }],
};

const create = async (body: object = flu): Promise<{ condition: Condition; treatment: Treatment }> =>
  (await ask('POST', 'createFullCondition', body)).json();

/**
 * Oldest first. The $objectId wrapper marks the id as an id rather than a plain string, and the
 * quoted 'details.conditionId' reaches into the nested details.
 */
const historyOf = async ({ _id }: Condition): Promise<HistoryAction[]> => {
  const filter = JSON.stringify({ 'details.conditionId': { $objectId: _id } });
  const options = JSON.stringify({ sort: { field: 'date', order: 1 } });
  return (await ask('GET', `action/where/${filter}/${options}`)).json();
};

const treatmentOf = async ({ _id }: Condition): Promise<Treatment[]> =>
  (await ask('GET', `treatment/where/{"conditionId":{"$objectId":"${_id}"}}`)).json();

describe('a condition', () => {
  test('is made with symptoms and a treatment that can be edited at once', async () => {
    const { condition, treatment } = await create();
    // The start date of the request comes back as dateCreated, here and on both symptoms below.
    expect(condition).toMatchObject({ name: 'Flu', severity: 4, isActive: true, dateCreated: startDate, notes: [] });
    expect(condition.symptoms).toMatchObject([
      { name: 'Fever', severity: 3, isActive: true, dateCreated: startDate },
      { name: 'Cough', severity: 3, isActive: true, dateCreated: startDate },
    ]);
    expect(treatment).toMatchObject({ conditionId: condition._id, conditionName: 'Flu', isActive: true });
    // The form needs these fields to edit a treatment, so they must be there although the request
    // named none of them.
    const editable = { type: 1, scheduledTimes: [], recurrence: { weeklyDays: [] }, symptoms: [], pastTimes: [] };
    expect(treatment.items).toMatchObject([{ name: 'Paracetamol', isActive: true, ...editable }]);
    // The dates of the collections must equal those of the records, since a device compares them
    // to learn whether its copy is stale.
    expect(await dates()).toMatchObject({
      activeConditions: condition.dateUpdated,
      activeTreatments: treatment.dateUpdated,
    });
  });

  test('remembers former names and severities, and renames its treatment', async () => {
    const { condition, treatment } = await create();
    await ask('PUT', `condition/${condition._id}`, { name: 'Cold' });
    await ask('PUT', `condition/${condition._id}`, { severity: 2, dateUpdated: new Date().toISOString() });
    // The same severity again must not be remembered a second time. toMatchObject wants arrays of
    // equal length, so the single entry expected below proves it.
    await ask('PUT', `condition/${condition._id}`, { severity: 2, dateUpdated: new Date().toISOString() });
    const changed: Condition = (await ask('GET', `condition/one/${condition._id}`)).json();
    expect(changed.oldNames).toMatchObject([{ oldValue: 'Flu' }]);
    expect(changed.oldSeverities).toMatchObject([{ oldValue: 4 }]);
    // The id shows that the treatment was renamed and not replaced by a new one.
    expect(await treatmentOf(condition)).toMatchObject([{ _id: treatment._id, conditionName: 'Cold' }]);
  });

  test('goes with its treatment and its history', async () => {
    const { condition } = await create();
    await ask('DELETE', `condition/${condition._id}`);
    expect(await treatmentOf(condition)).toEqual([]);
    // The history is a collection of its own and would outlive the condition if nobody cleared it.
    expect(await historyOf(condition)).toEqual([]);
  });
});

test('a symptom that began earlier than thought is noticed by other devices', async () => {
  const { condition } = await create();
  const before = await dates();
  const date = '2025-12-01T00:00:00.000Z';
  const symptom = condition.symptoms[0]!;
  // dateUpdated lies in the past here. Taken over as it is, it would leave the date of the
  // collection where it was, and other devices would miss the change.
  await ask('PUT', `symptom/${condition._id}/${symptom._id}`, { dateCreated: date, dateUpdated: date });
  // ISO times in the same format sort as text just as they do in time, so a string comparison is
  // enough.
  expect((await dates()).activeConditions! > before.activeConditions!).toBe(true);
});

test('the history tells every change, each at its own time', async () => {
  const { condition, treatment } = await create();
  const [fever] = condition.symptoms;
  const item = `treatmentItem/${treatment._id}/${treatment.items[0]!._id}`;
  // Needs an hour of one digit, as the zero before it is fixed.
  const answer = (hour: number, isSkipped: boolean) => ({
    isOnTime: true,
    isSkipped,
    assignedDate: `2026-01-06T0${hour}:00:00.000Z`,
  });
  const dateCompleted = '2026-01-09T00:00:00.000Z';
  await ask('PUT', `symptom/${condition._id}/${fever!._id}`, { severity: 5 });
  await ask('PUT', `symptom/${condition._id}/${fever!._id}`, { name: 'High fever' });
  // Each request sends the whole list of answers and not just the new one, so the service has to
  // find out what changed. The third one moves the skipped answer from 8 to 9 o'clock, and the
  // fourth turns that same answer into one that wasn't skipped.
  await ask('PUT', item, { pastTimes: [answer(7, false)] });
  await ask('PUT', item, { pastTimes: [answer(7, false), answer(8, true)] });
  await ask('PUT', item, { pastTimes: [answer(7, false), answer(9, true)] });
  await ask('PUT', item, { pastTimes: [answer(7, false), answer(9, false)] });
  await ask('PUT', `symptom/${condition._id}/${fever!._id}`, { isActive: false, dateCompleted });
  await ask('PUT', item, { isActive: false, dateCompleted });
  await ask('PUT', `condition/${condition._id}`, { isActive: false, dateCompleted });
  const history = await historyOf(condition);
  expect(history.map(({ type }) => type)).toEqual([10, 90, 50, 50, 110, 70, 60, 120, 130, 120, 80, 140, 40, 100]);
  // The history is read sorted by date, so two entries with the same time would have no certain
  // order. The Set would then be smaller than the list.
  expect(new Set(history.map(({ date }) => date)).size).toBe(history.length);
  expect(history.find(({ type }) => type === 70)!.details).toMatchObject({ oldSeverity: 3, newSeverity: 5 });
  expect(history.find(({ type }) => type === 60)!.details).toMatchObject({ oldName: 'Fever', newName: 'High fever' });
  expect(history.find(({ type }) => type === 130)!.details.treatmentItemName).toBe('Paracetamol');
  // Compares the complete set of keys, so a field that the service keeps for itself would show up
  // here.
  expect(Object.keys(history[0]!).toSorted()).toEqual(['_id', 'date', 'details', 'type']);
});

test('what was deleted stays in the history of its condition', async () => {
  const [condition]: [Condition] = (await ask('GET', 'condition/where/{"name":"Knee pain"}')).json();
  const { _id, name } = condition.symptoms[0]!;
  await ask('DELETE', `symptom/${condition._id}/${_id}`);
  const added = (await historyOf(condition)).filter(({ type }) => type === 50);
  // The entry from the time when the symptom was added still carries its name, though the symptom
  // itself is gone.
  expect(added.map(({ details }) => details.symptomName)).toContain(name);
});

test('the demo has a history of its own, and lab results in it', async () => {
  const [{ _id, dateCreated }]: [Condition] = (
    await ask('GET', 'condition/where/{"name":"Underactive thyroid"}')
  ).json();
  // Two branches: entries that belong to this condition, and entries of certain types from its
  // start until now, whichever condition they name or don't name.
  const filter = {
    $or: [
      { 'details.conditionId': { $objectId: _id }, type: { $in: [10, 20, 30, 40, 220] } },
      { type: { $in: [210, 220, 230] }, date: { $gte: dateCreated, $lte: new Date().toISOString() } },
    ],
  };
  const page = async (skip: number): Promise<HistoryAction[]> => {
    const options = { sort: { field: 'date', order: -1 }, paging: { skip, limit: 10 } };
    return (await ask('GET', `action/where/${JSON.stringify(filter)}/${JSON.stringify(options)}`)).json();
  };
  const pages = [...(await page(0)), ...(await page(10))];
  const times = pages.map(({ date }) => date);
  // Checks two things in one: the newest comes first across the border of the two pages, and no
  // time appears twice. An entry on both pages would make the left side longer than the right.
  expect(times).toEqual([...new Set(times)].toSorted().toReversed());
  expect(new Set(pages.map(({ type }) => type))).toEqual(new Set([30, 220]));
});

describe('what a record does not have is refused by name', () => {
  test.each<[string, InjectOptions['method'], string, object | undefined, string]>([
    ['an unknown field', 'PUT', 'condition/{c}', { colour: 'red' }, 'condition has no field "colour".'],
    ['a list of the service', 'PUT', 'condition/{c}', { oldNames: [] }, "condition.oldNames can't be set."],
    ['a severity of 6', 'PUT', 'condition/{c}', { severity: 6 }, 'condition.severity must be a whole number'],
    ['a symptom without a name', 'POST', 'symptom/{c}', { severity: 2 }, 'symptom lacks the field "name".'],
    ['an empty note', 'POST', 'note/{c}', { text: ' ', type: 1 }, 'note.text must be a text'],
    [
      'half an answer',
      'PUT',
      'treatmentItem/{t}/{i}',
      { pastTimes: [{ isSkipped: true, assignedDate: startDate }] },
      'treatmentItem.pastTimes[0] lacks the field "isOnTime".',
    ],
    ['a treatment without a condition', 'POST', 'treatment', {}, 'treatment lacks the field "conditionId".'],
    ['a treatment by itself', 'PUT', 'treatment/{t}', { isActive: false }, "treatment.isActive can't be set."],
    ['a full condition with more', 'POST', 'createFullCondition', { ...flu, doctor: 'x' }, 'no field "doctor".'],
    ['a misspelt selection', 'GET', 'condition/all/{"select":"name symptoms.nam"}', undefined, '"symptoms.nam"'],
    ['a misspelt filter', 'GET', 'treatment/where/{"$or":[{"conditionID":"1"}]}', undefined, '"conditionID"'],
  ])('%s', async (_what, method, path, body, reason) => {
    // The records really exist, so a refusal comes from the request and not from an unknown id.
    const { condition, treatment } = await create();
    // The keys stand for the placeholders in the paths above: condition, treatment and the first
    // item of the treatment.
    const ids: Record<string, string> = { c: condition._id, t: treatment._id, i: treatment.items[0]!._id };
    const reply = await ask(
      method,
      path.replace(/\{([cti])\}/g, (_, name) => ids[name]!),
      body,
    );
    expect(reply.statusCode).toBe(400);
    // Looks only for a part of the answer, so the table can leave out the rest of the sentence.
    expect(reply.body).toContain(reason);
  });
});

test.each([
  'image/where/{}',
  'note/{c}/all',
  'condition/where/{"_id":"{c}"}',
  'condition/where/{"isActive":true,"severity":3}',
  'treatment/all',
  'image/one/{c}',
])('%s, which the real service may not answer, is refused', async (path) => {
  // Makes the ids in the paths real. Each path has at most one placeholder, so replacing the first
  // is enough.
  const { condition } = await create();
  const reply = await ask('GET', path.replace('{c}', condition._id));
  expect(reply.statusCode).toBe(404);
  expect(reply.body).toContain('not known');
});

test('a treatment is as good as the symptoms that it is taken for', async () => {
  const { condition, treatment } = await create();
  const [fever] = condition.symptoms as [Condition['symptoms'][number]];
  const add = async (fields: object): Promise<TreatmentItem> =>
    (await ask('POST', `treatmentItem/${treatment._id}`, fields)).json();
  // Tied to the fever by its id, unlike the Paracetamol from the creation, which names no symptom.
  await add({ name: 'Cold packs', dateCreated: startDate, symptoms: [{ symptomId: fever._id }] });
  const dateCompleted = new Date().toISOString();
  // The fever has the default severity 3. Its end counts as a fall to 0, which gives the cold
  // packs their -3 below.
  await ask('PUT', `symptom/${condition._id}/${fever._id}`, { isActive: false, dateCompleted });
  const rows = (await ask('GET', 'treatmentEfficiency/all')).json();
  // The patient has a demo history with rows of its own, so only those of the new condition are
  // compared.
  const its = rows.filter(({ conditionId }: { conditionId: string }) => conditionId === condition._id);
  expect(its).toMatchObject([
    { treatmentItemName: 'Paracetamol', isDirect: false, severityDelta: 0, efficiency: 0 },
    { treatmentItemName: 'Cold packs', isDirect: true, severityDelta: -3, symptomNames: ['Fever'] },
  ]);
  expect(its[1].efficiency).toBeGreaterThan(14);
});

describe('the illnesses of a test', () => {
  // Replaces the patient that beforeEach has made, so that the helpers speak for the new one.
  const start = async (illnesses: TestIllnesses) => {
    patient = (await service.inject({ method: 'POST', url: '/control/patients', payload: { illnesses } })).json();
  };

  // Chosen around the page size of 5: nothing, exactly one page, one more than a page, and many.
  test.each([0, 5, 6, 40])('%i past conditions', async (past) => {
    await start({ past });
    const options = { sort: { field: 'dateCompleted', order: -1 }, paging: { skip: 0, limit: 5 }, select: 'name' };
    const page = (await ask('GET', `condition/where/{"isActive":false}/${JSON.stringify(options)}`)).json();
    expect(page).toHaveLength(Math.min(past, 5));
    // Sorted by the day of completion, newest first, so number 1 is the one that ended last. With
    // none there is no first entry to look at.
    if (past) expect(page[0].name).toBe('Past condition 1');
    expect((await ask('GET', 'condition/all')).json()).toHaveLength(past);
  });

  test('a medicine with many times, of which a week was forgotten', async () => {
    await start({ active: 1, medicines: 2, timesADay: 4, days: 365, forgotten: 7 });
    const [{ items }]: [Treatment] = (await ask('GET', 'treatment/where/{"isActive":true}')).json();
    expect(items).toHaveLength(2);
    expect(items[0]!.scheduledTimes).toHaveLength(4);
    // Four times a day on 364 - 7 = 357 days gives 1428 answers.
    expect(items[0]!.pastTimes).toHaveLength(4 * (364 - 7));
    const answered = items[0]!.pastTimes!.map(({ assignedDate }) => assignedDate).at(-1)!;
    // The gap must lie at the end: the last answer is more than seven days old, at 86,400,000
    // milliseconds a day.
    expect(new Date(answered).getTime()).toBeLessThan(Date.now() - 7 * 86_400_000);
  });
});
