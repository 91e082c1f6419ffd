import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { ThreadRecord } from '../../messages';
import { MemoryDatabase } from '../../platform/realtime-database/memory-database';
import { fakeServices } from '../../shell/fake-services';
import { currentCall } from '../entry/current-call';
import { FakePeer, FakeStream, type FakeTrack, fakeMedia } from '../testing/fake-peer';
import { VideoCallViewModel } from './video-call-view-model';

vi.mock('./VideoCall.vue', () => ({ default: {} }));

const goBack = vi.fn();
const showMessage = vi.fn(async () => {});
let database: MemoryDatabase;
let getUserMedia: ReturnType<typeof fakeMedia>;
let awake: number;
let view: string;

const services = fakeServices({
  dialogs: { showMessage, showConfirm: async () => true },
  nativeShell: {
    isPresent: false,
    keepAwake: () => {
      awake++;
      return () => awake--;
    },
  },
  navigation: { goBack },
  page: { query: [] },
  reports: { trackError() {} },
  sectionService: { getPreviousView: () => '#doctor-thread' },
  user: { id: 'patient', getFeatureFlag: async () => undefined },
  viewService: { getCurrentViewElementId: () => view, closeView: (() => {}) as never },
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
  vi.stubGlobal('document', { body: { classList: { toggle() {} } } });
  getUserMedia = fakeMedia();
  database = new MemoryDatabase();
  awake = 0;
  view = '#video-call';
});
afterEach(() => vi.unstubAllGlobals());

test.each([1, 2] as const)('fifty calls of version %d leave nothing behind', async (version) => {
  const opened: FakeTrack[] = [];
  for (let count = 0; count < 50; count++) {
    const call = join(version);
    await settle();
    FakePeer.last.receive('audio');
    FakePeer.last.receive('video');
    await settle(1500);
    expect([call.isTimerRunning, call.timerText, call.isCallRunning, awake]).toEqual([true, '00:01', true, 1]);
    opened.push(...(call.selfStream!.getTracks() as unknown as FakeTrack[]));
    call.closeCall();
    call.dispose();
    await settle();
  }
  expect(opened.filter(({ readyState }) => readyState === 'live')).toEqual([]);
  expect(FakePeer.all.filter(({ signalingState }) => signalingState !== 'closed')).toEqual([]);
  expect([database.listeners, vi.getTimerCount(), awake, currentCall.id, goBack.mock.calls.length]).toEqual([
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

test.each([
  ['NotAllowedError', 'manually enable camera and microphone'],
  ['NotFoundError', 'No camera or microphone was found'],
  ['NotReadableError', 'Another app is using'],
  ['AbortError', 'Another app is using'],
])('without the devices the user reads what to do, and the call closes: %s', async (name, text) => {
  getUserMedia.mockRejectedValue(new DOMException('', name));
  const call = join();
  await settle();
  expect(showMessage).toHaveBeenCalledWith(expect.stringContaining(text));
  expect([call.callClosed, currentCall.id]).toEqual([true, '']);
});

test('who hangs up before they answer the browser’s question has no device on afterwards', async () => {
  let allow!: (stream: FakeStream) => void;
  getUserMedia.mockReturnValue(new Promise((resolve) => (allow = resolve)));
  const call = join();
  await settle();
  call.closeCall();
  const { FakeTrack } = await import('../testing/fake-peer');
  const track = new FakeTrack('video');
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
  expect(overrideOutput.mock.calls.map(([output]) => output)).toEqual(['speaker', 'speaker']);
  call.toggleSpeaker();
  expect(overrideOutput.mock.lastCall![0]).toBe('default');
});

test('muted before the doctor comes stays muted; the doctor is heard after three seconds', async () => {
  const call = join(2, true);
  call.toggleMicrophone();
  await settle();
  FakePeer.last.receive('audio');
  await settle(2900);
  expect(call.isOtherSilent).toBe(true);
  await settle(200);
  expect([call.isOtherSilent, call.selfStream!.getAudioTracks()[0]!.enabled]).toEqual([false, false]);
  expect([call.showOtherParty, call.shouldAllowCamera]).toEqual([true, false]);
  call.closeCall();
});

test('a camera that is pulled out is explained, and comes back with its button', async () => {
  const call = join();
  await settle();
  const [camera] = call.selfStream!.getVideoTracks();
  camera!.stop();
  camera!.dispatchEvent(new Event('ended'));
  await settle();
  expect(showMessage).toHaveBeenCalledWith(expect.stringContaining('camera was disconnected'));
  expect(call.isCameraActive).toBe(false);
  await call.toggleCamera();
  expect(call.isCameraActive).toBe(true);
  expect(FakePeer.last.senders.find(({ track }) => track.kind === 'video')!.track.readyState).toBe('live');
  call.closeCall();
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
  expect([call.isCallRunning, call.showOtherParty]).toEqual([true, true]);
  await tell(true);
  expect(call.showOtherParty).toBe(false);
  call.closeCall();
});
