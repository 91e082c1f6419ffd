/*
 * Runs the entity services against a fake `ajax` and checks which requests they send and what they
 * make of the answers. `build` offers two ways in over the same fake: `server`, whose operations
 * return promises, and `scripts`, whose operations also take callbacks. The tests of lost answers
 * hand out one answer per request, so that a failed deletion or update is followed by the reading
 * that decides its outcome.
 */
import { expect, test, vi } from 'vitest';
import { fakeServices } from '../fake-services';
import { createRestServices, declarations } from './create-rest-services';
import { RequestError } from './request-error';
import type { RequestOptions } from './requests';
import { ServiceBuilder } from './service-builder';

/**
 * `answer` is called anew for each request, so a test can give each one a different result. Each
 * call of `build` also creates a new queue of changes, so no test waits for the changes of
 * another.
 */
function build(answer: () => Promise<unknown> = async () => 'reply') {
  const ajax = vi.fn((_url: string, _options: RequestOptions) => answer());
  const services = fakeServices({ requests: { ajax: ajax as never, apiUrl: (path) => `/api/v1/${path}` } });
  const builder = new ServiceBuilder(services);
  builder.buildServices(declarations);
  // biome-ignore lint/suspicious/noExplicitAny: called as scripts do
  return { ajax, server: createRestServices(services) as any, scripts: builder.server as any };
}

const filter = { name: 'a/b?c#d "e"' };

// `toMatchObject` compares just the options that a row names, so `{}` checks none of them. In the
// paths, characters that would change how an address is split, such as "/", "?" and "#", are
// escaped, while spaces and quotes stay.
test.each<[string, unknown[], string, RequestOptions]>([
  ['condition.getOne', [7], 'GET condition/one/7', { reply: 'json', timeout: undefined, addPrivateKey: false }],
  ['condition.getWhere', [filter], 'GET condition/where/{"name":"a%2Fb%3Fc%23d %5C"e%5C""}', {}],
  ['condition.getWhere', [{}, { paging: 5 }], 'GET condition/where/{}/{"paging":5}', {}],
  ['condition.getAll', [], 'GET condition/all', {}],
  ['condition.add', [filter], 'POST condition', { body: filter }],
  ['condition.deleteAll', [], 'DELETE condition', { reply: 'text' }],
  ['note.add', ['c1', filter], 'POST note/c1', { body: filter, addPrivateKey: false }],
  ['note.updateOne', ['c1', 'n1', filter], 'PUT note/c1/n1', { body: filter }],
  ['image.updateOne', ['100%', filter], 'PUT image/100%25', { body: filter }],
  ['share.getAll', [], 'GET share/all', { timeout: 20_000, addPrivateKey: true }],
  ['share.deleteOne', ['s1'], 'DELETE share/s1', { reply: 'text', timeout: undefined, addPrivateKey: true }],
])('%s %j', async (operation, values, request, options) => {
  const [service, verb] = operation.split('.') as [string, string];
  // The answer has to be a list, because `getWhere` and `getAll` of `server` pass it through
  // `listReply`, which rejects a record.
  const { ajax, server, scripts } = build(async () => []);
  await server[service][verb](...values);
  await scripts[service][verb](...values, () => {});
  for (const [url, sent] of ajax.mock.calls) {
    // A string pattern replaces just the first space, which is the one after the method. Spaces
    // inside a filter stay.
    expect(`${sent.method} ${url}`).toBe(request.replace(' ', ' /api/v1/'));
    expect(sent).toMatchObject(options);
  }
});

// Without its id, the first deletion would come close to `DELETE condition`, the request of
// `deleteAll`. Dots are resolved as path segments when an address is parsed: "note/../all" would
// become "all".
test.each([
  ['condition.deleteOne', [undefined]],
  ['condition.deleteOne', ['']],
  ['note.deleteOne', ['c1']],
  ['condition.deleteOne', ['.']],
  ['note.getAll', ['..']],
])('%s %j would reach other records: nothing is sent', async (operation, values) => {
  const [service, verb] = operation.split('.') as [string, string];
  const { ajax, server, scripts } = build();
  await expect(server[service][verb](...values)).rejects.toThrow();
  // `server` rejects because its operations are async, but `scripts` throws before it returns a
  // promise, so the call needs a function around it.
  expect(() => scripts[service][verb](...values, () => {})).toThrow();
  expect(ajax).not.toHaveBeenCalled();
});

