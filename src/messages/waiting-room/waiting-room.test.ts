import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { calendar, texts } from '../../localization';
import { fakeServices } from '../../shell/fake-services';
import { RequestError } from '../../shell/requests/request-error';
import { RawService } from '../../toolkit';
import type { PatientThreadViewModel } from '../conversation/patient-thread-view-model';
import type { ThreadMessage } from '../model/thread-message';
import { waitingRoomView } from './view';
import { WaitingRoomService } from './waiting-room-service';

const MINUTE = 60_000;
Object.assign(texts, {
  appointmentRequiredMessage: 'No appointment',
  doctorNotTold: 'Nobody knows',
  untilTodayAt: 'Today at {0}',
  waitingRoomDoctorJoined: '{0} is in this call',
  waitingRoomOpenDescription: 'Please wait here',
  waitingRoomClosedDescription: 'Not open yet',
});

const postJSON = vi.fn(async () => ({}));
const showMessage = vi.fn();
const joinVideoCall = vi.fn();
let hash: string;

const services = fakeServices({
  app: { showLoading() {}, hideLoading() {} },
  dialogs: { showMessage },
  navigation: {
    delayHandler: async () => {},
    goBack: () => {
      hash = '#doctor-thread';
    },
  },
  page: { hash: () => hash },
  reports: {
    trackError: (error) => {
      throw error;
    },
  },
  requests: { postJSON: postJSON as never },
  user: { customData: {} },
  viewService: {
    getCurrentViewId: () => undefined,
    isBound: () => true,
    navigateToView: (() => {
      hash = waitingRoomView.elementId;
    }) as never,
  },
});

/** In a conversation with an appointment in so many minutes. */
function enter(minutes: number | undefined, { hasCall = false, isPrivateChat = true } = {}) {
  const start = new Date(Date.now() + (minutes ?? 0) * MINUTE);
  const appointment = { aptId: '1', od_id: '1', aptDate: start.toISOString() };
  const call = { allowJoinCall: true, originalMessage: { callRequestStart: true } };
  const thread = {
    thread: {
      isPrivateChat,
      otherName: 'Dr. Weber',
      originalShare: { ordavioAppointments: minutes === undefined ? [] : [appointment] },
      shareId: 's1',
    },
    threadMessages: hasCall ? [call] : [],
    appointmentService: {
      prepareAppointmentCard: () => ({
        startsAt: start,
        originalDateTime: start,
        niceHours: '10:30',
        niceTime: 'Mon, 5 May, 10:30',
      }),
    },
    getMessageController: () => new (class extends RawService {})(),
    videoCallReceiver: { joinVideoCall },
  };
  const service = new WaitingRoomService(thread as unknown as PatientThreadViewModel, services);
  const room = service.waitingRoomViewModel;
  const says = () => [room.waitingRoomDate, room.waitingRoomExplanation];
  return { thread, call, service, room, says };
}

beforeEach(() => {
  vi.useFakeTimers({ now: new Date(2026, 4, 4, 10) });
  vi.stubGlobal('RTCPeerConnection', class {});
  vi.clearAllMocks();
  hash = '#doctor-thread';
});
afterEach(() => vi.useRealTimers());

test('shortly before the appointment the room is open, and the doctor learns of it once', async () => {
  const { service, says } = enter(5);
  await service.tryOpenRoom();
  expect(says()).toEqual(['Today at 10:30', 'Please wait here']);
  await service.tryOpenRoom();
  expect(postJSON.mock.calls).toEqual([['patientWaiting', { shareId: 's1' }]]);
});

test.each([
  ['whoever stays is announced when it opens', 30, '#waiting-room', 1],
  ['whoever has left is not', 30, '#doctor-thread', 0],
  ['a month ahead nothing happens yet', 60 * 24 * 31, '#waiting-room', 0],
])('too early: %s', async (_name, minutes, stays, notices) => {
  const { service, room } = enter(minutes);
  await service.tryOpenRoom();
  expect([room.isRoomOpen, room.waitingForDoctor, room.waitingRoomExplanation]).toEqual([false, true, 'Not open yet']);
  hash = stays;
  vi.setSystemTime(Date.now() + 20 * MINUTE);
  calendar.update();
  expect(postJSON).toHaveBeenCalledTimes(notices);
});

test.each([
  ['stays', '#waiting-room', 3, 'Please wait here'],
  ['has left', '#doctor-thread', 1, 'Nobody knows'],
])(
  'a notice that doesn’t get through is sent again to the doctor of whoever %s',
  async (_who, stays, notices, last) => {
    for (const status of [0, 504]) postJSON.mockRejectedValueOnce(RequestError.of({ status }));
    const { says, service } = enter(5);
    await service.tryOpenRoom();
    hash = stays;
    await vi.advanceTimersByTimeAsync(0);
    expect(says()[1]).toBe('Nobody knows');
    await vi.advanceTimersByTimeAsync(MINUTE);
    expect([postJSON.mock.calls.length, showMessage.mock.calls.length, says()[1]]).toEqual([notices, 1, last]);
  },
);

test('a group is never announced; without an appointment there is no room', async () => {
  await enter(5, { isPrivateChat: false }).service.tryOpenRoom();
  expect(postJSON).not.toHaveBeenCalled();
  await enter(undefined).service.tryOpenRoom();
  expect(showMessage).toHaveBeenCalledWith('No appointment');
});

test('a call that runs is joined at once, or shown to whoever came by a link', async () => {
  const { call, service, says } = enter(5, { hasCall: true });
  await service.tryOpenRoom(undefined, true, true);
  expect(joinVideoCall).toHaveBeenCalledWith(call, true);
  service.openSubView({ subView: 'welcome_screen', context: { appointmentId: 1 } });
  await vi.advanceTimersByTimeAsync(0);
  expect(says()[1]).toBe('Dr. Weber is in this call');
});

test('a call that begins changes the room in which the patient waits', async () => {
  const { call, room, service, thread } = enter(5);
  await service.tryOpenRoom();
  thread.threadMessages.push(call);
  service.afterNew([], [{ callRequestStart: true } as ThreadMessage]);
  expect(room.activeCall).toBe(true);
  room.onJoinVideoCall();
  expect([joinVideoCall.mock.lastCall?.[0], hash]).toEqual([call, '#doctor-thread']);
});
