/*
 * Drives the waiting room service and its view model through a stubbed conversation, with a faked
 * clock and fake services. `enter` builds one conversation per scenario, and the tests then read
 * the texts of the room and the requests recorded by `postJSON`. Two variables connect the fakes:
 * `hash` is the page that counts as shown, and `stored` is the conversation as the server would
 * return it. Time moves only through the fake timers, mostly by `pass`, which also updates the
 * calendar.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { calendar, texts } from '../../localization';
import { fakeServices } from '../../shell/fake-services';
import { RequestError } from '../../shell/requests/request-error';
import { RawService } from '../../toolkit';
import { AppointmentService } from '../appointments/appointment-service';
import type { PatientThreadViewModel } from '../conversation/patient-thread-view-model';
import type { Appointment } from '../model/appointment';
import { waitingRoomView } from './view';
import { WaitingRoomService } from './waiting-room-service';

const MINUTE = 60_000;
/**
 * Built from local time (months count from 0, so this is 4 May, 10:00), which lets expected texts
 * such as "Today at 10:05" hold in whatever time zone the tests run.
 */
const NOW = new Date(2026, 4, 4, 10).getTime();
Object.assign(texts, {
  appointmentRequiredMessage: 'No appointment',
  cancelAppointmentMessage: 'Cancelled',
  doctorNotTold: 'Nobody knows',
  onlineConsultationHeader: 'Video',
  untilTodayAt: 'Today at {0}',
  videoPaymentAlert: 'Pay first',
  waitingRoomDoctorJoined: '{0} is in this call',
  waitingRoomOpenDescription: 'Please wait here',
  waitingRoomClosedDescription: 'Not open yet',
  waitingRoomOver: 'Over',
});

const postJSON = vi.fn(async () => ({}));
const showMessage = vi.fn();
const joinVideoCall = vi.fn();
let hash: string;
let stored: object | undefined;

const services = fakeServices({
  app: { showLoading() {}, hideLoading() {} },
  dialogs: { showMessage },
  messageController: {
    messageService: {
      refreshThread: async () => {
        // With `stored` undefined, a refresh fails with status 0, as it does without a connection.
        if (!stored) throw RequestError.of({ status: 0 });
        return stored;
      },
    },
  } as never,
  navigation: {
    delayHandler: async () => {},
    goBack: () => {
      hash = '#doctor-thread';
    },
  },
  page: { hash: () => hash },
  reports: {
    // Throws the error again, so that a failure the code merely reports doesn't pass unnoticed.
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
      // Opening the room changes the page, so a test that wants the patient elsewhere must set
      // `hash` after `tryOpenRoom`, not before.
      hash = waitingRoomView.elementId;
    }) as never,
  },
});

/**
 * The id comes from the offset: 5 gives `a5`, -1440 gives `a-1440`. `more` is spread last and can
 * replace any default. Entries share `od_id` '1' unless it is replaced, which is how a moved
 * appointment is represented.
 */
const inMinutes = (minutes: number, more: Partial<Appointment> = {}): Appointment => ({
  aptId: `a${minutes}`,
  od_id: '1',
  aptDate: new Date(NOW + minutes * MINUTE).toISOString(),
  ...more,
});

/** `booked` contains the appointments, or the minutes until a single one begins. */
function enter(booked: number | Appointment[], { hasCall = false, isPrivateChat = true } = {}) {
  const ordavioAppointments = typeof booked === 'number' ? [inMinutes(booked)] : booked;
  const call = { allowJoinCall: true, originalMessage: { callRequestStart: true } };
  const thread = {
    thread: {
      isPrivateChat,
      otherName: 'Dr. Weber',
      originalShare: { ordavioAppointments },
      otherParticipant: {},
      shareId: 's1',
    },
    threadMessages: hasCall ? [call] : [],
    getMessageController: () => new (class extends RawService {})(),
    isInitialized: () => true,
    // `service` is declared further down, so this may run only once `enter` has created it.
    setThread(record: object) {
      Object.assign(thread, { thread: record });
      service.onThread();
    },
    videoCallReceiver: { joinVideoCall },
  };
  const viewModel = thread as unknown as PatientThreadViewModel;
  viewModel.appointmentService = new AppointmentService(viewModel, services);
  const showCard = vi.spyOn(viewModel.appointmentService, 'showCard').mockResolvedValue();
  const service = new WaitingRoomService(viewModel, services);
  const room = service.waitingRoomViewModel;
  const says = () => [room.waitingRoomDate, room.waitingRoomExplanation];
  /** Changes the appointments on the service. The conversation receives them a moment later. */
  const change = (...appointments: Appointment[]) => {
    // A copy, so that `thread.thread` keeps the old appointments until `setThread` is called with
    // the new record.
    stored = { ...thread.thread, originalShare: { ordavioAppointments: appointments } };
  };
  change(...ordavioAppointments);
  return { call, change, room, says, service, showCard, thread };
}

