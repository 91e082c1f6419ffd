/*
 * Checks that a record is stored once, however its request ends. Most tests run a `RecordSender`
 * with real `Requests` on a mocked `fetch`, whose service keeps its ids in `records`; a GET lists
 * them, and any other request takes the next entry of `ways`. The two tests of forms and
 * corrections pass their own functions to the sender instead. Time is faked, so time-outs, pauses
 * between searches and the waiting of the queue pass only when a test advances the timers.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fakeServices } from '../fake-services';
import { RecordSender } from './record-sender';
import { RequestError } from './request-error';
import { Requests } from './requests';

let records: string[];
/** for each request for a new record, in order: the service's reply, and whether the record was stored */
let ways: { answer: () => Promise<Response>; isStored: boolean }[];
/** HTTP status with which the service refuses to show its records */
let refusal: number | undefined;
/**
 * Affects GET requests alone: while it is true, the sender can't look for its record.
 */
let isLineLost: boolean;

const page = (status: number) => async () => new Response('<html>Sorry</html>', { status });
const lost = async () => Promise.reject(new TypeError('Load failed'));
/**
 * Relies on `fetch` storing the record before it asks for the answer: with 'r1' there, the new
 * record makes the length 2, and the reply names 'r2'.
 */
const good = async () => Response.json({ _id: `r${records.length}` });

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('location', new URL('https://app.example/m/'));
  [records, ways, refusal, isLineLost] = [['r1'], [], undefined, false];
  vi.stubGlobal('fetch', async (_address: string, { method, signal }: RequestInit) => {
    if (method === 'GET' && refusal) return page(refusal)();
    if (method === 'GET' && isLineLost) return lost();
    if (method === 'GET') return Response.json(records.map((_id) => ({ _id })));
    const { answer, isStored } = ways.shift() ?? { answer: good, isStored: true };
    if (isStored) records.push(`r${records.length + 1}`);
    // Lets an answer that never comes end when the signal is aborted, as a real `fetch` does.
    const aborted = new Promise<never>((_, reject) => signal!.addEventListener('abort', () => reject(signal!.reason)));
    return Promise.race([answer(), aborted]);
  });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

function open() {
  const services = fakeServices({
    activeProfileService: { getId: () => null },
    page: { isNativeShell: false },
    site: { root: 'https://app.example', apiRoot: '/api/v1/', apiUrl: (path) => `/api/v1/${path}` },
    user: { id: 'martha', getUserPrivateKey: () => 'key', recognized: async () => {} },
  });
  const requests = new Requests(services);
  const sender = new RecordSender();
  const read = () => requests.getJSON<{ _id: string }[]>('image');
  /** Sends the record, as each press of the button does. */
  const press = (what: unknown = 'note', lasts?: number) =>
    sender.send({
      what,
      lasts,
      // Reads the ids before the first attempt. `find` takes the first record whose id isn't among
      // them.
      before: async () => (await read()).map(({ _id }) => _id),
      send: () => requests.postJSON<{ _id: string }>('image', { what }),
      find: async (known) => (await read()).find(({ _id }) => !known.includes(_id)),
    });
  return Object.assign(press, { mayHold: (id: string) => sender.mayHold(id) });
}

test.each<[string, () => Promise<Response>]>([
  ['500', page(500)],
  ['502', page(502)],
  ['504', page(504)],
  ['a page in place of JSON', page(200)],
  ['half a JSON', async () => new Response('{"_id": "r')],
  ['nothing', async () => new Response('')],
  ['no answer', lost],
])('%s: a record that arrived is made, one that didn’t goes out again, each once', async (_answer, answer) => {
  const press = open();
  ways = [{ answer, isStored: true }];
  expect(await press()).toEqual({ _id: 'r2' });
  ways = [{ answer, isStored: false }];
  await expect(press()).rejects.toThrow();
  // The failed attempt is still remembered, so the sender looks first. It finds nothing besides
  // 'r1' and 'r2', and sends the record again.
  expect(await press()).toEqual({ _id: 'r3' });
  expect(records).toEqual(['r1', 'r2', 'r3']);
});

