/*
 * Checks what patients see and can do with their appointments, from the card's times and payment
 * to the next call, the right to write and the follow-ups. The date is frozen and most records are
 * placed relative to it in hours, then passed to the card builder or to `completeAppointments`,
 * which fills in the thread that the test inspects. Expected texts without a patient's zone equal
 * the UTC times, so the tests must run on a device set to UTC. The configuration and the texts are
 * shared objects, so a change in one test reaches the later ones unless it is undone.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { config } from '../../config';
import type { DoctorRecord, Share } from '../../doctors';
import { texts } from '../../localization';
import { fakeServices } from '../../shell/fake-services';
import { serviceClock } from '../../shell/requests/service-clock';
import type { Appointment } from '../model/appointment';
import type { ThreadRecord } from '../model/thread-record';
import { appointmentCard } from './appointment-card';
import { AppointmentService } from './appointment-service';
import { laterFollowups } from './followups';
import { checkVideoCallWarning, completeAppointments } from './thread-appointments';

// Freezes only `Date`, so real timers still run. The chosen day is the last one before summer time
// begins in Europe, which lets a few hours' difference cross the change.
vi.useFakeTimers({ now: new Date('2026-03-28T10:00:00Z'), toFake: ['Date'] });

/**
 * Prices become plain text such as "40 EUR". There is no `profileTimezone`, so tests that need one
 * replace `user` in a copy.
 */
const services = fakeServices({
  priceService: { formatPrice: (price, currency) => `${price} ${currency}` },
  reports: { trackError: vi.fn() },
  user: { customData: {} },
});
const doctor = { displayName: 'Dr. Weber', doctorPatientSetting: {} } as DoctorRecord;
const HOUR = 3_600_000;

/** Creates an appointment that begins in the given number of hours. */
const appointment = (aptId: string, hours: number, more: Partial<Appointment> = {}): Appointment => ({
  aptId,
  od_id: 'one',
  aptDate: new Date(Date.now() + hours * HOUR).toISOString(),
  ...more,
});

// `timeAppointment` ignores the patient's zone unless this is on. Left on, it would also replace
// the "GMT" texts that a later test expects.
afterEach(() => {
  config.featuresConfig.timezoneSupport = false;
});

// Sofia is two hours ahead of UTC on 28 March and three on 29 March, so 17:00 UTC gives 19:00 and
// then 20:00. On 25 October its clocks go back at 01:00 UTC, which makes 01:30 UTC the second
// 03:30. The unknown zone falls back to the device's.
test.each([
  ['the day before the clocks change', '2026-03-28T17:00:00Z', 'Europe/Sofia', 'Sat, 28 March, 19:00'],
  ['the day after', '2026-03-29T17:00:00Z', 'Europe/Sofia', 'Sun, 29 March, 20:00'],
  ['in the hour that comes twice in autumn', '2026-10-25T01:30:00Z', 'Europe/Sofia', 'Sun, 25 October, 03:30'],
  ['in a zone with half hours, over midnight', '2026-03-28T20:00:00Z', 'Asia/Kolkata', 'Sun, 29 March, 01:30'],
  ['on a day that has already begun elsewhere', '2026-12-31T23:30:00Z', 'Pacific/Auckland', 'Fri, 1 January, 12:30'],
  ['in a zone that this browser doesn’t know', '2026-03-28T17:00:00Z', 'Europe/Atlantis', 'Sat, 28 March, 17:00'],
])('%s an appointment stands at the time of the patient’s zone', (_case, aptDate, profileTimezone, expected) => {
  config.featuresConfig.timezoneSupport = true;
  const away = fakeServices({ ...services, user: { customData: { profileTimezone } as object } });
  const video = { ...appointment('a', 0), aptDate };
  expect(appointmentCard(video, { ordavioAppointments: [video] } as Share, doctor, away).niceTime).toBe(expected);
});

