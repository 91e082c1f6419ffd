import { afterEach, expect, test, vi } from 'vitest';
import { config } from '../../config';
import type { DoctorRecord, Share } from '../../doctors';
import { fakeServices } from '../../shell/fake-services';
import type { Appointment } from '../model/appointment';
import type { ThreadRecord } from '../model/thread-record';
import { appointmentCard } from './appointment-card';
import { timeAppointment } from './appointment-times';
import { laterFollowups } from './followups';
import { completeAppointments } from './thread-appointments';

vi.useFakeTimers({ now: new Date('2026-03-28T10:00:00Z'), toFake: ['Date'] });

const services = fakeServices({
  priceService: { formatPrice: (price, currency) => `${price} ${currency}` },
  reports: { trackError: vi.fn() },
  user: { customData: {} },
});
const doctor = { displayName: 'Dr. Weber', doctorPatientSetting: {} } as DoctorRecord;
const HOUR = 3_600_000;

/** `hours` from now */
const appointment = (aptId: string, hours: number, more: Partial<Appointment> = {}): Appointment => ({
  aptId,
  od_id: 'one',
  aptDate: new Date(Date.now() + hours * HOUR).toISOString(),
  ...more,
});

afterEach(() => {
  config.featuresConfig.timezoneSupport = false;
});

test.each([
  ['the day before the clocks change', '2026-03-28T17:00:00Z', 'Europe/Sofia', '2026-03-28T19:00'],
  ['the day after', '2026-03-29T17:00:00Z', 'Europe/Sofia', '2026-03-29T20:00'],
  ['in a zone with half hours, over midnight', '2026-03-28T20:00:00Z', 'Asia/Kolkata', '2026-03-29T01:30'],
  ['on a day that has already begun elsewhere', '2026-12-31T23:30:00Z', 'Pacific/Auckland', '2027-01-01T12:30'],
])('%s an appointment stands at the time of the patient’s zone', (_case, aptDate, zone, expected) => {
  config.featuresConfig.timezoneSupport = true;
  const { originalDateTime: date } = timeAppointment({ ...appointment('a', 0), aptDate }, zone);
  const text = (value: number) => String(value).padStart(2, '0');
  const shown = `${date.getFullYear()}-${text(date.getMonth() + 1)}-${text(date.getDate())}T${text(date.getHours())}:${text(date.getMinutes())}`;
  expect(shown).toBe(expected);
});

test.each<[string, Appointment[], object]>([
  ['to come', [appointment('a', 2)], { callBtnVisible: true, aptCanceled: false, aptHidden: false }],
  ['running', [appointment('a', -0.2)], { callBtnVisible: true, isPastApt: false }],
  ['over', [appointment('a', -1)], { callBtnVisible: false, isPastApt: true }],
  ['in the practice', [appointment('a', 2, { aptInPerson: true })], { callBtnVisible: false }],
  ['moved', [appointment('a', 2), appointment('b', 5)], { aptHidden: true, aptCanceled: true }],
  [
    'moved, and refunded',
    [appointment('a', 2), appointment('b', 5, { oldCanceled: ['a'], paymentRefund: { amount: 20, currency: 'EUR' } })],
    { aptHidden: false, aptCanceled: true, payCancelled: true, videoPaid: false },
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

test.each<[string, Appointment[], boolean]>([
  ['without any appointment', [], false],
  ['with one that isn’t paid', [appointment('a', 2)], false],
  ['with one that was paid, until two days later', [appointment('a', -47, { videoPaid: true })], true],
  ['longer than that after it', [appointment('a', -49, { videoPaid: true })], false],
])('a doctor who talks with an appointment only can be written to %s: %s', (_case, ordavioAppointments, expected) => {
  const thread = {
    allowNewMessage: true,
    originalShare: { ordavioAppointments },
    otherParticipant: { ...doctor, doctorPatientSetting: { denyAsk: true } },
  } as ThreadRecord;
  completeAppointments(thread, services);
  expect([thread.allowNewMessage, !thread.appointmentRequired]).toEqual([expected, expected]);
});

test('follow-ups are those of the group that are still to come, the earliest first', () => {
  const at = (datetimeUTC: string, more: object = {}) => ({ od_appointment: { datetimeUTC, ...more } });
  const all = [
    appointment('main', 1, { od_id: 'm', ...at('2026-04-01T08:00:00Z', { group: ['c', 'b', 'x'] }) }),
    appointment('last', 72, { od_id: 'c', ...at('2026-04-05T08:00:00Z', { in_group: 'm' }) }),
    appointment('next', 48, { od_id: 'b', ...at('2026-04-03T08:00:00Z', { in_group: 'm' }) }),
    appointment('off', 49, { od_id: 'x', aptCanceled: true, ...at('2026-04-04T08:00:00Z', { in_group: 'm' }) }),
  ];
  expect(laterFollowups(all[0]!, all).map(({ aptId }) => aptId)).toEqual(['next', 'last']);
  expect(laterFollowups(all[2]!, all).map(({ aptId }) => aptId)).toEqual(['last']);
});