test('a phone that slept finds its record as soon as it has a line again', async () => {
  const press = open();
  ways = [{ answer: () => new Promise(() => {}), isStored: true }];
  const sending = press();
  await vi.advanceTimersByTimeAsync(9000);
  // With a time-out at 10 s, the first search fails, because the connection is lost from 9 s to
  // 10.5 s. `findSoon` pauses for a second, and the second search at 11 s finds 'r2'.
  isLineLost = true;
  await vi.advanceTimersByTimeAsync(1500);
  isLineLost = false;
  await vi.advanceTimersByTimeAsync(1000);
  expect(await sending).toEqual({ _id: 'r2' });
});

test('after a time-out the patient learns of it at once, and the next press waits for what may still come', async () => {
  const press = open();
  ways = [{ answer: () => new Promise(() => {}), isStored: false }];
  // The expectation is attached before the timers advance, so that the rejection has a handler
  // when it comes.
  const first = expect(press()).rejects.toMatchObject({ isTimeout: true });
  await vi.advanceTimersByTimeAsync(10_000);
  await first;
  const second = press();
  await vi.advanceTimersByTimeAsync(15_000);
  // Arrives while the second press still waits in the queue. Its search comes after that and finds
  // 'late', so it sends nothing.
  records.push('late');
  await vi.advanceTimersByTimeAsync(15_000);
  expect(await second).toEqual({ _id: 'late' });
  // The third press creates another record.
  expect(await press()).toEqual({ _id: 'r3' });
  expect(records).toEqual(['r1', 'late', 'r3']);
});

test.each([400, 401, 404, 409, 413, 429])(
  'a refusal (%i) is the last word: nobody looks for the record',
  async (status) => {
    const press = open();
    ways = [{ answer: page(status), isStored: false }];
    await expect(press()).rejects.toMatchObject({ status });
    // Another device creates a record. The next press must not take it for its own record.
    records.push('other');
    // A refused attempt isn't remembered, so this press reads the ids afresh. 'other' is then
    // among the known ones, and the record is sent as the third.
    expect(await press()).toEqual({ _id: 'r3' });
  },
);

test('where the service lets nobody look, the next press sends again', async () => {
  const press = open();
  ways = [{ answer: page(500), isStored: false }];
  await expect(press()).rejects.toThrow();
  refusal = 404;
  // The ids from the first attempt are used again, so the 404 hits the search and not the reading
  // of `before`. A denied search counts as not found, and the record is sent.
  expect(await press()).toEqual({ _id: 'r2' });
});

test('while a busy service lets nobody look, nothing goes out a second time', async () => {
  const press = open();
  const answer = async () => {
    // Set only when the request is answered, because the sender has to read the list before that.
    // Unlike the 404 above, a 429 doesn't count as denied, so the next press fails instead of
    // sending a second time.
    refusal = 429;
    return page(504)();
  };
  ways = [{ answer, isStored: true }];
  const first = expect(press()).rejects.toMatchObject({ status: 504 });
  await vi.advanceTimersByTimeAsync(5000);
  await first;
  await expect(press()).rejects.toMatchObject({ status: 429 });
  refusal = undefined;
  expect(await press()).toEqual({ _id: 'r2' });
  expect(records).toEqual(['r1', 'r2']);
});

test('a change whose answer is empty is made', async () => {
  const press = open();
  ways = [{ answer: async () => Response.json(null), isStored: true }];
  // null differs from undefined, which alone would stand for a missing result.
  expect(await press()).toBeNull();
});

