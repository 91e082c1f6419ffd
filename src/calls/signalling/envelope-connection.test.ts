/*
 * Tests `EnvelopeConnection` without a view model: messages of the doctor's side come in through
 * `onMessage`, and states of the network through `FakePeer.last.become`. The clock starts at 0, so
 * the times in `sent` are milliseconds since the start of a test. `start` has to run first,
 * because it creates the connection, gives it the user's audio and puts it online. The first offer
 * follows after 1000 ms.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { MemoryDatabase } from '../../platform/realtime-database/memory-database';
import { FakePeer, FakeStream, FakeTrack, fakeMedia } from '../testing/fake-peer';
import { type EnvelopeCall, EnvelopeConnection } from './envelope-connection';
import type { SignalPayload } from './signal-envelopes';
import { SignalServer } from './signal-server';

let connection: EnvelopeConnection;
let sent: { at: number; payload: SignalPayload }[];
let call: EnvelopeCall;

const offers = () => sent.filter(({ payload }) => payload.sdp?.type === 'offer').map(({ at }) => at);
const pass = (time: number) => vi.advanceTimersByTimeAsync(time);
const stream = () => new FakeStream([new FakeTrack('audio')]) as unknown as MediaStream;

function start(fields: Partial<EnvelopeCall> = {}) {
  vi.useFakeTimers({ now: 0 });
  fakeMedia();
  sent = [];
  call = {
    useVP8: false,
    isCameraActive: true,
    leavesOffers: false,
    createConnection: () => new RTCPeerConnection(),
    dropConnection: (pc: RTCPeerConnection) => pc.close(),
    setWaitingIndicators() {},
    onDoctorLeft() {},
    logMethod() {},
    logError: vi.fn(),
    ...fields,
  } as EnvelopeCall;
  const envelopes = { send: async (payload: SignalPayload) => void sent.push({ at: Date.now(), payload }) };
  connection = new EnvelopeConnection(call, envelopes, new SignalServer(new MemoryDatabase(), 'call'));
  connection.onOwnMedia(stream());
  connection.setOnline(true);
}
beforeEach(() => start());

test('it offers again and again, ever more seldom, until the doctor’s side answers', async () => {
  await pass(80_000);
  const gaps = offers().map((at, index, all) => at - (all[index - 1] ?? 0));
  // The pauses start at 2900 ms and grow by 3000 ms. After 14,900 the next would be 17,900, so the
  // limit of 15,000 applies. The eighth offer is sent at 75,500 ms.
  expect(gaps).toEqual([1000, 2900, 5900, 8900, 11_900, 14_900, 15_000, 15_000]);
  connection.onMessage({ sdp: { type: 'answer', sdp: 'answer' } });
  // The second answer must change nothing, because the doctor's side may answer every repeated offer.
  connection.onMessage({ sdp: { type: 'answer', sdp: 'answer' } });
  // Comes before the answer is fully applied. Otherwise the time-out of 15 seconds would start,
  // and the connection would be replaced.
  FakePeer.last.become('connected');
  await pass(60_000);
  expect([offers().length, FakePeer.all.length, FakePeer.last.signalingState]).toEqual([8, 1, 'stable']);
});

test('candidates wait for the answer, and go in their order', async () => {
  await pass(1000);
  const candidates = [{ candidate: 'one' }, { candidate: 'two' }, { candidate: 'three' }];
  connection.onMessage({ ice: candidates[0] });
  connection.onMessage({ ice: candidates[1] });
  expect(FakePeer.last.candidates).toEqual([]);
  connection.onMessage({ sdp: { type: 'answer', sdp: 'answer' } });
  await pass(0);
  connection.onMessage({ ice: candidates[2] });
  expect(FakePeer.last.candidates).toEqual(candidates);
});

test('both offer at once: the doctor’s offer is answered and this side’s is forgotten', async () => {
  await pass(1000);
  // This side has offered and has no remote description yet, so its connection is replaced by one
  // that only answers.
  connection.onMessage({ sdp: { type: 'offer', sdp: 'offer' } });
  await pass(0);
  FakePeer.last.become('connected');
  await pass(30_000);
  expect(sent.at(-1)!.payload.sdp?.type).toBe('answer');
  expect(offers()).toEqual([1000]);
});

test('a connection that fails is made anew after a second, and only with a line to the database', async () => {
  await pass(1000);
  FakePeer.last.become('failed');
  await pass(999);
  expect(FakePeer.all.length).toBe(1);
  await pass(1);
  // The new connection offers at once, without the initial 1000 ms, because the user's media is
  // already open.
  expect([FakePeer.all.length, offers()]).toEqual([2, [1000, 2000]]);
  connection.setOnline(false);
  FakePeer.last.become('disconnected');
  await pass(20_000);
  // The pause is over, but without the database no connection is created. `setOnline(true)` then
  // makes up for it at once.
  expect(FakePeer.all.length).toBe(2);
  connection.setOnline(true);
  await pass(0);
  expect(FakePeer.all.length).toBe(3);
});

// The time-out of 6000 ms and the pause of 1000 ms give the second connection at 7000 ms.
// `connecting` starts this time-out only after the connection was established once.
test.each([
  [5900, 1],
  [6000 + 1000, 2],
])('a connection that looks for its way again for %d ms: %d in all', async (time, count) => {
  FakePeer.last.become('connected');
  FakePeer.last.become('checking', 'connecting');
  await pass(time);
  expect(FakePeer.all.length).toBe(count);
});

test('an answer whose candidates were lost on the way: the two begin anew', async () => {
  await pass(1000);
  connection.onMessage({ sdp: { type: 'answer', sdp: 'answer' } });
  // Handshake at 1000 ms, time-out at 16,000, pause until 17,000, when the second connection
  // offers.
  await pass(15_000 + 1000);
  expect([FakePeer.all.length, offers()]).toEqual([2, [1000, 17_000]]);
  connection.onMessage({ sdp: { type: 'answer', sdp: 'answer' } });
  await pass(10_000);
  FakePeer.last.become('connected');
  await pass(60_000);
  expect(FakePeer.all.length).toBe(2);
});

// The request at 1000 ms is sent even if the doctor has offered at 500 ms, but it isn't repeated
// then. Otherwise it is repeated at 3900 and 9800 ms; the next would come at 18,700.
test.each([
  ['is there first', 500, [1000]],
  ['comes later', 12_000, [1000, 3900, 9800]],
])('the phone whose web view can’t offer asks a doctor who %s to, until they do', async (_who, arrival, wishes) => {
  start({ leavesOffers: true });
  await pass(arrival);
  connection.onMessage({ sdp: { type: 'offer', sdp: 'offer' } });
  await pass(0);
  FakePeer.last.become('connected');
  await pass(60_000);
  const asked = sent.filter(({ payload }) => payload.showOtherVideo);
  expect([asked.map(({ at }) => at), offers(), FakePeer.all.length]).toEqual([wishes, [], 1]);
});

test('after its end nothing happens any more', async () => {
  await pass(1000);
  // Without this, the offer would be repeated at 3900 ms.
  connection.end();
  await pass(60_000);
  expect([offers(), FakePeer.all.length, vi.getTimerCount()]).toEqual([[1000], 1, 0]);
});
