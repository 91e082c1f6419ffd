/*
 * Tests conversations between patients and doctors through the service's HTTP routes, mostly with
 * injected requests that need no open port. Each test gets a new patient in a world that they all
 * share. `ask` acts as the patient's app, while `control` makes doctors and disturbances act.
 * Answers from doctors come later by themselves, so tests poll with `vi.waitFor` before they look
 * at messages or at the events in `pushed`.
 */
import { setTimeout } from 'node:timers/promises';
import type { FastifyInstance, InjectOptions } from 'fastify';
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import type { StoredShare } from '../../src/doctors';
import type { ImageRecord } from '../../src/documents';
import type { ThreadMessage } from '../../src/messages';
import type { PushPayload } from '../../src/shell/notifications/payloads';
import type { TestPatient } from '../control/contract';
import { directory } from '../demo/directory';
import { isAway } from '../doctors/away';
import { connect } from '../doctors/connections';
import { freeTimes } from '../partner/free-times';
import { createService, noPages } from '../server';
import { World } from '../world';
import { type CardName, cards } from './cards';

/**
 * The same object is given to the service, so tests can look up records, listeners and awaited
 * calls directly and compare them with what the routes return.
 */
const world = new World();
let service: FastifyInstance;
let patient: TestPatient;
let share: StoredShare;
/**
 * The events sent to the present patient, in order of arrival. Several tests compare the whole
 * list, so an additional event makes them fail.
 */
let pushed: PushPayload[];

beforeAll(async () => {
  service = await createService(noPages, world);
});
afterAll(() => service.close());
// The order matters: `ask` needs the session and the key of the new patient, and the listener has
// to be there before the test causes any events.
beforeEach(async () => {
  patient = (await service.inject({ method: 'POST', url: '/control/patients', payload: { answerTime: 30 } })).json();
  // A new list for each test, because an earlier patient may still receive events.
  const own: PushPayload[] = [];
  pushed = own;
  // The listener keeps `own` rather than reading `pushed`, so a late event for an earlier patient
  // lands in that patient's list.
  world.patients.get(patient.id)!.listeners.add((payload) => own.push(payload));
  share = (await ask<StoredShare[]>('GET', 'share/all'))[0]!;
});

/**
 * Sends a request with the patient's session and key, and checks the status itself. For an
 * expected status other than 200 the body isn't parsed and the result is undefined, whatever type
 * the caller names.
 */
async function ask<Reply>(method: InjectOptions['method'], path: string, payload?: object, status = 200) {
  const headers = { 'x-vemora-session': patient.session, 'x-vemora-user-key': patient.securityKey.privateKey };
  const reply = await service.inject({ method, url: `/api/v1/${path}`, payload, headers });
  expect(reply.statusCode).toBe(status);
  return (status === 200 ? reply.json() : undefined) as Reply;
}

/**
 * Needs no session, and doesn't check the status: a refused request shows up only when the test
 * uses the reply.
 */
const control = async <Reply>(path: string, payload: object) =>
  (await service.inject({ method: 'POST', url: `/control/patients/${patient.id}/${path}`, payload })).json() as Reply;

/**
 * Reads at most 100 messages, oldest first unless `order` is -1. The filter and the options travel
 * as two JSON parts of the path, so both have to be encoded. Reading has an effect as well: it
 * resets the count of unread messages.
 */
const read = (filter: object = {}, order = 1, shareId: unknown = share._id) => {
  const options = { paging: { skip: 0, limit: 100 }, sort: { field: 'date', order } };
  const path = [{ shareId, ...filter }, options].map((part) => encodeURIComponent(JSON.stringify(part)));
  return ask<ThreadMessage[]>('GET', `message/where/${path.join('/')}`);
};

/**
 * Fetches the conversation anew, because `share` is a copy from the start of the test and doesn't
 * follow later changes.
 */
const current = (shareId: unknown = share._id) => ask<StoredShare>('GET', `share/one/${shareId}`);

