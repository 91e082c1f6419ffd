/*
 * Runs the real view model of a video call against an in-memory database, fake peer connections,
 * fake devices and a fake clock. `join` creates a call, and `settle` moves the clock on so that
 * pending promises and timers run. `FakePeer.last` then plays the doctor's media and connection
 * states, and writes to `database` play the doctor's messages. The services are built once and
 * read `view`, `openedLast` and `isThreadShown` when called, so a test can still change these
 * after `join`.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { ThreadRecord } from '../../messages';
import { MemoryDatabase } from '../../platform/realtime-database/memory-database';
import { fakeServices } from '../../shell/fake-services';
import { FakeStorage } from '../../shell/storage/fake-storage';
import { currentCall } from '../entry/current-call';
import { FakePeer, FakeStream, type FakeTrack, fakeMedia } from '../testing/fake-peer';
import { VideoCallViewModel } from './video-call-view-model';

// Vitest moves this call above the imports, so an import of the component gets an empty object
// instead of a Vue file.
vi.mock('./VideoCall.vue', () => ({ default: {} }));

const leave = vi.fn();
const showMessage = vi.fn(async (_message: string) => {});
/**
 * Resolves to true, as if the user confirmed. A test that needs the question still open must act
 * before its next `await`.
 */
const showConfirm = vi.fn(async (_options: { signal: AbortSignal }) => true);
let database: MemoryDatabase;
let getUserMedia: ReturnType<typeof fakeMedia>;
let awake: number;
let view: string;
let isThreadShown: boolean;
let openedLast: string;
const openThread = vi.fn();

const services = fakeServices({
  dialogs: { showMessage, showConfirmWithOptions: showConfirm } as never,
  messageController: { openThread },
  moduleService: { getModuleByName: () => ({ isThreadShown: () => isThreadShown }) as never },
  navigation: { goBackAndWait: async () => {} },
  nativeShell: {
    isPresent: false,
    // `awake` counts the requests that haven't been released: 1 during a call, 0 after it. A
    // double release would show as -1.
    keepAwake: () => {
      awake++;
      return () => awake--;
    },
  },
  page: { query: [] },
  reports: { trackError() {} },
  sectionService: { getCurrentSectionView: () => openedLast, getPreviousView: () => '#doctor-thread' },
  user: { id: 'patient', getFeatureFlag: async () => undefined },
  viewService: { getCurrentViewElementId: () => view, closeView: (() => {}) as never, leave },
});

const join = (version: 1 | 2 = 2, isAudioCall = false) => {
  currentCall.id = 'call';
  const thread = { otherName: 'Dr. Weber', otherInitials: 'W', otherPic: '' } as ThreadRecord;
  return new VideoCallViewModel(services, { callId: 'call', isAudioCall, thread, version, database });
};
const settle = (time = 1) => vi.advanceTimersByTimeAsync(time);

beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  vi.stubGlobal('sessionStorage', new FakeStorage());
  vi.stubGlobal('document', { body: { classList: { toggle() {} } } });
  getUserMedia = fakeMedia();
  database = new MemoryDatabase();
  awake = 0;
  view = '#video-call';
});
// Without this, the `cordova` object that one test stubs would still exist in the tests after it.
afterEach(() => vi.unstubAllGlobals());

test.each([1, 2] as const)('fifty calls of version %d leave nothing behind', async (version) => {
  const opened: FakeTrack[] = [];
  for (let count = 0; count < 50; count++) {
    const call = join(version);
    await settle();
    FakePeer.last.receive('audio');
    FakePeer.last.receive('video');
    await settle(1500);
    // `awake` is 1 in the last round as in the first, so a round has released its request before
    // the next begins.
    expect([call.isTimerRunning, call.timerText, call.isCallRunning, awake]).toEqual([true, '00:01', true, 1]);
    opened.push(...(call.selfStream!.getTracks() as unknown as FakeTrack[]));
    call.closeCall();
    call.dispose();
    await settle();
  }
  expect(opened.filter(({ readyState }) => readyState === 'live')).toEqual([]);
  expect(FakePeer.all.filter(({ signalingState }) => signalingState !== 'closed')).toEqual([]);
  // In this order: database listeners, pending timers, requests to stay awake, id of the current
  // call, and calls of `leave`, one per round.
  expect([database.listeners, vi.getTimerCount(), awake, currentCall.id, leave.mock.calls.length]).toEqual([
    0,
    0,
    0,
    '',
    50,
  ]);
});

test.each([1, 2] as const)('the doctor’s side reads who has come and left, version %d', async (version) => {
  const call = join(version);
  await settle();
  const records = () => [...database.values].filter(([path]) => path.startsWith('video-v2/call/vemora/'));
  expect(records().map(([path]) => path.split('/').at(-1))).toContain('init');
  call.closeCall();
  await settle();
  expect(Object.fromEntries(records())['video-v2/call/vemora/callclosed']).toMatchObject({
    type: 'callclosed',
    msg: '{"closed":true}',
  });
});

