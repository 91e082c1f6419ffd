/*
 * Runs the media server client against a fake media server and a fake browser, joined by an
 * in-memory database. A request travels as a record pushed under the call; the listener set up
 * before each test notes its name and pushes the response from `answers` to the request's
 * `callbackRef`. Tests steer the server by replacing entries of `answers`, and the connections
 * through `handlers`. This state is shared by the module and renewed before each test, while the
 * two tracks are reused.
 */
import { Device, type types } from 'mediasoup-client';
import * as parameters from 'mediasoup-client/fakeParameters';
import { FakeHandler } from 'mediasoup-client/handlers/FakeHandler';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { MemoryDatabase } from '../../../platform/realtime-database/memory-database';
import { fakeTrack } from '../../testing/fake-group-peer';
import { MediaServerClient } from './media-server-client';

/**
 * Record that `MediaServerRequest` pushes under the call. `requestId` goes back with the response,
 * so that a late one can still be told apart from the others.
 */
interface Asked {
  sender: string;
  message: { request: string; payload?: Record<string, unknown>; requestId: string; callbackRef: string };
}

let database: MemoryDatabase;
let client: MediaServerClient;
/**
 * Request names in order of arrival. Tests empty it to look only at what follows.
 */
let requests: string[];
/** Fakes of the browser's side of each connection to the media server. */
let handlers: FakeHandler[];
/** Responses of the fake media server by request. A function that returns
 *  nothing leaves its request without a response. */
let answers: Record<string, (payload: never) => object | undefined>;
const [microphone, camera] = [fakeTrack('audio', 'mic'), fakeTrack('video', 'camera')];

/**
 * One track in a `consume` response. The producer id follows from the consumer id, 'b1' giving 'b1
 * producer', which lets tests name the same track when calling `consumeProducer`.
 */
const received = (kind: 'audio' | 'video', id: string) => ({
  id,
  producerId: `${id} producer`,
  kind,
  rtpParameters: parameters.generateConsumerRemoteParameters({
    id,
    codecMimeType: kind === 'audio' ? 'audio/opus' : 'video/VP8',
  }).rtpParameters,
});

const everything = {
  B: { b1: received('audio', 'b1'), b2: received('video', 'b2') },
  C: { c1: received('audio', 'c1') },
};

beforeEach(() => {
  database = new MemoryDatabase();
  requests = [];
  handlers = [];
  answers = {
    getRouterRtpCapabilities: () => parameters.generateRouterRtpCapabilities(),
    createProducerTransport: () => parameters.generateTransportRemoteParameters(),
    createConsumerTransport: () => parameters.generateTransportRemoteParameters(),
    produce: ({ kind }: { kind: string }) => ({ id: `my ${kind}` }),
    consume: () => everything,
  };
  database.onChildAdded('call', (record) => {
    const { request, payload, requestId, callbackRef } = (record as Asked).message;
    requests.push(request);
    // Requests without an entry, such as `close`, get a plain success, so deleting an entry is not
    // the same as silencing it.
    const message = (answers[request] ?? (() => ({ done: true })))(payload as never);
    if (message) void database.push(callbackRef, { sender: 'server', requestId, message });
  });
  client = open(true);
  // Besides keeping the output quiet, the spy lets a test check that nothing was logged.
  vi.spyOn(console, 'error').mockImplementation(() => {});
});
afterEach(() => vi.restoreAllMocks());

const handlerFactory = FakeHandler.createFactory(parameters);
/** Fake browser whose connections are established as soon as they are requested. */
const connecting: types.HandlerFactory = {
  ...handlerFactory,
  factory(options) {
    const handler = handlerFactory.factory(options) as FakeHandler;
    handlers.push(handler);
    handler.on('@connectionstatechange', (state) => {
      // This listener is attached before the transport gets the handler, so it runs first. Without
      // the delay, the transport would hear 'connected' before 'connecting' and end in the wrong
      // state.
      if (state === 'connecting') setTimeout(() => handler.setConnectionState('connected'));
    });
    return handler;
  },
};