/** Makes the doctor send a card, and returns its message. */
const receive = async (kind: CardName) =>
  (await control<ThreadMessage[]>('messages', { shareId: share._id, kind }))[0]!;

// The four events belong to the call, its end, the referral and the patient's response. The
// referral is received while the arguments of the last request are evaluated, so its event comes
// before the one for the response.
test('a call is announced once: not again when it ends, nor what the patient has answered', async () => {
  await receive('call');
  await receive('callEnd');
  await ask('POST', 'sendReferralResponse', { status: 2, originalCardMessage: await receive('referral') });
  expect(pushed.map(({ disableInAppPopup = false }) => disableInAppPopup)).toEqual([false, true, false, true]);
});

test.each([
  [false, 'Missed call'],
  [true, 'Video call'],
])('a call that is over, with the patient in it: %s', async (callConnected, text) => {
  const { _id: messageId } = await receive('call');
  // This has to come before the end of the call, as the text shown for an ended call depends on
  // whether the patient was connected.
  await ask('PUT', 'updateMessage', { messageId, messageUpdate: { callConnected } });
  await receive('callEnd');
  expect((await current()).associatedDoctor).toMatchObject({ lastMessageText: text });
});

// Two calls overlap here. The first, asked for by the patient's message, rings out while the
// second is open, and the end must carry the id of the first.
test('a call that rang in vain ends by itself, and not the next one', async () => {
  await ask('POST', 'newMessage', { shareId: share._id, message: 'call' });
  // While the list is still empty, the access to `type` throws, which `vi.waitFor` treats like a
  // failed expectation and tries again.
  await vi.waitFor(() => expect(pushed.at(-1)!.type).toBe('message'));
  const next = await receive('call');
  // The ringing lasts longer than the one second that `vi.waitFor` allows by default, hence the
  // limit of five seconds.
  const end = await vi.waitFor(async () => {
    const [newest] = await read({}, -1);
    expect(newest!.callRequestEnd).toBe(true);
    return newest!;
  }, 5000);
  expect(end.callId).not.toBe(next.callId);
  // The conversation still shows the second call and not a missed one, although the end of the
  // first is the newest message.
  expect((await current()).associatedDoctor).toMatchObject({ lastMessageText: 'Video call' });
});

test('the doctor comes to whoever sits in the waiting room', async () => {
  await ask('POST', 'patientWaiting', { shareId: share._id });
  await vi.waitFor(() => expect(world.patients.get(patient.id)!.awaitedCalls.size).toBe(1));
});

// Removing one app first makes the exact comparison possible: afterwards the list holds just the
// app from the card.
test('an app that a doctor has added is there', async () => {
  await ask('POST', 'removeProtocol/blood-pressure');
  const [card] = await control<ThreadMessage[]>('messages', { shareId: share._id, kind: 'apps' });
  const [{ key }] = card!.customMessageData!.protocols as [{ key: string }];
  const installed = await ask<{ protocolKey: string }[]>('GET', 'installedProtocols');
  expect(installed.map(({ protocolKey }) => protocolKey)).toEqual([key]);
});

test('a text is stored once, then the doctor sees it and answers', async () => {
  // The date of the newest message marks the start of the test, so that older messages of the
  // conversation can be filtered out below.
  const [newest] = await read({}, -1);
  const { message, thread } = await ask<{ message: ThreadMessage; thread: StoredShare }>('POST', 'newMessage', {
    shareId: share._id,
    message: 'My head aches',
  });
  expect(thread.associatedDoctor).toMatchObject({ lastMessageText: 'My head aches', lastMessageDate: message.date });
  // The order counts: the doctor has seen the text before the answer arrives.
  await vi.waitFor(() => expect(pushed.map(({ type }) => type)).toEqual(['seenMessages', 'message']));
  const [own, answer, ...others] = await read({ date: { $gt: newest!.date } });
  expect(own).toEqual(message);
  expect(answer).toMatchObject({ isOutgoing: false, _id: pushed[1]!.messageId });
  expect(others).toEqual([]);
  expect(pushed[0]!.lastSeenMessageDate! > message.date).toBe(true);
});

