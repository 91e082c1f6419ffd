// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { calendar } from '../localization';
import { AppointmentService } from '../messages/appointments/appointment-service';
import { completeAppointments } from '../messages/appointments/thread-appointments';
import type { PatientThreadViewModel } from '../messages/conversation/patient-thread-view-model';
import type { ThreadRecord } from '../messages/model/thread-record';
import { waitingRoomView } from '../messages/waiting-room/view';
import { WaitingRoomService } from '../messages/waiting-room/waiting-room-service';
import type { Dose } from '../records/reminders/doses';
import { RemindersMainViewModel } from '../records/reminders/main/reminders-main-view-model';
import { AddVitalViewModel } from '../records/vitals/add/add-vital-view-model';
import { vitals } from '../records/vitals/model/vitals';
import { fakeServices } from '../shell/fake-services';
import { followCalendar } from '../shell/lifecycle/follow-calendar';
import { RawService } from '../toolkit';

const at = (time: string) => new Date(`2026-12-28T${time}Z`);
const postJSON = vi.fn(async () => ({}));

const services = fakeServices({
  activeProfileService: { getId: () => null },
  app: { showLoading() {}, hideLoading() {} },
  messageController: {
    messageService: { refreshThread: async () => Promise.reject(new Error('no line yet')) },
  } as never,
  navigation: { delayHandler: async () => {} },
  page: { hash: () => waitingRoomView.elementId },
  profileService: { current: {} },
  reminderService: { taken: new Map() },
  requests: { postJSON: postJSON as never },
  user: { customData: {} },
  viewService: { isBound: () => true, navigateToView: () => ({}) as never },
});

/** A conversation with one appointment. */
function conversation(time: string): PatientThreadViewModel {
  const originalShare = { ordavioAppointments: [{ aptId: '1', od_id: '1', aptDate: at(time).toISOString() }] };
  const thread = {
    thread: { isPrivateChat: true, originalShare, otherParticipant: {}, shareId: 's1' } as unknown as ThreadRecord,
    threadMessages: [],
    getMessageController: () => new (class extends RawService {})(),
  } as unknown as PatientThreadViewModel;
  thread.appointmentService = new AppointmentService(thread, services);
  return thread;
}

beforeEach(() => {
  vi.stubGlobal('RTCPeerConnection', class {});
  vi.useFakeTimers({ now: at('10:00') });
  followCalendar(services);
  calendar.update();
});

/** At ten the device goes to sleep. The date goes on, and timers stand still. */
test.each<[string, () => () => unknown, unknown, unknown]>([
  [
    'the waiting room opens, and the doctor hears of it',
    () => {
      void new WaitingRoomService(conversation('12:00'), services).tryOpenRoom();
      return () => postJSON.mock.calls.length;
    },
    0,
    1,
  ],
  [
    'an appointment that is over makes way',
    () => {
      const thread = conversation('10:00');
      completeAppointments(thread.thread!, services);
      thread.appointmentService.onThread(thread.thread!);
      return () => thread.appointmentInfo?.visible;
    },
    true,
    false,
  ],
  [
    'the form for a reading shows the time as it is',
    () => {
      const form = new AddVitalViewModel(services, vitals.pulseRate, false);
      return () => form.time;
    },
    '10:00',
    '11:55',
  ],
  [
    'a dose is late',
    () => {
      const list = new RemindersMainViewModel(services, () => {});
      return () => list.isLate({ date: at('11:00'), item: { _id: '1' } } as Dose);
    },
    false,
    true,
  ],
])('after a sleep %s', async (_what, start, before, after) => {
  const look = start();
  await vi.advanceTimersByTimeAsync(0);
  expect(look()).toBe(before);
  vi.setSystemTime(at('11:55'));
  dispatchEvent(new Event('focus'));
  await vi.advanceTimersByTimeAsync(0);
  expect(look()).toBe(after);
});
