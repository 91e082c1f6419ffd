import { beforeEach, expect, test, vi } from 'vitest';
import type { ThreadMessage } from '../../messages';
import type { PatientProfile } from '../../profile';
import { fakeServices } from '../../shell/fake-services';
import { FakeStorage } from '../../shell/storage/fake-storage';
import { currentCall } from '../entry/current-call';
import { OutsideCall } from './outside-call';

vi.mock('../screen/ReturnToCall.vue', () => ({ default: { render: () => null } }));
vi.mock('./MinimizeButton.vue', () => ({ default: { render: () => null } }));
vi.mock('vue', async (original) => ({ ...(await original<typeof import('vue')>()), render() {} }));

const classes = new Set<string>();
const has = vi.fn(async () => true);
const request = vi.fn(async () => true);
const showMessage = vi.fn();
const createFrame = vi.fn();
const join = vi.fn(async () => ({}));
let handlers: Record<string, (record?: object) => void>;
let style: { display: string };

const onPatientJoined = vi.fn();
const onParticipantJoined = vi.fn();

const call = new OutsideCall(
  fakeServices({
    dialogs: { showMessage },
    nativeShell: { isPresent: true, device: { system: 'android' } as never, permissions: { has, request } as never },
    reports: { trackError() {}, trackEvent() {} },
    user: { id: 'patient' },
  }),
  { onPatientJoined, onParticipantJoined },
);
const message = {
  callId: 'call',
  shareId: 'share',
  customMessageData: { videoRoom: { url: 'https://rooms.example/1' } },
};
const enter = (profile: Partial<PatientProfile> | null = null, isAudio = false, room: object = message) =>
  call.join(room as ThreadMessage, profile as PatientProfile, isAudio);

beforeEach(() => {
  vi.clearAllMocks();
  vi.stubGlobal('sessionStorage', new FakeStorage());
  handlers = {};
  style = { display: '' };
  currentCall.id = 'call';
  const classList = { add: (name: string) => classes.add(name), remove: (name: string) => classes.delete(name) };
  const element = { style, classList, focus() {}, remove() {} };
  vi.stubGlobal('document', { body: { classList }, createElement: () => element, querySelector: () => null });
  createFrame.mockReturnValue({
    iframe: () => element,
    on: (name: string, handler: () => void) => {
      handlers[name] = handler;
    },
    join,
    participantCounts: () => ({ present: 1 }),
    destroy() {},
  });
  vi.stubGlobal('callFrameLibrary', { createFrame });
});

test('the room gets the patient’s name; the call can be put aside, and ends with the room', async () => {
  const joined = enter({ firstName: 'Martha', lastName: 'Jensen', language: 'de' });
  await vi.waitFor(() => expect(join).toHaveBeenCalled());
  expect(join).toHaveBeenCalledWith(expect.objectContaining({ userName: 'Martha Jensen', lang: 'de' }));
  handlers['joined-meeting']!();
  expect(await joined).toBe(true);
  handlers['participant-joined']!();
  expect(onParticipantJoined).toHaveBeenCalledWith(undefined, 'share', { participantCount: 1 });
  call.minimizeCall();
  expect([style.display, classes.has('active-toolbar')]).toEqual(['none', true]);
  call.maximizeCall();
  expect([style.display, classes.has('active-toolbar')]).toEqual(['', false]);
  handlers['left-meeting']!();
  expect(currentCall.id).toBe('');
});

test('who answers again is led back to the one call, and can’t answer another', async () => {
  const joined = [enter(), enter()];
  await vi.waitFor(() => expect(join).toHaveBeenCalled());
  handlers['joined-meeting']!();
  expect(await Promise.all(joined)).toEqual([true, true]);
  call.minimizeCall();
  expect(await enter(null, false, { ...message, callId: 'other' })).toBe(false);
  expect([style.display, showMessage.mock.lastCall?.[0]]).toEqual(['none', expect.stringContaining('another call')]);
  await enter();
  expect([style.display, createFrame.mock.calls.length]).toEqual(['', 1]);
  call.leave();
  void enter();
  await vi.waitFor(() => expect(createFrame).toHaveBeenCalledTimes(2));
  call.leave();
});

test('a room that can’t be had is no call', async () => {
  const joined = enter();
  await vi.waitFor(() => expect(join).toHaveBeenCalled());
  expect(join).toHaveBeenCalledWith(expect.objectContaining({ userName: 'Anonymous', lang: 'en' }));
  handlers.error!({ errorMsg: 'The room is full' });
  await expect(joined).rejects.toBe('The room is full');
  expect(currentCall.id).toBe('');
});

test.each([undefined, {}, { videoRoom: {} }, { videoRoom: { url: 'javascript:alert(1)' } }])(
  'a room without an address covers nothing, and says so: %j',
  async (customMessageData) => {
    expect(await enter(null, false, { callId: 'call', customMessageData })).toBe(false);
    expect(createFrame).not.toHaveBeenCalled();
    expect(showMessage).toHaveBeenCalledWith(expect.stringContaining('problem joining the video call'));
  },
);

test('sound alone needs no camera, and without permission there is no frame', async () => {
  has.mockResolvedValue(false);
  request.mockResolvedValue(false);
  expect(await enter(null, true)).toBe(false);
  expect(request).toHaveBeenCalledWith(['RECORD_AUDIO', 'MODIFY_AUDIO_SETTINGS']);
  expect([createFrame.mock.calls.length, showMessage.mock.lastCall?.[0]]).toEqual([
    0,
    'Please manually enable microphone permissions for this app',
  ]);
});