test('what a patient writes is answered, also when something else comes in between', async () => {
  await ask('POST', 'newMessage', { shareId: share._id, message: 'I can’t breathe' });
  await receive('notice');
  const answer = { message: expect.stringMatching(/^In an emergency, call 112 now/) };
  // The answer and the notice can be stored in either order, so the two newest messages are
  // searched instead of only the first.
  await vi.waitFor(async () =>
    expect((await read({}, -1)).slice(0, 2)).toContainEqual(expect.objectContaining(answer)),
  );
});

test('a day of messages comes in pages without a gap, and reading them counts as seen', async () => {
  const [newest] = await read({}, -1);
  await control('messages', { shareId: share._id, count: 250 });
  // Has to be checked before the messages are read, since reading sets the count to 0.
  expect((await current()).associatedDoctor!.unreadMessages).toBe(250);
  const found: ThreadMessage[] = [];
  // Each round appends a page and asks for what is later than its last message. `push` returns the
  // new length, so after the first 100 messages the date comes from `found[99]`. The pages hold
  // 100, 100, 50 and 0 messages. Two messages with the same date at the edge of a page would leave
  // a gap, because `$gt` excludes equal dates.
  for (let page = await read({ date: { $gt: newest!.date } }); page.length; )
    page = await read({ date: { $gt: found[found.push(...page) - 1]!.date } });
  expect(found.map(({ message }) => message)).toEqual(Array.from({ length: 250 }, (_, index) => `Hello ${index + 1}`));
  expect((await current()).associatedDoctor!.unreadMessages).toBe(0);
});

// The doctor is connected directly in the world, because the test needs one who is away and also
// has a booking site.
test('whoever is away answers nothing and takes no appointments: the assistant tells of 112', async () => {
  const doctor = [...directory.values()].find(({ awayMode, bookingSite }) => isAway(awayMode) && bookingSite)!;
  const { _id: shareId } = connect(world.patients.get(patient.id)!, {
    associatedDoctor: { doctorId: doctor.doctorId },
  });
  await ask('POST', 'newMessage', { shareId, message: 'prescription' });
  await vi.waitFor(async () => expect(await read({}, 1, shareId)).toHaveLength(2));
  // Waits a little longer, to show that no answer follows the notice. Without the pause, a late
  // one would go unnoticed.
  await setTimeout(100);
  const [, notice, ...others] = await read({}, 1, shareId);
  expect(notice!.assistantMessage!.messages!.join()).toContain('call 112 now');
  // There is no `seenMessages` event either, as the doctor hasn't read the message.
  expect([others, pushed.map(({ type }) => type)]).toEqual([[], ['message']]);
  const [first] = freeTimes(doctor);
  // Without a free time, `first` would be undefined, the comparison false, and the test would fail
  // too.
  expect(first! > doctor.awayMode!.untilDate!).toBe(true);
});

test('a line can break after the message was stored', async () => {
  await control('disturbances', { path: 'newMessage', after: true, drop: true });
  // An injected request has no connection that could break, so this test listens on a real port.
  // Port 0 lets the system choose a free one.
  const address = await service.listen({ host: '127.0.0.1', port: 0 });
  const request = fetch(`${address}/api/v1/newMessage`, {
    method: 'POST',
    body: JSON.stringify({ shareId: share._id, message: 'Did it arrive?' }),
    headers: {
      'Content-Type': 'application/json',
      'X-Vemora-Session': patient.session,
      'X-Vemora-User-Key': patient.securityKey.privateKey,
    },
  });
  await expect(request).rejects.toThrow('fetch failed');
  // The app sees a failure although the message is stored, exactly once.
  expect((await read()).filter(({ message }) => message === 'Did it arrive?')).toHaveLength(1);
});