// The appointment lasts 0.25 hours. At -0.1 it has 9 minutes left and no alert, at -0.24 about 36
// seconds and an alert, and at -0.3 it has been over for 3 minutes. The zone must not change any
// of this.
test.each([
  ['Pacific/Auckland', -0.1, { alert: false, isPast: false }],
  ['America/New_York', -0.1, { alert: false, isPast: false }],
  ['America/New_York', -0.24, { alert: true, isPast: false }],
  ['Pacific/Auckland', -0.3, { alert: false, isPast: true }],
])('for a patient of %s an appointment %d hours from now runs as everywhere', (profileTimezone, hours, expected) => {
  config.featuresConfig.timezoneSupport = true;
  const away = fakeServices({ ...services, user: { customData: { profileTimezone } as object } });
  const originalShare = { ordavioAppointments: [appointment('a', hours, { aptVideoDuration: HOUR / 4 })] };
  const thread = { originalShare, otherParticipant: doctor } as ThreadRecord;
  completeAppointments(thread, away);
  const warning = checkVideoCallWarning(thread);
  // Only the presence of the `alert` key counts, not its value.
  expect({ alert: Boolean(warning && 'alert' in warning), isPast: !thread.hasCurrentVideoApt }).toEqual(expected);
});

// The appointment starts at 10:05 UTC. A clinic clock at 15:35 is 330 minutes ahead, hence
// "GMT+5:30". For a video call the device's own time is shown, so a clinic clock 55 minutes off
// only adds the label "GMT+0". With equal clocks, no label is needed.
test.each<[string, Partial<Appointment>, string, object]>([
  ['by video', {}, '11:00', { niceTime: 'Sat, 28 March, 10:05', timezoneText: 'GMT+0', isPastApt: false }],
  ['in the practice', { aptInPerson: true }, '15:35', { niceTime: 'Sat, 28 March, 15:35', timezoneText: 'GMT+5:30' }],
  ['in the practice near by', { aptInPerson: true }, '10:05', { niceTime: 'Sat, 28 March, 10:05', timezoneText: '' }],
])('%s, an appointment begins at its moment, whatever the clinic’s clock shows', (_how, more, time, expected) => {
  // A twelfth of an hour is 5 minutes, which gives the start at 10:05.
  const here = appointment('a', 1 / 12, { od_appointment: { date: '2026-03-28', time }, ...more });
  expect(appointmentCard(here, { ordavioAppointments: [here] } as Share, doctor, services)).toMatchObject(expected);
});

test.each([-24, 24])('with a clock that is wrong by %d hours, the appointment that runs can be joined', (hours) => {
  // "b" needs its own `od_id`. With the default one it would be a newer record of the same
  // appointment and replace "a".
  const originalShare = { ordavioAppointments: [appointment('a', -0.1), appointment('b', 30, { od_id: 'next' })] };
  const thread = { originalShare, otherParticipant: doctor } as ThreadRecord;
  const now = new Date();
  // The service clock keeps the right time while the device's clock moves. With the device 24
  // hours ahead, code that read `Date` would take "a" for over and choose "b".
  const clock = vi.spyOn(serviceClock, 'now').mockReturnValue(now);
  vi.setSystemTime(now.getTime() + hours * HOUR);
  completeAppointments(thread, services);
  // The frozen time is shared by the whole file, so it must be set back for the following tests.
  vi.setSystemTime(now);
  clock.mockRestore();
  expect(thread.currentVideoApt).toMatchObject({ aptId: 'a', callBtnVisible: true });
});

test('the next appointment is the one that stands: neither cancelled, nor over, nor moved since', () => {
  // "before" and "now" share an `od_id`, so the last of them in the list counts, although "before"
  // starts earlier. "later" is valid too and shows that the earliest remaining start wins over
  // list order.
  const ordavioAppointments = [
    appointment('over', -3, { od_id: 'x' }),
    appointment('off', 1, { od_id: 'y', aptCanceled: true }),
    appointment('before', 2),
    appointment('later', 9, { od_id: 'z' }),
    appointment('now', 5),
  ];
  const thread = { originalShare: { ordavioAppointments }, otherParticipant: doctor } as ThreadRecord;
  completeAppointments(thread, services);
  expect(thread.currentVideoApt).toMatchObject({ aptId: 'now', aptCanceled: false, callBtnVisible: true });
});