test('a form corrects its own record, and not that of another form which says what it said before', async () => {
  const sender = new RecordSender();
  const notes: { _id: string; text: string }[] = [];
  const [one, other] = [{}, {}];
  let isCut: boolean;
  const save = async (form: object, text: string, isAnswered = false) => {
    isCut = false;
    const store = (note: (typeof notes)[number]) => {
      // The id is the index in `notes`, so a correction replaces its note and a new note is
      // appended.
      notes[Number(note._id)] = { ...note, text };
      // Cuts off reading as well as the reply. Otherwise the sender would find the note at once
      // and the attempt wouldn't stay open.
      isCut = !isAnswered;
      return isCut ? lost() : note;
    };
    const saving = sender.addToList({
      what: text,
      form,
      known: () => [],
      read: async () => (isCut ? lost() : [...notes]),
      isWanted: (note) => note.text === text,
      send: async () => store({ _id: String(notes.length), text }),
      correct: async (note) => store(note),
    });
    saving.catch(() => {});
    // Enough for the three searches with their pauses of a second.
    await vi.advanceTimersByTimeAsync(5000);
  };
  await save(one, 'Yes');
  await save(one, 'No');
  await save(other, 'Yes');
  // Two versions of this form are open, 'No' and 'Yes'. The newest is looked for first and matches
  // note 0. With 'Yes' first, the sender would find note 1, which belongs to the other form.
  await save(one, 'No', true);
  expect(notes.map(({ text }) => text)).toEqual(['No', 'Yes']);
});

test('a correction that is late doesn’t land after the next one', async () => {
  const sender = new RecordSender();
  const form = {};
  let stored = '';
  const save = (text: string) =>
    sender.send({
      what: text,
      form,
      before: () => {},
      send: () => Promise.reject(RequestError.of({ status: 504 })),
      find: async () => ({ text: stored }),
      correct: async () => {
        // The service stores 'late' 20 s after the request has failed. The shared `form` makes the
        // next attempt wait in the queue; without that, 'late' would overwrite 'next'.
        setTimeout(() => (stored = text), text === 'late' ? 20_000 : 0);
        if (text === 'late') throw RequestError.of({ status: 0, isTimeout: true });
        return { text };
      },
    });
  await expect(save('late')).rejects.toThrow();
  const next = save('next');
  await vi.advanceTimersByTimeAsync(40_000);
  expect([await next, stored]).toEqual([{ text: 'next' }, 'next']);
});

test('two presses at a time make one record', async () => {
  const press = open();
  // The second press gets the promise of the first, which is still running. 'other' has different
  // content and is sent by itself.
  expect(await Promise.all([press(), press(), press('other')])).toEqual([{ _id: 'r2' }, { _id: 'r2' }, { _id: 'r3' }]);
});

test.each([
  ['said again after half an hour', 0.5, undefined, 'r2'],
  ['said again after two hours', 2, undefined, 'r3'],
  ['a photo, which is the same after two hours', 2, Number.POSITIVE_INFINITY, 'r2'],
])('what may have arrived is %s', async (_what, hours, lasts, expected) => {
  const press = open();
  // Loses the reply and the searches after it, so the attempt stays open. It is remembered for
  // `lasts`, an hour by default: after two hours the sender no longer looks for 'r2' and sends
  // 'r3'.
  const loseLine = () => {
    isLineLost = true;
    return lost();
  };
  ways = [{ answer: loseLine, isStored: true }];
  const sending = expect(press('it', lasts)).rejects.toThrow();
  await vi.advanceTimersByTimeAsync(5000);
  await sending;
  isLineLost = false;
  await vi.advanceTimersByTimeAsync(hours * 60 * 60_000);
  expect(await press('it', lasts)).toEqual({ _id: expected });
});

test.each<[string, boolean, () => void]>([
  ['a record that arrived after the time-out', true, () => records.push('late')],
  ['one that never arrived', false, () => {}],
  ['one that nobody can look for', true, () => (refusal = 404)],
])('%s: whether it may hold a photo is %s', async (_record, isHeld, happens) => {
  const press = open();
  ways = [{ answer: () => new Promise(() => {}), isStored: false }];
  const sending = expect(press({ images: [{ _id: 'arm' }] })).rejects.toThrow();
  await vi.advanceTimersByTimeAsync(10_000);
  await sending;
  const answers = Promise.all([press.mayHold('arm'), press.mayHold('leg')]);
  await vi.advanceTimersByTimeAsync(10_000);
  // Happens while `mayHold('arm')` still waits for the latest arrival. 'leg' isn't in the content
  // of the attempt, so it gets false without a search. If the search is refused, the answer is
  // true, because the record can't be ruled out.
  happens();
  await vi.runAllTimersAsync();
  expect(await answers).toEqual([isHeld, false]);
});