beforeEach(() => {
  vi.useFakeTimers({ now: NOW });
  // Must follow the faking of the clock, so that the calendar starts from `NOW`.
  calendar.update();
  vi.stubGlobal('RTCPeerConnection', class {});
  vi.clearAllMocks();
  hash = '#doctor-thread';
});
afterEach(() => vi.useRealTimers());

test('shortly before the appointment the room is open, and the doctor learns of it once', async () => {
  // 5 minutes are 300,000 ms, less than `OPENS_AHEAD` with its 600,000, so the room is open on
  // arrival.
  const { service, says } = enter(5);
  await service.tryOpenRoom();
  expect(says()).toEqual(['Today at 10:05', 'Please wait here']);
  await service.tryOpenRoom();
  expect(postJSON.mock.calls).toEqual([['patientWaiting', { shareId: 's1' }]]);
});

test.each([403, 429, 502])(
  'after an answer of %i the doctor learns all the same that somebody waits',
  async (status) => {
    const { room, service } = enter(5);
    // Two refusals are queued; the third request falls back to the default answer of `postJSON`
    // and succeeds, which clears `isNoticeLost` within 3 seconds in total.
    postJSON
      .mockRejectedValueOnce(new RequestError('no', status))
      .mockRejectedValueOnce(new RequestError('no', status));
    await service.tryOpenRoom();
    await vi.advanceTimersByTimeAsync(1000);
    expect(room.isNoticeLost).toBe(true);
    await vi.advanceTimersByTimeAsync(2000);
    expect([room.isNoticeLost, postJSON.mock.calls.length]).toEqual([false, 3]);
    service.dispose();
  },
);

/**
 * `minutes` counts from `NOW`, not from the current time: `pass(20)` and then `pass(45)` end at
 * 10:45. Setting the system time fires no timers, much like a device that slept; advancing by 0
 * afterwards lets pending promises finish.
 */
const pass = async (minutes: number) => {
  vi.setSystemTime(NOW + minutes * MINUTE);
  calendar.update();
  await vi.advanceTimersByTimeAsync(0);
};

// After 20 minutes, an appointment at minute 30 is exactly 10 minutes away, which already counts
// as open. The 31 days are 2,678,400,000 ms, more than the 2,147,483,647 that a timer can hold; a
// longer delay would fire at once.
test.each([
  ['whoever stays is announced when it opens', 30, '#waiting-room', 1],
  ['whoever has left is not', 30, '#doctor-thread', 0],
  ['a month ahead nothing happens yet', 60 * 24 * 31, '#waiting-room', 0],
])('too early: %s', async (_name, minutes, stays, notices) => {
  const { service, room } = enter(minutes);
  await service.tryOpenRoom();
  expect([room.isRoomOpen, room.waitingForDoctor, room.waitingRoomExplanation]).toEqual([false, true, 'Not open yet']);
  hash = stays;
  await pass(20);
  expect(postJSON).toHaveBeenCalledTimes(notices);
});

// 1470 minutes are a day and 30 minutes, hence 10:30 on the next day. At minute 20, an appointment
// at minute 40 is still 20 minutes away, so its room stays closed.
test.each<[string, Appointment[], string[], number]>([
  ['stays as it was', [inMinutes(30)], ['Today at 10:30', 'Please wait here'], 1],
  ['is moved to the next day', [inMinutes(30), inMinutes(1470)], ['Tue, 5 May, 10:30', 'Not open yet'], 0],
  ['is moved a little', [inMinutes(40)], ['Today at 10:40', 'Not open yet'], 0],
  ['is cancelled', [inMinutes(30, { aptCanceled: true })], ['Today at 10:30', 'Cancelled'], 0],
])(
  'the room follows an appointment that %s, also when the device slept meanwhile',
  async (_how, now, expected, notices) => {
    for (const isAsleep of [false, true]) {
      vi.setSystemTime(NOW);
      postJSON.mockClear();
      const { change, says, service, thread } = enter(30);
      await service.tryOpenRoom();
      change(...now);
      // Awake, the conversation receives the change before the time passes. Asleep, only `stored`
      // has it, so the service has to fetch it.
      if (!isAsleep) thread.setThread(stored!);
      await pass(20);
      expect([says(), postJSON.mock.calls.length]).toEqual([expected, notices]);
      // Both rounds count on the same `postJSON`, so the first service ends before the second
      // begins.
      service.dispose();
    }
  },
);