test('a case waits for its payment, is taken by a doctor, and stays until they have concluded', async () => {
  // Without a `shareId`, the message opens a new conversation, whose id the rest of the test uses
  // instead of `share._id`.
  const { thread, message } = await ask<{ message: ThreadMessage; thread: StoredShare }>('POST', 'newMessage', {
    shareId: null,
    message: 'What is this rash?',
    caseData: { specialty: 4, language: 'en', urgent: true, isPaymentOrder: true },
  });
  expect(thread).toMatchObject({
    waitPaymentCase: true,
    requestStatus: 1,
    requestData: { specialty: 4, urgent: true },
  });
  expect(message).toMatchObject({ isVemoraRequest: true, shareId: thread._id });
  await ask('POST', 'usePatientVoucher', { shareId: thread._id });
  // A doctor takes the case some time after the payment, which moves the status from 1 to 2.
  await vi.waitFor(async () => expect((await current(thread._id)).requestStatus).toBe(2));
  expect((await read({}, 1, thread._id)).filter(({ requestTaken }) => requestTaken)).toHaveLength(1);
  expect((await current(thread._id)).associatedDoctor!.doctorName).toContain('Maria Koleva');

  // The refusal comes with status 200, so it can be told from a success only by the body. After
  // the diagnosis, the same request returns a string.
  expect(await ask('DELETE', `share/${thread._id}`)).toEqual({ deletionProhibited: true });
  await control('messages', { shareId: thread._id, kind: 'diagnosis' });
  expect(await ask('DELETE', `share/${thread._id}`)).toEqual(expect.any(String));
});

test('a paid request is marked in the connection and told in the conversation', async () => {
  const { paymentMessage } = await receive('payment');
  expect((await current()).payments!.at(-1)).toMatchObject({ id: paymentMessage!.id, type: 1, status: 1 });
  await ask('POST', 'usePatientVoucher', { shareId: share._id });
  expect((await current()).payments!.at(-1)).toMatchObject({ status: 2, provider: 'vemoravoucher' });
  // Paying leaves the message with the request at status 1 and adds a second one from the patient,
  // a copy with status 2. Matching against a list also checks its length, so there must be exactly
  // two.
  expect((await read()).filter((message) => message.paymentMessage?.id === paymentMessage!.id)).toMatchObject([
    { paymentMessage: { status: 1 } },
    { paymentMessage: { ...paymentMessage, status: 2 }, isOutgoing: true },
  ]);
  // Type 3 declines a payment. This one is already paid, so `refuseLateAnswer` refuses with 400.
  // The next request is still open, and declining it sets its status to 3.
  const late = { ...paymentMessage, type: 3, status: 3 };
  await ask('POST', 'newMessage', { shareId: share._id, message: '', paymentMessage: late }, 400);
  const declined = await receive('payment');
  const answer = { ...declined.paymentMessage, type: 3, status: 3 };
  await ask('POST', 'newMessage', { shareId: share._id, message: '', paymentMessage: answer });
  expect((await current()).payments!.at(-1)!.status).toBe(3);
  // None of these messages may get a reply.
  await setTimeout(100);
  expect((await read({}, -1))[0]).toMatchObject({ paymentMessage: { status: 3 } });
});

test('a child is referred with the age of the child', async () => {
  // Replacing `share` makes `receive` send to the child's conversation. `beforeEach` sets it again
  // for the next test.
  share = (await ask<StoredShare[]>('GET', 'share/all')).find(({ childId }) => childId)!;
  const { birthDate, name } = (await receive('referral')).customMessageData!.patient as Record<string, unknown>;
  const [child] = world.patients.get(patient.id)!.family.get(share.childId!)!.records('profile');
  expect([name, birthDate]).toEqual([`${child!.firstName} ${child!.lastName}`, child!.birthDate]);
});

