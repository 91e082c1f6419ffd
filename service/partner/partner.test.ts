/*
 * Tests the partner's site and the application's service together by injected requests, and the
 * drawing and time functions by direct calls. All tests share one world and one patient, created
 * before the first test, and what a test changes on the patient stays for the next ones. Services
 * and sites built on the same world find the same partner state, so a key issued by one is
 * accepted by the other. Tests that depend on the current time replace the clock and restore it
 * before they check anything.
 */
import type { FastifyInstance } from 'fastify';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import type { Appointment } from '../../src/messages';
import type { TestPatient } from '../control/contract';
import { directory } from '../demo/directory';
import { connectionsOf } from '../doctors/connections';
import { Conversation } from '../messages/conversation';
import { createService, noPages } from '../server';
import { type Patient, World } from '../world';
import { newAppointment } from './appointment';
import { findBooked, move } from './appointments';
import { freeTimes, isFree } from './free-times';
import { timesForm } from './pages/booking';
import { bookedPage, meetingPage } from './pages/mine';
import { momentText, readerIn } from './pages/parts';
import { partnerOf } from './partner';
import { createPartnerSite } from './site';

const MINUTE = 60_000;
/**
 * The port must equal the one set on the partner in `beforeAll`, because the redirects are
 * compared with this origin.
 */
const PARTNER = 'http://localhost:81';
const doctor = directory.get('WEBER')!;
const world = new World();
let service: FastifyInstance;
let patient: Patient;
let session: string;

beforeAll(async () => {
  service = await createService(noPages, world);
  // The control route creates the patient along with a session, which later requests send as a
  // header to count as signed in.
  const made = (await service.inject({ method: 'POST', url: '/control/patients' })).json<TestPatient>();
  patient = world.patients.get(made.id)!;
  session = made.session;
  partnerOf(world).port = 81;
});
afterAll(() => service.close());

/**
 * Gives the shared patient an appointment on Monday 7 January 2030 at 10:00 UTC, in the connection
 * of a child or of the patient. It is read back with `findBooked`, so tests get the same pair of
 * share and appointment as the routes.
 */
function booked(facts: Partial<Appointment>, isChild = false) {
  const { _id } = connectionsOf(patient).find(
    ({ childId, isGroupChat }) => !isGroupChat && isChild === Boolean(childId),
  )!;
  const appointment = newAppointment('2030-01-07T10:00:00.000Z', patient, facts);
  Conversation.find(patient, _id).changeShare({ ordavioAppointments: [appointment] });
  return findBooked(patient, appointment.od_id)!;
}

// The call lasts 30 minutes and ends at 10:30. The visit states no duration and is expected to end
// after 15 minutes, at 10:15.
test.each<[string, Partial<Appointment>, boolean, string[]]>([
  ['a call', { aptVideoDuration: 30 * MINUTE }, false, ['Dr. Anna Weber', 'By video', '100000Z/20300107T103000Z']],
  [
    'a child’s visit',
    { aptInPerson: true, aptClinic: 'Heart Centre' },
    true,
    ['Dr. Anna Weber · For Sofie Jensen', 'Heart Centre', '100000Z/20300107T101500Z'],
  ],
])('the calendar entry of %s says who, where and how long', (_what, facts, isChild, expected) => {
  // The doctor is set directly instead of through `meetingOf`, so the expected name doesn't depend
  // on whose connection was found.
  const meeting = { ...booked(facts, isChild), doctor };
  const page = meetingPage(meeting, { application: '', code: '', isMoved: false, isOpen: true }, readerIn('en'));
  const [, address = ''] = /href="([^"]+)" data-message="ordavioGoogleCalendar"/.exec(page)!;
  // Without turning `&amp;` back into `&`, the parameters after the first would get names that
  // begin with "amp;".
  const entry = new URL(address.replaceAll('&amp;', '&')).searchParams;
  // Cutting nine characters removes "20300107T", so the comparison begins with the time of day.
  expect([entry.get('text'), entry.get('location'), entry.get('dates')?.slice(9)]).toEqual(expected);
});

// The `<` at the end of each expected text proves that nothing follows. In the last case, this
// shows that no refund is promised.
test.each<[string, Partial<Appointment>, string]>([
  ['money', { videoPaid: true, aptVideoPrice: { price: 45, sign: 'EUR' } }, 'the time. You get your money back.<'],
  [
    'a voucher',
    { videoPaid: true, aptVideoPrice: { price: 0, sign: 'EUR' } },
    'the time. You get your consultation back.<',
  ],
  ['nothing yet', { videoPendingPay: true, aptVideoPrice: { price: 45, sign: 'EUR' } }, 'the time.<'],
])('whoever has paid with %s reads what they get back before they cancel', (_what, facts, expected) => {
  const meeting = { ...booked(facts), doctor };
  const page = meetingPage(meeting, { application: '', code: '', isMoved: false, isOpen: true }, readerIn('en'));
  expect(page).toContain(expected);
});

test('after a booking its page says with whom, when and where, by the patient’s clock as the application does', () => {
  // Sofia is two hours ahead of UTC in January, so 10:00 UTC is 12:00 there, both on the page and
  // in `od_appointment`.
  patient.timeZone = 'Europe/Sofia';
  const meeting = { ...booked({ aptInPerson: true, aptClinic: 'Heart Centre' }), doctor };
  const page = bookedPage(meeting, readerIn('en', 'Europe/Sofia'));
  for (const fact of ['Dr. Anna Weber', 'Monday 7 January, 12:00<', 'Heart Centre']) expect(page).toContain(fact);
  expect(meeting.appointment.od_appointment).toMatchObject({ date: '2030-01-07', time: '12:00' });
  // Without a time zone of the reader, the time is given in that of the machine and names it. This
  // line therefore needs a machine that runs in UTC.
  expect(bookedPage(meeting, readerIn('en'))).toContain('Monday 7 January, 10:00\u00a0UTC<');
  expect(bookedPage(undefined, readerIn('en'))).toContain('My appointments');
});

