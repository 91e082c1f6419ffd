/*
 * Drives `PoliteConnection` together with a real `SignalServer` over an in-memory database and
 * fake peer connections. The tests play the doctor by writing records under one path and read what
 * the patient's side stored under the other. Time is faked, so restarts and time-outs happen only
 * when a test advances the clock. Connections are counted from 0 in order of creation, so "offer
 * of 1" comes from the second one.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { MemoryDatabase } from '../../platform/realtime-database/memory-database';
import { FakePeer, FakeStream, FakeTrack, fakeMedia } from '../testing/fake-peer';
import type { CallParty } from './call-party';
import { PoliteConnection } from './polite-connection';
import { SignalServer } from './signal-server';

const DOCTOR = 'video-v2/call/md';
const PATIENT = 'video-v2/call/vemora';

let database: MemoryDatabase;
let connection: PoliteConnection;
let errors: unknown[];

/**
 * One millisecond lets pending promises and zero-delay restarts run, yet stays far below the
 * 10,000 ms time-out.
 */
const settle = () => vi.advanceTimersByTimeAsync(1);
/**
 * `msgIdx` and `timestamp` can stay constant, because `SignalServer` reads only `msg`.
 */
const write = (place: string, type: string, message: object) =>
  database.set(`${DOCTOR}/${place}`, { msg: JSON.stringify(message), type, msgIdx: 1, timestamp: 1 });
const describe = (type: string, sdp: string = type) => write('sdp', type, { type, sdp });
const written = () => {
  const record = database.values.get(`${PATIENT}/sdp`) as { msg: string } | undefined;
  return record && JSON.parse(record.msg);
};

// Each test starts with connection 0 already made and its offer stored, so an answer from the
// doctor is accepted at once.
beforeEach(async () => {
  vi.useFakeTimers();
  fakeMedia();
  errors = [];
  database = new MemoryDatabase();
  const call: Partial<CallParty> = {
    callId: 'call',
    database,
    callClosed: false,
    sentStream: new FakeStream([new FakeTrack('audio')]) as unknown as MediaStream,
    createConnection: () => new RTCPeerConnection(),
    dropConnection: (pc) => pc.close(),
    setWaitingIndicators() {},
    onDoctorLeft() {},
    logMethod() {},
    logError: (error) => errors.push(error),
  };
  connection = new PoliteConnection(call as CallParty, new SignalServer(database, 'call'), () => {});
  connection.setOnline(true);
  await settle();
});

test('it offers, takes the answer, and reads the doctor’s candidates only then', async () => {
  // This candidate stays in the database, because the server listens for candidates only after a
  // description was handled. It is then delivered before the late one.
  await write('ice/1', 'ice', { candidate: 'early' });
  expect(written()).toEqual({ type: 'offer', sdp: 'offer of 0' });
  await describe('answer');
  await settle();
  await write('ice/2', 'ice', { candidate: 'late' });
  expect(FakePeer.last.signalingState).toBe('stable');
  expect(FakePeer.last.candidates).toEqual([{ candidate: 'early' }, { candidate: 'late' }]);
  // Nothing of the doctor's remains: the answer was acknowledged, and each candidate was removed
  // when it was read.
  expect([...database.values.keys()].filter((key) => key.startsWith(DOCTOR))).toEqual([]);
});

test('when both offer at once the doctor’s offer is answered, over one connection', async () => {
  await describe('offer');
  await settle();
  expect(written().type).toBe('answer');
  expect(FakePeer.all.filter(({ signalingState }) => signalingState !== 'closed')).toEqual([FakePeer.last]);
  expect(errors).toEqual([]);
});

test('the doctor’s offer gets a new connection also while the browser takes in the own one', async () => {
  connection.setOnline(false);
  // The promise never settles, so connection 1 stays "stable" while its offer is under way. Only
  // `#makingOffer` shows that an offer exists. The mock works once, so connection 2 can still set
  // its answer.
  vi.spyOn(FakePeer.prototype, 'setLocalDescription').mockReturnValueOnce(new Promise(() => {}));
  connection.setOnline(true);
  await settle();
  await describe('offer');
  await settle();
  expect(written()).toEqual({ type: 'answer', sdp: 'answer of 2' });
});