// The name of a `DOMException` selects the text, since its message is empty here. `AbortError` is
// treated like `NotReadableError`, and a plain `Error` gets the general text.
test.each([
  [new DOMException('', 'NotAllowedError'), 'manually enable camera and microphone'],
  [new DOMException('', 'NotFoundError'), 'No camera or microphone was found'],
  [new DOMException('', 'NotReadableError'), 'Another app is using'],
  [new DOMException('', 'AbortError'), 'Another app is using'],
  [new Error('no connection'), 'problem joining'],
])('when a call can’t begin the user reads what to do, and the call closes: %s', async (error, text) => {
  getUserMedia.mockRejectedValue(error);
  const call = join();
  await settle();
  expect(showMessage).toHaveBeenCalledWith(expect.stringContaining(text));
  expect([call.callClosed, currentCall.id]).toEqual([true, '']);
});

test('who hangs up before they answer the browser’s question has no device on afterwards', async () => {
  let allow!: (stream: FakeStream) => void;
  // The promise stays open, like the browser's question, until `allow` is called. The executor
  // runs at once, so `allow` is already set by then.
  getUserMedia.mockReturnValue(new Promise((resolve) => (allow = resolve)));
  const call = join();
  await settle();
  call.closeCall();
  const { FakeTrack } = await import('../testing/fake-peer');
  const track = new FakeTrack('video');
  // The stream arrives after the call is closed. Its tracks must be stopped then, or the camera
  // would stay on.
  allow(new FakeStream([track]));
  await settle();
  expect([track.readyState, database.listeners]).toEqual(['ended', 0]);
});

test('an audio call is heard at the ear, and by a press from the loudspeaker, also after the phone has chosen itself', async () => {
  const overrideOutput = vi.fn();
  vi.stubGlobal('cordova', { plugins: { audioroute: { overrideOutput } } });
  const call = join(2, true);
  await settle();
  call.toggleSpeaker();
  FakePeer.last.receive('audio');
  await settle(3000);
  // One press gives two calls: the choice is sent again once the doctor's audio has arrived,
  // because the phone may have changed the output.
  expect(overrideOutput.mock.calls.map(([output]) => output)).toEqual(['speaker', 'speaker']);
  call.toggleSpeaker();
  expect(overrideOutput.mock.lastCall![0]).toBe('default');
});

test('muted before the doctor comes stays muted; the doctor is heard after three seconds', async () => {
  const call = join(2, true);
  call.toggleMicrophone();
  await settle();
  FakePeer.last.receive('audio');
  // The doctor is still silent after 2900 ms and audible by 3100 ms, which encloses the limit of
  // three seconds.
  await settle(2900);
  expect(call.isOtherSilent).toBe(true);
  await settle(200);
  expect([call.isOtherSilent, call.selfStream!.getAudioTracks()[0]!.enabled]).toEqual([false, false]);
  expect([call.showOtherParty, call.shouldAllowCamera]).toEqual([true, false]);
  call.closeCall();
});

test.each([
  ['audio', 'microphone was disconnected'],
  ['video', 'camera was disconnected'],
] as const)('a device that is pulled out is explained, and comes back with its button: %s', async (kind, text) => {
  const call = join();
  const isOn = () => (kind === 'audio' ? !call.isMuted : call.isCameraActive);
  const toggle = () => (kind === 'audio' ? call.toggleMicrophone() : call.toggleCamera());
  await settle();
  const device = call.selfStream!.getTracks().find((track) => track.kind === kind)!;
  device.stop();
  // In browsers, `stop()` fires no `ended` event. It comes when the device itself ends the track,
  // so the test has to send it.
  device.dispatchEvent(new Event('ended'));
  await settle();
  expect(showMessage).toHaveBeenCalledWith(expect.stringContaining(text));
  expect(isOn()).toBe(false);
  // Fails just once: the first press finds no device, and the second one gets a new track from
  // `fakeMedia`.
  getUserMedia.mockRejectedValueOnce(new DOMException('', 'NotFoundError'));
  await toggle();
  expect([isOn(), showMessage.mock.lastCall]).toEqual([false, [expect.stringContaining('was found')]]);
  await toggle();
  expect(isOn()).toBe(true);
  // The connection must send the new track. With the stopped one, the button would be on but the
  // doctor would get nothing.
  expect(FakePeer.last.senders.find(({ track }) => track.kind === kind)!.track.readyState).toBe('live');
  call.closeCall();
});

