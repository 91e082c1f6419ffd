import type { FastifyInstance, InjectOptions } from 'fastify';
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import type { StoredShare } from '../../src/doctors';
import type { ThreadMessage } from '../../src/messages';
import type { PushPayload } from '../../src/shell/notifications/payloads';
import type { TestPatient } from '../control/contract';
import { createService } from '../server';
import { World } from '../world';

const world = new World();
let service: FastifyInstance;
let patient: TestPatient;
let share: StoredShare;
let pushed: PushPayload[];

beforeAll(async () => {
  service = await createService(() => ({ send: async () => false }), world);
});
afterAll(() => service.close());
beforeEach(async () => {
  patient = (await service.inject({ method: 'POST', url: '/control/patients', payload: { answerTime: 30 } })).json();
  pushed = [];
  world.patients.get(patient.id)!.listeners.add((payload) => pushed.push(payload));
  share = (await ask<StoredShare[]>('GET', 'share/all'))[0]!;
});

async function ask<Reply>(method: InjectOptions['method'], path: string, payload?: object, status = 200) {
  const headers = { 'x-vemora-session': patient.session, 'x-vemora-user-key': patient.securityKey.privateKey };
  const reply = await service.inject({ method, url: `/api/v1/${path}`, payload, headers });
  expect(reply.statusCode).toBe(status);
  return (status === 200 ? reply.json() : undefined) as Reply;
}

const control = async <Reply>(path: string, payload: object) =>
  (await service.inject({ method: 'POST', url: `/control/patients/${patient.id}/${path}`, payload })).json() as Reply;

const read = (filter: object, order = 1) => {
  const options = { paging: { skip: 0, limit: 100 }, sort: { field: 'date', order } };
  const path = [{ shareId: share._id, ...filter }, options].map((part) => encodeURIComponent(JSON.stringify(part)));
  return ask<ThreadMessage[]>('GET', `message/where/${path.join('/')}`);
};

const current = () => ask<StoredShare>('GET', `share/one/${share._id}`);

test('a text is stored once, then the doctor sees it and answers', async () => {
  const [newest] = await read({}, -1);
  const { message, thread } = await ask<{ message: ThreadMessage; thread: StoredShare }>('POST', 'newMessage', {
    shareId: share._id,
    message: 'My head aches',
  });
  expect(thread.associatedDoctor).toMatchObject({ lastMessageText: 'My head aches', lastMessageDate: message.date });
  await vi.waitFor(() => expect(pushed.map(({ type }) => type)).toEqual(['seenMessages', 'message']));
  const [own, answer, ...others] = await read({ date: { $gt: newest!.date } });
  expect(own).toEqual(message);
  expect(answer).toMatchObject({ isOutgoing: false, _id: pushed[1]!.messageId });
  expect(others).toEqual([]);
  expect(pushed[0]!.lastSeenMessageDate! > message.date).toBe(true);
});

test('a day of messages comes in pages without a gap, and reading them counts as seen', async () => {
  const [newest] = await read({}, -1);
  await control('messages', { shareId: share._id, count: 250 });
  expect((await current()).associatedDoctor!.unreadMessages).toBe(250);
  const found: ThreadMessage[] = [];
  for (let page = await read({ date: { $gt: newest!.date } }); page.length; )
    page = await read({ date: { $gt: found[found.push(...page) - 1]!.date } });
  expect(found.map(({ message }) => message)).toEqual(Array.from({ length: 250 }, (_, index) => `Hello ${index + 1}`));
  expect((await current()).associatedDoctor!.unreadMessages).toBe(0);
});

test('an answer can get lost after the work is done', async () => {
  await control('disturbances', { path: 'newMessage', after: true, status: 503 });
  await ask('POST', 'newMessage', { shareId: share._id, message: 'Stored all the same' }, 503);
  expect(await read({ message: 'Stored all the same' })).toHaveLength(1);
});