test('without a line the room opens all the same, and when the appointment is over it says so', async () => {
  const { room, says, service } = enter(30);
  await service.tryOpenRoom();
  stored = undefined;
  await pass(20);
  expect(says()[1]).toBe('Please wait here');
  await pass(45);
  expect([says()[1], room.waitingForDoctor]).toEqual(['Over', true]);
});

const visit = { aptInPerson: true, od_id: 'visit' };
const unpaid = { videoPendingPay: true };
// The expected text joins the card, the room and the message in this order, leaving out what
// didn't appear.
test.each<[string, 'button' | 'link', string, Appointment[]]>([
  ['a video consultation behind a visit', 'button', 'room a5', [inMinutes(3, visit), inMinutes(5)]],
  ['one behind an unpaid one', 'button', 'room a5', [inMinutes(3, { ...unpaid, od_id: '2' }), inMinutes(5)]],
  ['an unpaid one', 'button', 'card a5, Pay first', [inMinutes(5, unpaid)]],
  ['a visit', 'button', 'Video: No appointment', [inMinutes(5, visit)]],
  ['nothing', 'button', 'Video: No appointment', []],
  ['one that was moved', 'link', 'room a9', [inMinutes(5), inMinutes(9)]],
  ['a cancelled one', 'link', 'card a5', [inMinutes(5, { aptCanceled: true })]],
  ['one of yesterday', 'link', 'card a-1440', [inMinutes(-1440)]],
])('to %s the %s leads like this: %s', async (_what, way, expected, booked) => {
  const { room, service, showCard } = enter(booked);
  // The link has the number 1 while `od_id` is the string '1'; they have to match all the same.
  if (way === 'link') service.openSubView({ subView: 'welcome_screen', context: { appointmentId: 1 } });
  else await service.tryOpenRoom();
  await vi.advanceTimersByTimeAsync(0);
  const [card] = showCard.mock.lastCall ?? [];
  const { aptId } = (room.appointment ?? {}) as Partial<Appointment>;
  const [message] = showMessage.mock.lastCall ?? [];
  const places = [card && `card ${card.aptId}`, aptId && `room ${aptId}`, message];
  expect(places.filter(Boolean).join(', ')).toBe(expected);
  expect(postJSON).toHaveBeenCalledTimes(aptId ? 1 : 0);
});

test.each([
  ['stays', '#waiting-room', 3, 'Please wait here'],
  ['has left', '#doctor-thread', 1, 'Nobody knows'],
])(
  'a notice that doesn’t get through is sent again to the doctor of whoever %s',
  async (_who, stays, notices, last) => {
    // Whoever stays uses up both failures and succeeds with the third request, yet sees the
    // message only once.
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

test('a group is never announced', async () => {
  await enter(5, { isPrivateChat: false }).service.tryOpenRoom();
  expect(postJSON).not.toHaveBeenCalled();
});

test('a call that runs is joined at once, or shown to whoever came by a link', async () => {
  const { call, service, says } = enter(5, { hasCall: true });
  await service.tryOpenRoom(undefined, true, true);
  expect(joinVideoCall).toHaveBeenCalledWith(call, true);
  service.openSubView({ subView: 'welcome_screen', context: { appointmentId: 1 } });
  await vi.advanceTimersByTimeAsync(0);
  // The room would be open at 5 minutes, but a running call takes precedence in the explanation.
  expect(says()[1]).toBe('Dr. Weber is in this call');
});

test('a call that begins changes the room in which the patient waits', async () => {
  const { call, room, service, thread } = enter(5);
  await service.tryOpenRoom();
  thread.threadMessages.push(call);
  service.afterNew();
  expect(room.activeCall).toBe(true);
  room.onJoinVideoCall();
  // The page is the conversation again because joining also goes back from the room.
  expect([joinVideoCall.mock.lastCall?.[0], hash]).toEqual([call, '#doctor-thread']);
});