test.each([1, 2] as const)(
  'the patient reads what is wrong, and that the own line is lost when it is, version %d',
  async (version) => {
    const call = join(version);
    await settle();
    const read = async (time: number) => {
      await settle(time);
      return call.status;
    };
    expect(await read(3000)).toBe('Waiting for the video call to start...');
    FakePeer.last.receive('video');
    FakePeer.last.become('connected');
    FakePeer.last.become('disconnected');
    // The times add up: 7900 ms after the disconnection the call still reconnects, and at 8100 ms
    // it only waits.
    expect([await read(0), await read(7900), await read(200)]).toEqual([
      'Reconnecting...',
      'Reconnecting...',
      'Waiting...',
    ]);
    database.online = false;
    // A lost database connection is reported after about two seconds: not yet at 1900 ms, but at
    // 2100 ms, and still a minute later.
    expect([await read(1900), await read(200), await read(60_000)]).toEqual([
      'Waiting...',
      'Your connection is lost. Reconnecting...',
      'Your connection is lost. Reconnecting...',
    ]);
    database.online = true;
    expect([await read(0), await read(8000)]).toEqual(['Reconnecting...', 'Waiting...']);
    FakePeer.last.receive('video');
    FakePeer.last.become('connected');
    const sign = { msg: '{"closed":true}', type: 'callclosed' };
    // The doctor's leaving is a record in version 2 and an envelope in version 1. Both lead to
    // "Waiting..." at once, without "Reconnecting..." before it.
    if (version === 2) await database.set('video-v2/call/md/callclosed', sign);
    else await database.push('call', { sender: 'doctor', message: '{"terminateConnection":true}' });
    expect([await read(0), call.isCallRunning]).toEqual(['Waiting...', false]);
    call.closeCall();
    expect(call.status).toBe('');
  },
);

test.each([1, 2] as const)(
  'the device that joined last has the call: the other one says so, and the doctor isn’t told that anybody leaves, version %d',
  async (version) => {
    const older = join(version);
    await settle(2000);
    const written: [string, unknown][] = [];
    const note = (place: string) => (value: unknown) => value && written.push([place, value]);
    database.onValue('video-v2/call/vemora/callclosed', note('closed'));
    database.onChildAdded('call', note('envelope'));
    const newer = join(version);
    // In version 1, the newer call sends its first offer after 1000 ms. The 100 ms stay below
    // that, so this offer can't appear in `written`.
    await settle(100);
    expect([older.callClosed, newer.callClosed]).toEqual([true, false]);
    expect(showMessage.mock.calls).toEqual([[expect.stringContaining('on another device')]]);
    expect(written).toEqual([]);
    newer.closeCall();
    await settle();
    // Shows that the listener works, so the empty list above does mean that the older call kept
    // quiet.
    expect(written.map(([place]) => place)).toContain('closed');
  },
);

test('the question whether to leave goes away with the call, and who is elsewhere reads that it is over', async () => {
  const call = join();
  await settle();
  // The second press comes while the question is open and must not open another one. There is no
  // `await` before `onEnded`, so the call ends before the answer is handled.
  const [question] = [call.onCloseCall(), call.onCloseCall()];
  const { signal } = showConfirm.mock.lastCall![0];
  view = '#doctor-thread';
  call.isMinimized = true;
  call.onEnded();
  await question;
  await call.onCloseCall();
  expect([showConfirm.mock.calls.length, signal.aborted]).toEqual([1, true]);
  expect(showMessage).toHaveBeenCalledWith('Video call has been ended');
});

test('the doctor’s camera goes off and on, also when the connection was made anew meanwhile', async () => {
  const call = join();
  await settle();
  FakePeer.last.receive('video');
  const tell = (isCameraActive: boolean) =>
    database.push('call', { sender: 'doctor', message: JSON.stringify({ toggleCamera: true, isCameraActive }) });
  await tell(false);
  FakePeer.last.become('failed');
  await settle();
  FakePeer.last.receive('video');
  // `showOtherParty` is true while the doctor's camera is off. New video on the connection doesn't
  // change that, but the message below does.
  expect([call.isCallRunning, call.showOtherParty]).toEqual([true, true]);
  await tell(true);
  expect(call.showOtherParty).toBe(false);
  call.closeCall();
});

test('whoever would leave the application in a call is asked, and the call ends before that', async () => {
  const call = join();
  // Hides the outer `leave`. The check runs at the moment of leaving, so it proves that the call
  // was closed before.
  const leave = vi.fn(() => expect(call.callClosed).toBe(true));
  expect(call.holdEnd(leave)).toBe(true);
  await settle();
  expect(leave).toHaveBeenCalledOnce();
  expect(call.holdEnd(leave)).toBe(false);
});

// Columns: case, view opened last, whether the conversation is already shown, expected calls of
// `openThread`. Either a shown conversation or a return to the call makes opening needless.
test.each([
  ['from a call that lies over it', '#doctor-thread', true, 0],
  ['from one that lies over another conversation', '#doctor-thread', false, 1],
  ['but not whoever has returned to the call at once', '#video-call', false, 0],
])('"Chat" leads to the conversation of the call, %s', async (_whom, current, isShown, opened) => {
  openedLast = current;
  isThreadShown = isShown;
  const call = join();
  await call.minimizeCall();
  expect(openThread).toHaveBeenCalledTimes(opened);
  call.closeCall();
});