const open = (isVideoCall: boolean) =>
  new MediaServerClient({
    database,
    device: new Device({ handlerFactory: connecting }),
    callId: 'call',
    myId: 'A',
    otherPeers: ['B', 'C'],
    isVideoCall,
  });

/**
 * Must be called before the action that leads to the event, since an event triggered earlier is
 * missed. Only the first event counts.
 */
const consumed = () =>
  new Promise<object | undefined>((resolve) => {
    client.bind('consume', ({ peerConsumers }) => resolve(peerConsumers));
  });

test('a start sends the own tracks and receives everybody; a second one does it again', async () => {
  // The second round uses the same client, whose device is already loaded, and the same tracks,
  // which must have survived the end of the first session.
  for (const _time of [1, 2]) {
    requests = [];
    const others = consumed();
    expect(await client.start(microphone, camera)).toBe(true);
    expect(await others).toMatchObject({
      B: { b1: { consumerId: 'b1', track: { kind: 'audio' } }, b2: { track: { kind: 'video' } } },
      C: { c1: { track: { kind: 'audio' } } },
    });
    // The capabilities are requested in both rounds, because the client checks whether the device
    // is loaded only after the response.
    expect(requests.slice(0, 4)).toEqual([
      'close',
      'getRouterRtpCapabilities',
      'createProducerTransport',
      'connectProducerTransport',
    ]);
    expect(requests.filter((name) => name === 'produce')).toHaveLength(2);
  }
  // Matches only places directly below the call, where requests are stored: each must have been
  // removed after its push.
  expect([...database.values.keys()].filter((place) => /^call\/[^/]+$/.test(place))).toEqual([]);
});

test('a browser takes everybody in one step; when it refuses, the way to the others is lost, and a new one is needed', async () => {
  const receive = vi.spyOn(FakeHandler.prototype, 'receive');
  const others = consumed();
  await client.start(microphone, camera);
  await others;
  // A single call holds three tracks, because the client asks for them all before waiting for one.
  expect(receive.mock.calls[0]![0].map(({ trackId }) => trackId)).toEqual(['b1', 'b2', 'c1']);
  const lost = new Promise((resolve) => {
    client.bind('way', (way) => way.state === 'lost' && resolve(way.direction));
  });
  // The type matters: for an error other than a `DOMException` the client only logs, and `lost`
  // would stay pending.
  receive.mockRejectedValue(new DOMException('', 'OperationError'));
  await client.start(microphone, camera);
  expect(await lost).toBe('recv');
});

test('an audio call sends no picture, and who joins later is received once', async () => {
  client = open(false);
  // The start asks with '*' and gets no tracks, so no 'consume' event is triggered until the later
  // request for 'b1 producer' is answered.
  answers.consume = ({ producerInfos }: { producerInfos: { producerId: string }[] }) =>
    producerInfos[0]!.producerId === '*' ? { nobody: {} } : { B: { b1: received('audio', 'b1') } };
  await client.start(microphone, camera);
  expect(requests.filter((name) => name === 'produce')).toHaveLength(1);
  const news: object[] = [];
  client.bind('newproducer', (producer) => news.push(producer));
  const message = { participantId: 'B', producerId: 'b1 producer', kind: 'audio' };
  await database.push(client.signalling.callbackRef, { sender: 'server', event: 'newProducer', message });
  expect(news).toEqual([{ peerId: 'B', producerId: 'b1 producer', kind: 'audio' }]);
  const others = consumed();
  await client.consumeProducer('B', 'b1 producer');
  expect(await others).toMatchObject({ B: { b1: { consumerId: 'b1' } } });
  requests = [];
  await client.consumeProducer('B', 'b1 producer');
  // The producer is already among the session's consumers, so the client returns before sending a
  // request.
  expect(requests).toEqual([]);
});

