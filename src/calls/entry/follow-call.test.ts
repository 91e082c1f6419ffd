/*
 * Runs `openCall` and `followCall` with view models that aren't faked, to check how a second call
 * from the doctor takes the place of the first. The fake view service loads each view model,
 * disposes of the one before it and keeps the new one in `call`, where `followCall` finds it. The
 * database is held in memory and the media devices are faked, so the tests can read what a call
 * has asked for and published.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { ThreadMessage } from '../../messages';
import { MemoryDatabase } from '../../platform/realtime-database/memory-database';
import { fakeServices } from '../../shell/fake-services';
import { AppState } from '../../shell/hooks/app-state';
import { FakeStorage } from '../../shell/storage/fake-storage';
import type { GroupVideoCallViewModel } from '../group/group-video-call-view-model';
import type { VideoCallViewModel } from '../screen/video-call-view-model';
import { fakeMedia } from '../testing/fake-peer';
import { followCall } from './follow-call';
import { openCall } from './open-call';

let database: MemoryDatabase;
// Vitest moves this call above the imports, when `database` has no value yet. The variable is read
// only when a call opens the database, so each test gets the one made in `beforeEach`.
vi.mock('../../platform/realtime-database', () => ({ openRealtimeDatabase: async () => database }));
vi.mock('mediasoup-client', () => ({ Device: class {} }));
vi.mock('../screen/VideoCall.vue', () => ({ default: {} }));
vi.mock('../screen/CallScreen.vue', () => ({ default: {} }));
vi.mock('../group/GroupCall.vue', () => ({ default: {} }));

type Call = VideoCallViewModel | GroupVideoCallViewModel;

let call: Call | undefined;
let opening: Promise<void>;
/** Messages of the conversation, both in the device's cache and at the service. */
let known: ThreadMessage[];
const services = fakeServices({
  appState: Object.assign(new AppState(), { isRunning: true }),
  messageController: {
    getThreadViewModel: () => undefined,
    messageService: {
      // The timer delays the answer until pending promise callbacks have run. A view model that
      // has just loaded is therefore bound before `followCall` looks for it; without a bound call,
      // it would return nothing.
      getNewThreadMessages: () => new Promise((resolve) => setTimeout(resolve, 0, known)),
      getCachedThreadMessages: () => known,
      keepUnread() {},
    },
  } as never,
  nativeShell: { isPresent: false, device: { isTablet: false, browser: '' }, keepAwake: () => () => {} } as never,
  page: { query: [] },
  profileService: { profile: async () => ({ userId: 'patient' }) } as never,
  reports: { trackError: (error: unknown) => expect.fail(String(error)) },
  serviceClock: { now: () => new Date('2026-03-01T10:00:10Z') },
  user: { id: 'patient', getFeatureFlag: async () => undefined },
  userStart: { isKeyMissing: false },
  viewService: {
    getCurrentViewElementId: () => '#video-call',
    isBound: () => Boolean(call),
    getViewModel: (() => call) as never,
    navigateToView: ((_view: object, load: () => Promise<Call>) => {
      // Lets a test wait until the view model is there. The old call is disposed of only after the
      // next one has loaded, because the next one is created with it as `earlier`.
      opening = load().then((next) => {
        call?.dispose();
        call = next;
      });
    }) as never,
  },
});
/**
 * `second` must be a single digit: 1 gives 10:00:01, nine seconds before the time of the service
 * clock above.
 */
const start = (callId: string, second: number) =>
  ({ callId, shareId: 'share', callRequestStart: true, date: `2026-03-01T10:00:0${second}Z` }) as ThreadMessage;
const [first, second] = [start('first', 0), start('second', 1)];

beforeEach(() => {
  vi.stubGlobal('sessionStorage', new FakeStorage());
  const body = { classList: { toggle() {} } };
  vi.stubGlobal('document', { body, addEventListener() {}, removeEventListener() {} });
  database = new MemoryDatabase();
  call = undefined;
  known = [];
});

// The last column has one entry for each expected track, so a call with sound only has a single
// one.
test.each([
  ['had switched both off', false, {}, { audio: true, video: true }, [false, false]],
  ['had answered with sound only', false, { isAudio: true }, { audio: true, video: false }, [true]],
  ['had switched both off in a group', true, {}, { audio: true, video: true }, [false, false]],
  ['had answered a group with sound only', true, { isAudio: true }, { audio: true, video: false }, [true]],
] as const)('the doctor calls anew, and the patient %s', async (_name, isGroup, wish, devices, isOn) => {
  const getUserMedia = fakeMedia();
  const doctor = { participantId: 'doctor', participantDetails: { name: '', initials: '', avatarId: '' } };
  const groupChatDetails = { allOthers: [doctor], otherAvatars: [] };
  const isThere = { sender: 'doctor', broadcast: 'callstate', message: { inCall: true, timestamp: 0 } };
  await database.set('second/doctor/callstate', isThere);
  // `prepareViewModel` chooses the group call by `groupChatDetails` alone. Without a group,
  // spreading `false` adds nothing.
  const thread = { shareId: 'share', ...(isGroup && { groupChatDetails }) } as never;
  openCall({ message: first, thread, ...wish }, services);
  await opening!;
  await vi.waitFor(() => expect(call!.selfStream).toBeDefined());
  if (!('isAudio' in wish)) {
    void call!.toggleMicrophone();
    void call!.toggleCamera();
  }
  // The message says nothing about sound only or muted devices. The second call can know of them
  // only through `earlier`, which `followCall` adds to its result.
  openCall(followCall([second], services)!, services);
  await opening!;
  await vi.waitFor(() => expect(call!.selfStream).toBeDefined());
  expect([call!.callId, getUserMedia.mock.lastCall]).toEqual(['second', [devices]]);
  expect(call!.selfStream!.getTracks().map(({ enabled }) => enabled)).toEqual(isOn);
  const told = () => (database.values.get('second/patient/streamstate') as { message: object } | undefined)?.message;
  // With sound only, `isOn[1]` is undefined, so `video: true` is expected although there is no
  // camera track.
  if (isGroup) await vi.waitFor(() => expect(told()).toMatchObject({ audio: isOn[0], video: isOn[1] ?? true }));
  call!.dispose();
});

// `openCall` is given only the first call here. The second one must come from the messages in
// `known`, which `lookForEnd` reads.
test('the doctor calls anew before the first call is there', async () => {
  fakeMedia();
  known = [first, second];
  openCall({ message: first, thread: { shareId: 'share' } as never }, services);
  await vi.waitFor(() => expect(call?.callId).toBe('second'));
  call!.dispose();
});