test('whoever agrees to a referral gets a conversation with the other doctor', async () => {
  const card = await receive('consent');
  const { referralConsentId } = card.customMessageData!;
  const body = { referralConsentId, updateMessageShareId: share._id };
  // The reply names the old conversation. The id of the new one is found on the card, which has to
  // be fetched again because `card` was received before the consent.
  expect(await ask('POST', 'acceptReferralConsentRequest', body)).toEqual({ thread: { shareId: share._id } });
  const { customMessageData } = await ask<ThreadMessage>('GET', `message/one/${card._id}`);
  const { shareId } = customMessageData!.patient as { shareId: string };
  expect(customMessageData!.status).toBe(3);
  const { name } = card.customMessageData!.receivingDoctor as { name: string };
  expect((await current(shareId)).associatedDoctor!.doctorName).toBe(name);
  expect((await read({}, -1))[0]).toMatchObject({
    systemMessageType: 'referralConsentResponseMessage',
    customMessageData: { referralConsentId },
  });
});

test('the first answer to a referral counts', async () => {
  const card = await receive('consent');
  const answer = { referralConsentId: card.customMessageData!.referralConsentId, updateMessageShareId: share._id };
  await ask('POST', 'declineReferralConsentRequest', answer);
  // The card has been declined, so agreeing to it is refused and its status stays at 2 instead of
  // becoming 3.
  await ask('POST', 'acceptReferralConsentRequest', answer, 400);
  expect((await ask<ThreadMessage>('GET', `message/one/${card._id}`)).customMessageData!.status).toBe(2);
});

test('a document is signed once for each time that it is asked for', async () => {
  // Doesn't use `ask`, because the route lies outside `/api/v1` and takes the key in the body. It
  // returns the status, so that the test can expect both outcomes.
  const sign = async (document: ImageRecord) => {
    const payload = { imageId: document._id, pagesNumbers: [], privateKey: patient.securityKey.privateKey };
    const headers = { 'x-vemora-session': patient.session };
    return (await service.inject({ method: 'POST', url: '/mergePages', payload, headers })).statusCode;
  };
  const [document] = (await receive('documentToSign')).images!;
  expect(await sign(document!)).toBe(200);
  const images = [{ ...document!, _id: 'copy', docPdfData: null }];
  const send = (signedDocumentId: string) =>
    ask('POST', 'newMessage', { shareId: share._id, message: '', images, customMessageData: { signedDocumentId } });
  // Signing alone doesn't use up the request, nor does a message that names another document. Only
  // sending the signed document under its own id closes it, until the doctor asks again.
  await send('another');
  expect(await sign(document!)).toBe(200);
  await send(document!._id);
  expect(await sign(document!)).toBe(400);
  await receive('documentToSign');
  expect(await sign(document!)).toBe(200);
});

test('a voice message can be played from any place', async () => {
  const form = new FormData();
  form.set('data', new Blob(['0123456789']), 'blob');
  form.set('duration', '7');
  // Serves just to encode the form. The body and the content type must come from the same request,
  // because the header names the boundary that separates the parts.
  const request = new Request('http://localhost', { method: 'POST', body: form });
  const { privateKey } = patient.securityKey;
  const saved = await service.inject({
    method: 'POST',
    url: '/api/v1/saveAudio',
    payload: Buffer.from(await request.arrayBuffer()),
    headers: {
      'content-type': request.headers.get('content-type')!,
      'x-vemora-session': patient.session,
      'x-vemora-user-key': privateKey,
    },
  });
  const { _id, images, audioDuration } = saved.json();
  expect(audioDuration).toBe(7);
  const file = (key: string) => `/api/v1/audioFile/${patient.id}/${_id}/${images[0]._id}/${key}/${images[0].name}`;
  // The file has ten bytes, each equal to its position, so a part shows where it was cut.
  // `bytes=2-4` includes both ends and gives `234`, `bytes=-3` means the last three, and
  // `bytes=10-` starts just behind the last byte, hence 416.
  for (const [range, status, part] of [
    [undefined, 200, '0123456789'],
    ['bytes=0-', 206, '0123456789'],
    ['bytes=2-4', 206, '234'],
    ['bytes=-3', 206, '789'],
    ['bytes=10-', 416, ''],
  ] as const) {
    // No session is sent: the key in the path is enough to open the file. Without a range, the
    // spread adds no header.
    const reply = await service.inject({ url: file(privateKey), headers: { ...(range && { range }) } });
    expect([reply.statusCode, reply.payload]).toEqual([status, part]);
  }
  expect((await service.inject(file('ab'.repeat(32)))).statusCode).toBe(404);
});