test('a doctor’s side that begins anew gets a new connection, and one that only looks for another way doesn’t', async () => {
  await describe('answer', 'a=fingerprint:sha-256 01');
  await settle();
  // The fingerprint equals that of the answer, so connection 0 is kept. With 02 below, it is
  // closed and connection 1 answers.
  await describe('offer', 'm=audio\r\na=fingerprint:sha-256 01');
  await settle();
  expect(FakePeer.all.length).toBe(1);
  await describe('offer', 'm=audio\r\na=fingerprint:sha-256 02');
  await settle();
  expect([FakePeer.all.length, FakePeer.all[0]!.signalingState]).toEqual([2, 'closed']);
  expect(written()).toEqual({ type: 'answer', sdp: 'answer of 1' });
});

// After the first answer the state is "stable", so the second is only acknowledged and never
// reaches the peer connection.
test('an answer that comes too late is removed and changes nothing', async () => {
  await describe('answer');
  await settle();
  await describe('answer', 'again');
  await settle();
  expect([FakePeer.all.length, errors, database.values.has(`${DOCTOR}/sdp`)]).toEqual([1, [], false]);
});

test('a description that is refused twice goes away, and the call waits for a better one', async () => {
  await describe('answer', 'broken');
  // The first refusal leaves the record stored and restarts after 0 ms. The server's reset then
  // listens again and reads the same record a second time, which removes it.
  await vi.advanceTimersByTimeAsync(100);
  expect(database.values.has(`${DOCTOR}/sdp`)).toBe(false);
  const count = FakePeer.all.length;
  await vi.advanceTimersByTimeAsync(5000);
  expect(FakePeer.all.length).toBe(count);
  await describe('answer');
  await settle();
  expect(FakePeer.last.signalingState).toBe('stable');
});

// The columns are state, waiting time and expected number of connections. A lost connection is
// replaced inside the event handler, while "checking" gets 10,000 ms: 9000 is too short, 10,100 is
// enough.
test.each([
  ['failed', 0, 2],
  ['disconnected', 0, 2],
  ['checking', 9000, 1],
  ['checking', 10_100, 2],
])('a connection that is "%s" for %d ms: %d in all', async (state, time, count) => {
  FakePeer.last.become(state, 'connecting');
  await vi.advanceTimersByTimeAsync(time);
  expect(FakePeer.all.length).toBe(count);
});

test('two who have found a way on which nothing can be said begin anew', async () => {
  const { last } = FakePeer;
  last.become('checking', 'connecting');
  // `connectionState` remains "connecting", so `#judge` starts the time-out again although ICE
  // reports success.
  last.iceConnectionState = 'connected';
  last.oniceconnectionstatechange!();
  await vi.advanceTimersByTimeAsync(10_100);
  expect(FakePeer.all.length).toBe(2);
});

test('two who have agreed and find no way begin anew', async () => {
  await describe('answer');
  // No state event occurs here. The time-out comes from the end of `#handle`, which finds the
  // connection still "new".
  await vi.advanceTimersByTimeAsync(10_100);
  expect([FakePeer.all.length, written()]).toEqual([2, { type: 'offer', sdp: 'offer of 1' }]);
  // The doctor hasn't answered the second connection's offer. That connection stays, because the doctor may still come.
  await vi.advanceTimersByTimeAsync(60_000);
  expect(FakePeer.all.length).toBe(2);
});

test('without the line to the database nothing is made; once it is back there is one new connection', async () => {
  connection.setOnline(false);
  database.online = false;
  await vi.advanceTimersByTimeAsync(30_000);
  expect([connection.pc, FakePeer.all.length]).toEqual([undefined, 1]);
  connection.setOnline(true);
  await settle();
  expect(written()).toEqual({ type: 'offer', sdp: 'offer of 1' });
});

test('the doctor leaves: no connection until the call ends, and then nothing listens', async () => {
  await write('callclosed', 'callclosed', { closed: true });
  // Longer than the time-out, to show that dropping the connection left no restart pending.
  await vi.advanceTimersByTimeAsync(30_000);
  expect([connection.pc, FakePeer.all.length]).toEqual([undefined, 1]);
  connection.end();
  await settle();
  expect(database.listeners).toBe(0);
  expect(database.values.has(`${PATIENT}/callclosed`)).toBe(true);
});