test('scripts get the reply and the text of a failure by callback and by promise', async () => {
  const onSuccess = vi.fn();
  const onFailure = vi.fn();
  await expect(build().scripts.note.getAll('c1', onSuccess)).resolves.toBe('reply');
  expect(onSuccess).toHaveBeenCalledWith('reply');

  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  const { scripts } = build(() => Promise.reject(new RequestError('Too young', 400, 'Too young')));
  await expect(scripts.note.getAll('c1', onSuccess, onFailure)).rejects.toBe('Too young');
  expect(onFailure).toHaveBeenCalledWith('Too young');
  // The one call comes from the successful request above, so the failure hasn't called
  // `onSuccess`.
  expect(onSuccess).toHaveBeenCalledTimes(1);
  expect(log.mock.calls).toEqual([['service error: Too young; status: 400'], ['service url: /api/v1/note/c1/all']]);
});

test('a reply that was cut off is not written to the console', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  // The status is 200 although the request failed, as when a reply breaks off and can't be parsed.
  // `sendOperation` leaves out the text of such a reply.
  const cutOff = new RequestError('Server error', 200, '[{"text":"My chest hu');
  await expect(build(() => Promise.reject(cutOff)).server.message.getAll()).rejects.toBe(cutOff);
  expect(log.mock.calls.join()).not.toContain('chest');
});

// Each row has the ids for the deletion, the path that is read after the failure, and two answers
// to that reading: one with the record and one without it. The second answer for the note has no
// `notes` field at all, which counts as an empty list.
test.each<[string, string[], string, unknown, unknown]>([
  [
    'condition',
    ['c1'],
    'condition/all/{"select":"_id name dateCreated dateUpdated isActive"}',
    [{ _id: 'c1' }, { _id: 'c2' }],
    [{ _id: 'c2' }],
  ],
  ['note', ['c1', 'n1'], 'condition/one/c1', { notes: [{ _id: 'n1' }] }, { _id: 'c1' }],
  [
    'treatmentItem',
    ['t1', 'i1'],
    'treatment/where/{"isActive":true}',
    [{ _id: 't1', items: [{ _id: 'i1' }] }],
    [{ _id: 't1', items: [] }],
  ],
  ['labResult', ['p1', 'l1'], 'profile/all', [{ labResults: [{ _id: 'l1' }] }], [{ labResults: [] }]],
  ['image', ['i1'], 'image/where/{"isRecording":{"$ne":true}}', [{ _id: 'i1' }], []],
  ['share', ['s1'], 'share/all', [{ _id: 's1' }], []],
])(
  'a %s counts as deleted after a gateway’s answer when the service shows it no more',
  async (kind, ids, path, ...lists) => {
    vi.spyOn(console, 'error').mockImplementation(() => {});
    const refusal = () => Promise.reject(new RequestError('no such operation', 404));
    const outcomes: string[] = [];
    // If the reading fails too, nothing shows that the record is gone, so the third outcome is
    // "failed" again.
    for (const look of [...lists.map((list) => async () => list), refusal]) {
      // The first answer goes to the deletion and the second to the reading. A 504 must not count
      // as a time-out here, or `deleteOnce` would throw without reading.
      const answers = [() => Promise.reject(new RequestError('gateway', 504)), look];
      const { ajax, server } = build(() => answers.shift()!());
      await server[kind].deleteOne(...ids).then(
        () => outcomes.push('deleted'),
        () => outcomes.push('failed'),
      );
      expect(ajax.mock.lastCall![0]).toBe(`/api/v1/${path}`);
    }
    expect(outcomes).toEqual(['failed', 'deleted', 'failed']);
  },
);

const time = { dateUpdated: '2026-01-02T08:00:00.000Z' };

