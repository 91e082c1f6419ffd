// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { computed, markRaw } from 'vue';
import { DoctorStatus, type Share } from '../doctors';
import { DoctorService } from '../doctors/doctor-service';
import { calendar } from '../localization';
import { AppointmentService } from '../messages/appointments/appointment-service';
import { PatientThreadViewModel } from '../messages/conversation/patient-thread-view-model';
import type { MessageDataService } from '../messages/data/message-data-service';
import { ShareThreadService } from '../messages/data/share-thread-service';
import { ThreadPayments } from '../messages/paying/thread-payments';
import type { MessageController } from '../messages/section/message-controller';
import { ThreadExtensions } from '../messages/thread-extensions';
import { waitingRoomView } from '../messages/waiting-room/view';
import { WaitingRoomService } from '../messages/waiting-room/waiting-room-service';
import { ConsultationTimeChecker } from '../payments/consultation-time-checker';
import { PrepaymentDefinition } from '../payments/prepayment-definition';
import { SubscriptionDefinition } from '../payments/subscription-definition';
import { periodText } from '../records/core/date-texts';
import type { Dose } from '../records/reminders/doses';
import { RemindersMainViewModel } from '../records/reminders/main/reminders-main-view-model';
import { AddVitalViewModel } from '../records/vitals/add/add-vital-view-model';
import { vitals } from '../records/vitals/model/vitals';
import { fakeServices } from '../shell/fake-services';
import { followCalendar } from '../shell/lifecycle/follow-calendar';
import { RawService } from '../toolkit';

const DAY = 86_400_000;
const at = (time: string) => new Date(`2026-12-31T${time}Z`);
const postJSON = vi.fn(async () => ({}));

const threadExtensions = new ThreadExtensions();
threadExtensions.add(async () => ({
  appointmentService: { create: (thread, services) => new AppointmentService(thread, services) },
  paymentService: { create: (thread, services) => new ThreadPayments(thread, services) },
}));

/**
 * An error passed to `trackError` throws at its caller. `refreshThread` rejects, so what a case
 * sees of a thread comes from the data that `conversation` sets, not from a refresh.
 */
const services = fakeServices({
  activeProfileService: { getId: () => null, hasFamilyMembers: () => false, setId() {} },
  app: { showLoading() {}, hideLoading() {} },
  messageController: {
    messageService: { refreshThread: async () => Promise.reject(new Error('no line yet')) },
  } as never,
  navigation: { delayHandler: async () => {} },
  page: { hash: () => waitingRoomView.elementId },
  priceService: { formatPrice: String },
  profileService: { current: {} },
  reminderService: { taken: new Map() },
  reports: { trackError: (error) => expect.fail(String(error)) },
  requests: { postJSON: postJSON as never },
  storageService: { own: () => ({ read: () => undefined, write() {}, remove() {} }) as never },
  threadExtensions,
  user: { customData: { consultationEndTime: 3 * DAY } },
  viewService: { getCurrentViewModel: () => undefined, isBound: () => true, navigateToView: () => ({}) as never },
  voucherService: { IsVoucherAccepted: () => false },
});
services.consultationTimeChecker = new ConsultationTimeChecker(services);
services.prepaymentDefinition = new PrepaymentDefinition(services);
services.subscriptionDefinition = new SubscriptionDefinition(services);
services.doctorService = new DoctorService(services);

/** Opens a conversation with a doctor who is paid in advance. */
async function conversation(share: Partial<Share>): Promise<PatientThreadViewModel> {
  const threadService = new ShareThreadService(services);
  const thread = new PatientThreadViewModel(services);
  thread.setMessageService(markRaw({ threadService }) as MessageDataService);
  const controller: object = new (class extends RawService {
    announceThread() {}
    triggerMessagesEvent() {}
  })();
  thread.setMessageController(controller as MessageController);
  await thread.initialize();
  const doctor = {
    doctorId: 'd1',
    status: DoctorStatus.Accepted,
    doctorPrepaymentType: 'fullPrepayment',
    doctorPrices: [{ price: 40, sign: 'EUR' }],
    lastMessageDate: at('09:00').toISOString(),
  };
  // `share` is spread last, so its fields win over the id and the doctor given here. The cases use
  // it to add an appointment or a payment.
  thread.setThread(threadService.prepareThread({ _id: 's1', associatedDoctor: doctor, ...share } as Share));
  return thread;
}

const withAppointment = (time: string) =>
  conversation({ ordavioAppointments: [{ aptId: '1', od_id: '1', aptDate: at(time).toISOString() }] });

beforeEach(() => {
  vi.stubGlobal('RTCPeerConnection', class {});
  // The clock is set first, because the calendar takes the date from it. `calendar` is shared by
  // the cases, so without `update()` it could still be at the waking time of the previous one,
  // such as 2027.
  vi.useFakeTimers({ now: at('10:00') });
  followCalendar(services);
  calendar.update();
});

// The function in a row prepares its case at 10:00 and returns another one that reads the state.
// The test calls that one before and after the sleep and compares the results with the two values
// that follow. The optional date replaces 11:55 as the waking time.
test.each<[string, () => Promise<() => unknown> | (() => unknown), unknown, unknown, Date?]>([
  [
    'the waiting room opens, and the doctor hears of it',
    async () => {
      // At 10:00 the appointment is two hours away, and nothing may be sent. At 11:55 five minutes
      // are left, and the room must open with one request.
      void new WaitingRoomService(await withAppointment('12:00'), services).tryOpenRoom();
      return () => postJSON.mock.calls.length;
    },
    0,
    1,
  ],
  [
    'an appointment that is over makes way',
    async () => {
      // The appointment begins just at 10:00, so it is still shown and the patient may write. At
      // 11:55 it lies 115 minutes back, and both must be false.
      const thread = await withAppointment('10:00');
      return () => [thread.appointmentInfo?.visible, thread.allowNewMessage];
    },
    [true, true],
    [false, false],
  ],
  [
    'a paid consultation that is over must be paid again before the patient writes',
    async () => {
      // `consultationEndTime` is three days, so a payment settled at 11:00 on 28 December lasts
      // until 11:00 today. That lies between the two looks.
      const settleDate = new Date(at('11:00').getTime() - 3 * DAY).toISOString();
      const thread = await conversation({ payments: [{ id: '1', status: 2, settleDate }] });
      return () => thread.allowNewMessage;
    },
    true,
    false,
  ],
  [
    'into the new year a condition of the old one says so',
    () => {
      // A `computed` keeps its text until something reactive that it has read changes. A new clock
      // time alone isn't enough, so this also shows that the calendar announces the new year.
      const shown = computed(() => periodText(at('00:00')));
      return () => shown.value.includes('2026');
    },
    false,
    true,
    new Date('2027-01-01T07:00Z'),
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
      // The dose is due in an hour at first, and is 55 minutes overdue after the sleep.
      const list = new RemindersMainViewModel(services, () => {});
      return () => list.isLate({ date: at('11:00'), item: { _id: '1' } } as Dose);
    },
    false,
    true,
  ],
])('after a sleep %s', async (_what, start, before, after, waking = at('11:55')) => {
  const look = await start();
  await vi.advanceTimersByTimeAsync(0);
  expect(look()).toEqual(before);
  // Changes only the clock, because no timer runs while a device sleeps.
  vi.setSystemTime(waking);
  // `setSystemTime` moves pending timers along with the clock, so one that was due at 11:00 hasn't
  // run. This event is the one sign of waking that the test gives.
  dispatchEvent(new Event('focus'));
  await vi.advanceTimersByTimeAsync(0);
  expect(look()).toEqual(after);
});
