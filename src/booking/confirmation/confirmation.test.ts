/*
 * Follows a booking link from its token to wherever it ends: a confirmation screen, a
 * conversation, a payment page or an error. `follow` builds fake services around a new
 * `AppointmentConfirmationService`, opens the token and returns the log, the rejection as text and
 * the screen. What the service does outside itself goes into that one log, so the tests check the
 * order of the effects as well as their content. Where a screen opens, the test plays the patient
 * by filling in its fields and calling `onConfirm`.
 */
import { expect, test, vi } from 'vitest';
import type { DoctorRecord } from '../../doctors';
import { texts } from '../../localization';
import type { PatientProfile } from '../../profile';
import { fakeServices } from '../../shell/fake-services';
import { RequestError } from '../../shell/requests/request-error';
import { AppointmentConfirmationService } from './appointment-confirmation-service';
import type { ConfirmAppointmentViewModel } from './confirm-appointment-view-model';

/**
 * Complete profile, so the screen has nothing to ask for. The phone's code has no plus sign here,
 * although the screen offers it as `Bulgaria +359`.
 */
const known = {
  firstName: 'Martha',
  lastName: 'Jensen',
  personalEmail: 'martha@example.com',
  patientPhone: { code: '359', phoneNumber: '888123456' },
};
/**
 * Doctor 7 is the one that `connected` contains from the start. With `video: true` the screen
 * reports `inPerson: false`.
 */
const info = { doctorId: '7', doctor: {}, appointmentDate: 'Monday, 9:00', appointment: { video: true } };
/**
 * Has no `video`, so this appointment counts as in person. The price is shown as `45 EUR`, and
 * `reason_name` becomes the screen's `desc`.
 */
const charge = { prepayment: 'charge', price: 45, currency: 'EUR', reason_name: 'Check-up' };

interface Answers {
  /** response of the booking partner: an appointment or an error */
  reply?: object | RequestError;
  /**
   * Answer to the request that `onConfirm` posts. If it contains `payUrl`, a payment follows the
   * confirmation.
   */
  confirmed?: object;
  profile?: Partial<PatientProfile>;
}

/** Opens a confirmation link. `log` collects the screens that open and the data that is sent. */
async function follow(token: string, { reply = info, confirmed = {}, profile = known }: Answers = {}) {
  // Holds strings for messages, addresses and views, an object for saved profile fields, and a
  // pair of path and body for a posted request.
  const log: unknown[] = [];
  let screen: ConfirmAppointmentViewModel | undefined;
  const connected = ['7'];
  const services = fakeServices({
    cacheService: { outdate: () => {} },
    dialogs: { showMessage: (error) => void log.push(String(error)) },
    doctorService: {
      createDoctorShare: () => ({}) as DoctorRecord,
      findConnectedDoctor: async (id) =>
        connected.includes(id) ? ({ shareId: `share-${id}` } as DoctorRecord) : undefined,
      // Simulates that the appointment has added doctor 9 to the patient's doctors. The application finds this doctor
      // only after it has called `invalidateDoctors`.
      invalidateDoctors: () => void connected.push('9'),
    },
    loadingTool: { guardSlowSave: (work) => work, tellSaved() {} },
    links: { openLink: (address) => void log.push(address) },
    moduleService: {
      getModuleByName: (() => ({
        openThreadView: async (share: string) => log.push(`conversation ${share}`),
      })) as never,
    },
    navigation: {
      // Passes a rejection on but drops the result, so the service has to take the result from its
      // own promise.
      guardSlowPromise: async (work) => void (await work),
      waitForCurrentView: async () => {},
    },
    priceService: { formatPrice: (price, currency) => `${price} ${currency}` },
    profileService: {
      profile: async () => profile as PatientProfile,
      readStoredProfile: async () => profile as PatientProfile,
      updateProfileEntity: async (fields) => {
        log.push(fields);
        return profile as PatientProfile;
      },
    },
    requests: {
      getJSON: (async () => {
        if (reply instanceof Error) throw reply;
        return reply;
      }) as never,
      postJSON: (async (path: string, body: object) => {
        log.push([path, body]);
        return confirmed;
      }) as never,
    },
    user: { getUserPrivateKey: () => 'key' },
    verifiedDoctorService: { getCurrentCountry: () => 'bg' },
    viewService: {
      // `push` returns the new length, so the comparison yields true while the step is logged.
      leave: () => log.push('back') > 0,
      navigateToView: ((_view: object, model: ConfirmAppointmentViewModel) => {
        // Stays undefined if the service never navigates, which is how the tests recognise that no
        // screen has opened.
        screen = model;
      }) as never,
    },
  });
  const problem = await new AppointmentConfirmationService(services).open(token).catch(String);
  // Without a screen the callback passes at once. Otherwise it is repeated until the phone code is
  // preselected, so that the tests don't act on a half-filled screen.
  await vi.waitFor(() => screen && expect(screen.selectedCodeOption).not.toBe(''));
  return { log, problem, screen };
}