test('a group is joined once, by its code, and no paper of the patient is sent to it', async () => {
  const { shareId } = await ask<{ shareId: string }>('POST', 'groupChat/joinGroup', { code: 'diabetes' });
  // The code is given in capitals this time, and leads to the same conversation instead of a
  // second one.
  expect(await ask('POST', 'groupChat/joinGroup', { code: 'DIABETES' })).toEqual({ shareId });
  const muted = await ask('POST', 'groupChat/toggleMute', { threadId: shareId, isMuted: true });
  expect(muted).toMatchObject({ _id: shareId, groupChat: { isMutedChat: true, isAnonymousChat: true } });
  await ask('POST', 'groupChat/joinGroup', { code: 'nobody' }, 404);
  await ask('POST', 'newMessage', { shareId, message: 'document' });
  await vi.waitFor(async () => expect((await read({}, -1, shareId))[0]!.message).toContain('112'));
});

test('a card is sent by its name, or when the patient writes its word', async () => {
  for (const kind of Object.keys(cards)) {
    // The cards go out one after the other to the same patient, and each must be stored just as
    // the control route returned it.
    const message = await receive(kind as CardName);
    expect(await ask('GET', `message/one/${message._id}`)).toEqual(message);
  }
  await ask('POST', 'newMessage', { shareId: share._id, message: 'Rezept' });
  await vi.waitFor(async () =>
    expect((await read({}, -1))[0]).toMatchObject({ conclusionType: 'patientPrescription', isOutgoing: false }),
  );
});

test('nobody is prescribed what they have been told to stop, and a girl gets no tablets of her mother’s', async () => {
  const all = await ask<StoredShare[]>('GET', 'share/all');
  const prescribed = await Promise.all(
    all.map(async ({ _id, childId }) => {
      // `read` returns the first 100 messages of a conversation, so later ones aren't examined.
      const messages = await read({}, 1, _id);
      const stopped = messages.findIndex(({ message }) => /stop it today/.test(message ?? ''));
      // In a child's conversation all these messages count. Otherwise only those after the first
      // advice to stop do, and none if there is no such advice, where `findIndex` gives -1.
      const later = JSON.stringify(childId ? messages : stopped < 0 ? [] : messages.slice(stopped + 1));
      // The pattern can't pass a closing brace, so the name has to follow `ingredients` before the
      // object ends. A mere mention in a text doesn't count.
      return later.match(/ingredients[^}]*ramipril/gi) ?? [];
    }),
  );
  expect(prescribed.flat()).toEqual([]);
});

test('a document for a child can be opened in the child’s conversation, and nobody gets papers of somebody else', async () => {
  const child = (await ask<StoredShare[]>('GET', 'share/all')).find(({ childId }) => childId)!;
  const sent = (kind: CardName) => control<ThreadMessage[]>('messages', { shareId: child._id, kind });
  // The child's conversation gets the card without pictures, while the document below comes with
  // exactly one.
  expect((await sent('pictures'))[0]!.images).toBeUndefined();
  const [message] = await sent('documentToSign');
  const person = world.patients.get(patient.id)!.family.get(child.childId!)!;
  expect(message!.images).toHaveLength(1);
  for (const { _id, images } of message!.images!) {
    // Both the record and its files must belong to the child, not to the patient who holds the
    // account.
    expect(person.records('image').some((record) => record._id === _id)).toBe(true);
    expect(images.every((file) => person.files.has(file._id))).toBe(true);
  }
});
