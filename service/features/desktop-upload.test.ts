/*
 * Tests the upload page from the request for a code to the stored picture. All tests share one
 * service and one `world`, but each gets a new patient through the control route. `codeFor` acts
 * as the phone and `upload` as the computer, and the tests then read the patient's records
 * directly from `world`.
 */
import { readFileSync } from 'node:fs';
import { Readable } from 'node:stream';
import type { FastifyInstance } from 'fastify';
import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import type { TestPatient } from '../control/contract';
import { connectionsOf } from '../doctors/connections';
import { createService, noPages } from '../server';
import { type Patient, World } from '../world';

const world = new World();
let service: FastifyInstance;
let account: TestPatient;
let patient: Patient;

beforeAll(async () => {
  service = await createService(noPages, world);
});
afterAll(() => service.close());
beforeEach(async () => {
  account = (await service.inject({ method: 'POST', url: '/control/patients', payload: { answerTime: 0 } })).json();
  patient = world.patients.get(account.id)!;
});
// Needed after every test that uploads, because `upload` sets the clock even when its `seconds` is
// 0.
afterEach(() => void vi.useRealTimers());

const picture = readFileSync(new URL('../demo/files/rash.jpg', import.meta.url));

async function codeFor(shareId?: string): Promise<string> {
  // The public key goes into the body, where the route compares it with the patient's, and the
  // private key into a header.
  const { publicKey: securityKey, privateKey } = account.securityKey;
  const headers = { 'x-vemora-session': account.session, 'x-vemora-user-key': privateKey };
  const payload = { securityKey, shareId };
  return (await service.inject({ method: 'POST', url: '/api/v1/requestUploadCode', headers, payload })).json().code;
}

/** Uploads a picture. `seconds` is the time between the first and the last part of the form. */
async function upload(
  fields: Record<string, string>,
  { name = 'scan.jpg', query = '', isSignedIn = false, seconds = 0 } = {},
) {
  const form = new FormData();
  for (const [field, value] of Object.entries(fields)) form.set(field, value);
  form.set('image', new Blob([picture]), name);
  // `Request` encodes the form and chooses the boundary between its parts. The body and the
  // `content-type` header must therefore come from the same object.
  const request = new Request('http://localhost', { method: 'POST', body: form });
  const body = Buffer.from(await request.arrayBuffer());
  // Sends the form in two parts and moves the clock between them, so an upload can last ten
  // minutes without the test waiting.
  async function* arriving() {
    yield body.subarray(0, 1000);
    vi.setSystemTime(Date.now() + seconds * 1000);
    yield body.subarray(1000);
  }
  return service.inject({
    method: 'POST',
    url: `/upload${query}`,
    payload: Readable.from(arriving()),
    headers: { 'content-type': request.headers.get('content-type')! },
    cookies: isSignedIn ? { [account.cookie.name]: account.cookie.value } : {},
  });
}

/**
 * Searches the whole record as text, so it finds the default file name of `upload` in any field.
 */
const hasScan = (records: object[]) => records.some((record) => JSON.stringify(record).includes('scan.jpg'));

test.each([
  ['by code', false],
  ['from a computer', true],
])('pictures for a child’s doctor are in the child’s record and reach the doctor: %s', async (_way, isSignedIn) => {
  const share = connectionsOf(patient).find(({ childId }) => childId)!;
  const reply = isSignedIn
    ? await upload({}, { isSignedIn, query: `?shareId=${share._id}` })
    : await upload({ code: await codeFor(share._id) });
  expect(reply.body).toContain('in the conversation with Sofia Rossi');
  const sent = patient.records('message').filter(({ shareId }) => shareId === share._id);
  const documents = [patient, patient.family.get(share.childId!)!].map((person) => person.records('image'));
  // The message is among the patient's records even in a child's conversation, but the picture is
  // filed only under the child.
  expect([hasScan(sent), ...documents.map(hasScan)]).toEqual([true, false, true]);
  expect(documents[1]!.at(-1)!.sent).toBe(true);
});

test('whoever is signed in says whose pictures they are', async () => {
  const [child] = patient.family.values();
  await upload({ person: child!.id }, { isSignedIn: true });
  expect([patient, child!].map((person) => hasScan(person.records('image')))).toEqual([false, true]);
});

test('a code counts that was good when the upload began, and once', async () => {
  // Only the date is faked. Timers keep running, so streams and the service can't get stuck
  // waiting for them.
  vi.useFakeTimers({ toFake: ['Date'] });
  const code = await codeFor();
  // A code is valid for 40 seconds. This upload begins at once and ends after 600, so it counts,
  // and it uses up the code. The later code is 60 seconds old when its upload begins, which is too
  // late.
  expect((await upload({ code }, { seconds: 600 })).statusCode).toBe(200);
  expect((await upload({ code })).statusCode).toBe(400);
  const late = await codeFor();
  vi.setSystemTime(Date.now() + 60_000);
  expect((await upload({ code: late })).statusCode).toBe(400);
});

test('after a file that can’t be read, the same code takes the next one', async () => {
  const code = await codeFor();
  // The order matters: the refused file must come first, because the code is deleted before
  // storing and put back only when storing fails.
  const replies = [await upload({ code }, { name: 'scans.zip' }), await upload({ code })];
  expect(replies.map(({ statusCode }) => statusCode)).toEqual([400, 200]);
});