// The function in each row wraps the record in the form in which the service returns it. A
// condition is read with `getOne`, because the list of conditions is requested without fields such
// as `severity`.
test.each<[string, string[], object, string, (record: Record<string, unknown>) => unknown]>([
  ['condition', ['c1'], { severity: 2, ...time }, 'condition/one/c1', (record) => record],
  ['note', ['c1', 'n1'], { text: 'Better' }, 'condition/one/c1', (record) => ({ notes: [record] })],
  // The service stores a single value as a list with one element.
  [
    'labResult',
    ['p1', 'l1'],
    { values: { id: 173, value: '58' } },
    'profile/all',
    (record) => [{ labResults: [{ ...record, values: [record.values] }] }],
  ],
  ['profile', ['p1'], { bloodPressure: { systolic: 120 }, ...time }, 'profile/all', (record) => [record]],
])('a change of a %s counts as made when its answer got lost and the service has all of it', async (...row) => {
  const [kind, ids, change, path, shown] = row;
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const stored = { _id: ids.at(-1), other: 1, ...change };
  // Differs from the sent values in the first field alone, so one field that doesn't match is
  // enough for a failure. The additional field `other` must not matter.
  const old = { ...stored, [Object.keys(change)[0]!]: 'before' };
  const outcomes: unknown[] = [];
  // Status 0 leaves open whether the values were stored, so the record is read again. Status 400
  // is a refusal, which stands even though the record would match.
  for (const [status, record] of [
    [0, old],
    [0, stored],
    [400, stored],
  ] as const) {
    const answers = [() => Promise.reject(new RequestError('failed', status)), async () => shown(record)];
    const { ajax, server } = build(() => answers.shift()!());
    outcomes.push(await server[kind].updateOne(...ids, change).catch(() => 'failed'));
    // After a refusal, the last request is still the update itself, so its address is only checked
    // for the kind.
    expect(ajax.mock.lastCall![0]).toContain(status ? kind : path);
  }
  expect(outcomes).toMatchObject(['failed', { _id: stored._id }, 'failed']);
});

test('of two changes of one record the second goes out once the first is answered, whatever the answer', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  // Holds one function per request, in the order of sending. Calling it with true refuses that
  // request, and with false answers it.
  const answers: ((isRefused: boolean) => void)[] = [];
  const { ajax, server } = build(
    () =>
      new Promise((resolve, reject) =>
        answers.push((isRefused) => (isRefused ? reject(new RequestError('refused', 403)) : resolve({}))),
      ),
  );
  const severities = () => ajax.mock.calls.map(([, options]) => JSON.stringify(options?.body));
  const first = server.condition.updateOne('c1', { severity: 5 }).catch(() => 'refused');
  const second = server.condition.updateOne('c1', { severity: 2 });
  // Another record has its own key in the queue, so this change goes out at once, before the
  // second change of "c1".
  void server.condition.updateOne('c2', { severity: 1 });
  expect(severities()).toEqual(['{"severity":5}', '{"severity":1}']);
  answers[0]!(true);
  expect(await first).toBe('refused');
  // The queue starts the second change some promise steps after the first has ended, so the test
  // has to wait for it.
  await vi.waitFor(() => expect(severities()).toHaveLength(3));
  // Index 1 belongs to the change of "c2", which is left without an answer.
  answers[2]!(false);
  await second;
});

test('an empty answer is an empty list, and a gateway’s record is none', async () => {
  const { server } = build(async () => undefined);
  expect([await server.condition.getWhere({}), await server.share.getAll()]).toEqual([[], []]);
  // Unlike undefined, null isn't taken for an empty list. The error has status 200 because the
  // request itself succeeded.
  await expect(build(async () => null).server.share.getAll()).rejects.toMatchObject({ status: 200 });
  const reply = { message: 'maintenance' };
  const other = build(async () => reply).server;
  await expect(other.share.getAll()).rejects.toMatchObject({ status: 200 });
  // `getOne` isn't in `LISTS`, so its reply is returned unchecked.
  expect(await other.condition.getOne('c1')).toEqual(reply);
});