// The card is built for the first record, and a second one with the same `od_id` is the newer
// state. A moved record is hidden unless the newer one lists it in `oldCanceled`; then it stays
// visible as cancelled. `payCancelled` also needs a trace of payment, here the refund on "b". A
// running appointment began 12 minutes ago and has the default length of 15.
test.each<[string, Appointment[], object]>([
  ['to come', [appointment('a', 2)], { callBtnVisible: true, aptCanceled: false, aptHidden: false }],
  ['running', [appointment('a', -0.2)], { callBtnVisible: true, isPastApt: false }],
  ['over', [appointment('a', -1)], { callBtnVisible: false, isPastApt: true }],
  ['in the practice', [appointment('a', 2, { aptInPerson: true })], { callBtnVisible: false }],
  ['cancelled since', [appointment('a', 2), appointment('a', 2, { aptCanceled: true })], { aptCanceled: true }],
  ['moved', [appointment('a', 2), appointment('b', 5)], { aptHidden: true, aptCanceled: true }],
  [
    'moved, and refunded',
    [appointment('a', 2), appointment('b', 5, { oldCanceled: ['a'], paymentRefund: { amount: 20, currency: 'EUR' } })],
    { aptHidden: false, aptCanceled: true, payCancelled: true, videoPaid: false },
  ],
  [
    'paid by a voucher',
    [appointment('a', 2, { videoPaid: true, aptVideoPrice: { price: 0, sign: 'EUR' } })],
    { videoPaid: true, showVideoPrice: '' },
  ],
  [
    'moved, which costs nothing',
    [appointment('a', 2), appointment('b', 5, { oldCanceled: ['a'] })],
    { payCancelled: false },
  ],
  [
    'to be paid from tomorrow on',
    [
      appointment('a', 60, {
        videoPendingPay: true,
        videoAllowPayDate: '2026-03-30T00:00:00Z',
        aptVideoPrice: { price: 40, sign: 'EUR' },
      }),
    ],
    { needsPay: true, allowPay: false, callBtnVisible: false, showVideoPrice: '40 EUR' },
  ],
])('the card of an appointment %s', (_case, ordavioAppointments, expected) => {
  const share = { ordavioAppointments } as Share;
  expect(appointmentCard(ordavioAppointments[0]!, share, doctor, services)).toMatchObject(expected);
});

// A paid appointment that began 47 hours ago still allows writing and one from 49 hours ago
// doesn't, which places the limit between the two.
test.each<[string, Appointment[], boolean]>([
  ['without any appointment', [], false],
  ['with one that isn’t paid', [appointment('a', 2)], false],
  ['with one that was paid, until two days later', [appointment('a', -47, { videoPaid: true })], true],
  ['longer than that after it', [appointment('a', -49, { videoPaid: true })], false],
])('a doctor who talks with an appointment only can be written to %s: %s', (_case, ordavioAppointments, expected) => {
  // Starts with writing allowed, so a false result can only come from `completeAppointments`.
  const thread = {
    allowNewMessage: true,
    originalShare: { ordavioAppointments },
    otherParticipant: { ...doctor, doctorPatientSetting: { denyAsk: true } },
  } as ThreadRecord;
  completeAppointments(thread, services);
  // Both flags are checked together, because a blocked patient must also be told that an
  // appointment is required.
  expect([thread.allowNewMessage, !thread.appointmentRequired]).toEqual([expected, expected]);
});

test('a doctor whose appointments can’t be read stays in the list', () => {
  // The record has no `aptDate`, so no times can be worked out for it. Although it is marked as
  // paid, it must neither throw nor give the right to write.
  const originalShare = { ordavioAppointments: [{ aptId: 'a', od_id: 'one', videoPaid: true }] };
  const otherParticipant = { ...doctor, doctorPatientSetting: { denyAsk: true } };
  const thread = { allowNewMessage: true, originalShare, otherParticipant } as unknown as ThreadRecord;
  completeAppointments(thread, services);
  expect(thread).toMatchObject({ currentVideoApt: null, appointmentRequired: true, allowNewMessage: false });
});