/**
 * A string is used unchanged, which allows a body that isn't JSON.
 */
const refusal = (status: number, body: object | string) =>
  new RequestError('refused', status, typeof body === 'string' ? body : JSON.stringify(body));

test('who is known well only confirms, once', async () => {
  const { log, screen } = await follow('bg/a b');
  expect(screen).toMatchObject({ hasMissingFields: false, inPerson: false, paid: false });
  // The second call starts before the first has finished, yet one request and one step back are
  // expected.
  await Promise.all([screen!.onConfirm(), screen!.onConfirm()]);
  expect(log).toEqual([['confirmOrdavioAppointment/bg/a%20b', { privateKey: 'key' }], 'back']);
});

test('what the profile lacks is asked for, checked and kept', async () => {
  const { log, screen } = await follow('bg/1', { profile: { firstName: 'Martha' } });
  // The last name alone is missing, but the fields for both names appear, with the known first
  // name filled in.
  expect(screen).toMatchObject({ namesVisible: true, emailVisible: true, phoneVisible: true, firstName: 'Martha' });
  await screen!.onConfirm();
  expect(screen!.problemWith('lastName')).toBe(texts.fillRequiredFields);
  Object.assign(screen!, { lastName: ' Jensen ', personalEmail: 'martha', phoneNumberText: ' 888123456 ' });
  await screen!.onConfirm();
  expect(screen!.problemWith('personalEmail')).toBe(texts.invalidEmail);
  // Neither of the two refused attempts may have saved or sent anything.
  expect(log).toEqual([]);
  Object.assign(screen!, { personalEmail: ' Martha@Example.com ', selectedCodeOption: 'Bulgaria +359' });
  await screen!.onConfirm();
  // `toEqual` treats an undefined property as absent, so the saved fields must not include the
  // first name that was already known. The others arrive without outer blanks, the email in small
  // letters, and `Bulgaria +359` as code 359.
  expect(log[0]).toEqual({ ...known, firstName: undefined });
});

test('an appointment that is to be paid leads to its payment, and is paid only there', async () => {
  const reply = { ...info, payUrl: 'https://pay.example/7', appointment: charge };
  const { log, screen } = await follow('bg/1', { reply });
  expect(screen).toMatchObject({ paid: true, price: '45 EUR', desc: 'Check-up', inPerson: true });
  await screen!.onConfirm();
  // With `payUrl` in the first reply, `onConfirm` neither posts a confirmation nor closes the
  // screen.
  expect(log).toEqual(['https://pay.example/7']);
  const later = await follow('bg/1', { confirmed: { payUrl: 'https://pay.example/8' } });
  await later.screen!.onConfirm();
  // `slice(1)` skips the confirmation request. The screen closes before the payment page opens.
  expect(later.log.slice(1)).toEqual(['back', 'https://pay.example/8']);
});

/**
 * Although it is an error, this body carries the whole appointment, so the patient can still be
 * led to the conversation.
 */
const ALREADY = { errorCode: 'ALREADY_CONFIRMED', appointment: { ...info, confirmed: true } };

// Doctor 9 is found only after `invalidateDoctors`, and doctor 8 not even then, hence the general
// error. The partner's `errorMessage` is shown as it is, whereas an unreadable body also gives the
// general text.
test.each([
  ['confirmed already', refusal(400, ALREADY), undefined, ['conversation share-7']],
  ['confirmed, with a new doctor', { ...info, confirmed: true, doctorId: '9' }, undefined, ['conversation share-9']],
  ['confirmed, with a doctor nobody knows', { ...info, confirmed: true, doctorId: '8' }, 'general', []],
  ['expired', refusal(400, { errorMessage: 'This link has expired.' }), 'This link has expired.', []],
  ['without an answer of the partner', refusal(502, '<html>'), 'general', []],
])('an appointment %s', async (_what, reply, expected, log) => {
  const followed = await follow('bg/1', { reply });
  expect(followed).toMatchObject({
    problem: expected === 'general' ? texts.confirmAppointmentGeneralError : expected,
    log,
    screen: undefined,
  });
});

test('a link without a code leads nowhere', async () => {
  expect(await follow('bg')).toMatchObject({ log: [], problem: undefined, screen: undefined });
});