test('who has come back is still heard after the way in was interrupted: their dead tracks aren’t told again', async () => {
  const others = consumed();
  await client.start(microphone, camera);
  await others;
  const told: object[] = [];
  client.bind('consume', ({ peerConsumers }) => told.push(peerConsumers));
  answers.consume = () => ({ B: { b3: received('audio', 'b3') } });
  await client.consumeProducer('B', 'b3 producer');
  // Being connected again makes the client look for tracks to report, but the list was emptied
  // when b3 was told. A second event would make `told` too long.
  for (const state of ['disconnected', 'connected'] as const)
    for (const handler of handlers) handler.setConnectionState(state);
  expect(told).toMatchObject([{ B: { b3: { consumerId: 'b3' } } }]);
});

test.each(['close', 'getRouterRtpCapabilities', 'createProducerTransport', 'produce', 'createConsumerTransport'])(
  'a start that waits for "%s" ends quietly when another one begins or the call ends',
  async (silent) => {
    const answer = answers[silent];
    answers[silent] = () => undefined;
    const first = client.start(microphone, camera);
    await vi.waitFor(() => expect(requests).toContain(silent));
    // The server must respond again before the second start, which would otherwise wait at the
    // same request.
    if (answer) answers[silent] = answer;
    else delete answers[silent];
    const second = client.start(microphone, camera);
    expect([await first, await second]).toEqual([false, true]);

    answers[silent] = () => undefined;
    // Without this, names from the earlier starts would end the next wait at once.
    requests = [];
    const third = client.start(microphone, camera);
    await vi.waitFor(() => expect(requests).toContain(silent));
    // In the 'close' case this lets `dispose` get its response instead of waiting for the
    // time-out.
    delete answers[silent];
    await client.dispose();
    expect([await third, requests.at(-1)]).toEqual([false, 'close']);
    // The only remaining listener is the test's own.
    expect([database.listeners, console.error]).toEqual([1, expect.toSatisfy((log) => !log.mock.calls.length)]);
  },
);

test('while the microphone is disconnected the camera is sent, and can be replaced', async () => {
  const disconnected = Object.assign(fakeTrack('audio', 'lost'), { readyState: 'ended' });
  await client.start(disconnected, camera);
  expect(requests.filter((name) => name === 'produce')).toHaveLength(1);
  expect(await client.replaceTrack(fakeTrack('video', 'another'))).toBe(true);
  // The ended track was filtered out before sending, so there is no audio producer to take the
  // microphone.
  expect(await client.replaceTrack(microphone)).toBe(false);
});

test('a media server that never says that it has closed is not waited for', async () => {
  vi.useFakeTimers();
  answers.close = () => undefined;
  const start = client.start(microphone);
  // The time-out is 10,000 ms: at 9,900 the start still waits, and at 10,100 it has gone on.
  await vi.advanceTimersByTimeAsync(9_900);
  expect(requests).toEqual(['close']);
  await vi.advanceTimersByTimeAsync(200);
  vi.useRealTimers();
  expect(await start).toBe(true);
});

test('without sending one can still listen; without listening the start fails', async () => {
  answers.createProducerTransport = () => ({ error: 'full' });
  expect(await client.start(microphone, camera)).toBe(true);
  answers.createConsumerTransport = () => ({ error: 'full' });
  // The error arrives as the bare value from the response, not wrapped in an `Error`.
  await expect(client.start(microphone, camera)).rejects.toBe('full');
});

test('the microphone is what the user wanted last, in whatever order the answers come', async () => {
  const others = consumed();
  await client.start(microphone, camera);
  await others;
  const waiting: Asked['message'][] = [];
  answers.pauseProducer = () => undefined;
  database.onChildAdded('call', (record) => waiting.push((record as Asked).message));
  // Not awaited, because its response is held back until the microphone is on again.
  const off = client.toggleMicrophone(false);
  await client.toggleMicrophone(true);
  const { requestId, callbackRef } = waiting.find(({ request }) => request === 'pauseProducer')!;
  await database.push(callbackRef, { requestId, message: { done: true } });
  // The late response finds that the last choice is now "on", so the producer isn't paused, which
  // would have disabled the track.
  await off;
  expect(microphone.enabled).toBe(true);
});