// Now is 10:00 UTC on 28 March. In 4 hours it is still the same day, so the time is enough, while
// 28 hours need the date. In 13 hours it is 23:00 UTC, but already 01:00 on 29 March in Sofia. A
// deadline that has passed gives the text without a time.
test.each([
  [4, undefined, 'by 14:00'],
  [28, undefined, 'by 29 Mar, 14:00'],
  [-1, undefined, 'cancelled'],
  [13, 'Europe/Sofia', 'by 29 Mar, 01:00'],
])(
  'the last moment to pay, %d hours from now, can’t be taken for another day’s: %s',
  (hours, profileTimezone, expected) => {
    config.featuresConfig.timezoneSupport = true;
    const away = fakeServices({ ...services, user: { customData: { profileTimezone } as object } });
    // Short texts make the inserted time easy to compare. They aren't restored and stay in place
    // for the tests below.
    texts.videoPayWithinDesc = 'by {time}';
    texts.videoNoPaymentDesc = 'cancelled';
    const cancelNotPaidDate = new Date(Date.now() + hours * HOUR).toISOString();
    // Without `videoPendingPay`, the card would have no warning, whatever the deadline.
    const unpaid = appointment('a', 48, { videoPendingPay: true, cancelNotPaidDate });
    const card = appointmentCard(unpaid, { ordavioAppointments: [unpaid] } as Share, doctor, away);
    expect(card.paymentWarningDesc).toBe(expected);
  },
);

test('follow-ups are those of the group that are still to come, the earliest first', () => {
  const at = (datetimeUTC: string, more: object = {}) => ({ od_appointment: { datetimeUTC, ...more } });
  // The main record lists the `od_id` values of its group, and the members point back to it with
  // `in_group`. "last" stands before "next" so that returning the list's own order would fail.
  const all = [
    appointment('main', 1, { od_id: 'm', ...at('2026-04-01T08:00:00Z', { group: ['c', 'b', 'x'] }) }),
    appointment('last', 72, { od_id: 'c', ...at('2026-04-05T08:00:00Z', { in_group: 'm' }) }),
    appointment('next', 48, { od_id: 'b', ...at('2026-04-03T08:00:00Z', { in_group: 'm' }) }),
    appointment('off', 49, { od_id: 'x', aptCanceled: true, ...at('2026-04-04T08:00:00Z', { in_group: 'm' }) }),
  ];
  expect(laterFollowups(all[0]!, all).map(({ aptId }) => aptId)).toEqual(['next', 'last']);
  // Seen from the follow-up on 3 April, only the one on 5 April is still to come. The main
  // appointment on 1 April isn't included.
  expect(laterFollowups(all[2]!, all).map(({ aptId }) => aptId)).toEqual(['last']);
  const isOffered = (ordavioAppointments: Appointment[]) =>
    appointmentCard(all[0]!, { ordavioAppointments } as Share, doctor, services).showFollowups;
  // With only the main record and the cancelled follow-up, nothing is left to offer.
  expect([isOffered(all), isOffered([all[0]!, all[3]!])]).toEqual([true, false]);
});

test('the strip leads to the appointment’s message, also when that is older than what was loaded', async () => {
  const older = { messageIndex: 0, customD: { ordavioApt: { aptId: 'one' } } };
  const trigger = vi.fn();
  // `loadHistory` puts the older message in front, so the list grows from one to two. `showCard`
  // relies on this growth to decide whether it should go on loading.
  const thread = {
    thread: { currentVideoApt: { aptId: 'one' } },
    threadMessages: [{ messageIndex: 0 }] as object[],
    hasHistory: true,
    loadHistory: vi.fn(async () => void thread.threadMessages.unshift(older)),
    trigger,
  };
  const service = new AppointmentService(thread as never, fakeServices({}));
  await service.showCurrent();
  expect(trigger).toHaveBeenCalledWith('scrollMessageOnTop', { messageIndex: 0 });
  // No message has this id, and history now loads nothing although `hasHistory` stays true.
  // `showCard` must stop by itself when the list no longer grows.
  thread.thread.currentVideoApt.aptId = 'gone';
  thread.loadHistory.mockImplementation(async () => {});
  await service.showCurrent();
  // The counts cover both calls: each loaded history once, and only the first one found a message
  // to scroll to.
  expect([thread.loadHistory.mock.calls.length, trigger.mock.calls.length]).toEqual([2, 1]);
});