test('an appointment that is moved forward is paid before it takes place', () => {
  const start = '2030-01-02T10:00:00.000Z';
  // The payment is due on 5 January. A move to 2 January brings the deadline forward to the new
  // start, while a move to 9 January leaves it as it was.
  const unpaid = { videoPendingPay: true, cancelNotPaidDate: '2030-01-05T11:00:00.000Z' };
  expect(move(patient, booked(unpaid), start).cancelNotPaidDate).toBe(start);
  expect(move(patient, booked(unpaid), '2030-01-09T10:00:00.000Z').cancelNotPaidDate).toBe(unpaid.cancelNotPaidDate);
});

test('whoever is known comes back to the time that they had chosen, signed in, and all others come to the sign-in page', async () => {
  const site = createPartnerSite(world, 80);
  const payload = { doctor: doctor.doctorId, time: freeTimes(doctor)[0], kind: 'visit' };
  // This request has no session cookie, so the choice must survive the detour through the sign-in
  // page.
  const chosen = await site.inject({ method: 'POST', url: '/booking', payload });
  const { body } = await site.inject(chosen.headers.location!);
  const way = /href="http:\/\/localhost:80([^"]+)">Sign in</.exec(body)![1]!.replaceAll('&amp;', '&');
  expect((await service.inject(way)).headers.location).toBe('/m-login/');
  const known = await service.inject({ url: way, headers: { 'x-vemora-session': session } });
  const back = await site.inject(known.headers.location!);
  const { headers, cookies } = back;
  // Injected requests don't remember cookies, so the session cookie of the previous reply is
  // passed on by hand.
  const page = await site.inject({ url: headers.location!, cookies: { [cookies[0]!.name]: cookies[0]!.value } });
  expect(page.body).toContain(`For ${patient.customData.profileName}`);
  expect(page.body).toContain('value="visit" checked');
});

// URL parsers read a backslash in web addresses as a slash and drop tabs, so the second and third
// path can turn into `//elsewhere.example`, which names another host.
test.each(['//elsewhere.example', '/\\elsewhere.example', '/\t/elsewhere.example', '/@elsewhere.example', ''])(
  'the key for the partner’s site goes nowhere else: %j',
  async (path) => {
    const headers = { 'x-vemora-session': session };
    const param = Buffer.from(`page=${path}`).toString('base64');
    // Both ways to the partner are tried: the path appended directly, and the same path inside a
    // Base64 parameter.
    const replies = [`/ordavio${path}`, `/ordavio-redirect?param=${encodeURIComponent(param)}`].map(async (url) => {
      const { location = '' } = (await service.inject({ url, headers })).headers;
      const next = await createPartnerSite(world, 80).inject({ url: location, headers: { host: 'localhost:81' } });
      // Resolving against the partner's address gives relative redirects its origin, while an
      // absolute address to another host would keep its own and fail the test.
      return [location, next.headers.location!].map((address) => new URL(address, PARTNER).origin);
    });
    expect(await Promise.all(replies)).toEqual([
      [PARTNER, PARTNER],
      [PARTNER, PARTNER],
    ]);
  },
);

test('a time that was chosen before midnight is free after it, until it comes', () => {
  // Only `Date` is replaced, so real timers keep running. The clock shows 23:00 on 7 January, and
  // the first time offered is on a later day.
  vi.useFakeTimers({ now: new Date(2030, 0, 7, 23), toFake: ['Date'] });
  const [time = ''] = freeTimes(doctor);
  const isFreeAt = (now: number) => {
    vi.setSystemTime(now);
    return isFree(doctor, time);
  };
  // One minute before the start, the time belongs to today, which `freeTimes` alone wouldn't list.
  // One minute after it, only the comparison with the clock rejects it.
  const answers = [isFreeAt(Date.parse(time) - MINUTE), isFreeAt(Date.parse(time) + MINUTE)];
  // The real clock returns before the check, so a failure can't leave later tests with the false
  // one.
  vi.useRealTimers();
  expect(answers).toEqual([true, false]);
});

test('doctors work by day where the patient is, and not on New Year’s Day', () => {
  vi.useFakeTimers({ now: new Date(2029, 11, 31, 12), toFake: ['Date'] });
  const [first = ''] = freeTimes(doctor, undefined, 'Pacific/Honolulu');
  vi.useRealTimers();
  // 1 January 2030 is a Tuesday and is skipped only as a holiday. The first two times of a day are
  // 8:20 and 9:00, and the rule for taken times never takes two neighbours, so one of them is
  // free.
  expect(momentText(first, readerIn('en', 'Pacific/Honolulu'))).toMatch(/^Wednesday 2 January, (08|09):/);
});

// Honolulu is ten hours behind UTC: 08:20 UTC is still 22:20 on the day before, and 14:00 UTC is
// 04:00 on the same day.
test('free times stand below the day that it is where the patient is, and each says its own', () => {
  const page = timesForm(
    ['2030-01-07T08:20:00.000Z', '2030-01-07T14:00:00.000Z'],
    '',
    readerIn('en', 'Pacific/Honolulu'),
  );
  const days = page.split('<h3>').slice(1);
  // The expression picks the heading at the start of each piece and then the label of each button
  // below it.
  expect(days.map((day) => day.match(/^[^<]+|aria-label="[^"]+"/g))).toEqual([
    ['Sunday 6 January', 'aria-label="Sunday 6 January, 22:20"'],
    ['Monday 7 January', 'aria-label="Monday 7 January, 04:00"'],
  ]);
});
