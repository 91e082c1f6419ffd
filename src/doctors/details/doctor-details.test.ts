/*
 * Checks which parts of a doctor's page `detailsOf` shows. Each case lays a few fields over one
 * fully filled doctor and lists just the flags that matter to it, so a failure points at a single
 * rule.
 */
import { beforeEach, expect, test } from 'vitest';
import { texts } from '../../localization';
import { homeTable } from '../../localization/texts/tables';
import { fakeServices } from '../../shell/fake-services';
import type { DoctorRecord } from '../model/doctor-record';
import type { Share } from '../model/share';
import { type DoctorDetails, type DoctorViewMode, detailsOf } from './doctor-details';

beforeEach(() => {
  Object.assign(texts, homeTable('en'), { _language: 'en' });
});

/**
 * `share` becomes the whole `originalShare`, while the fields in `doctor` replace those of the
 * full doctor one by one.
 */
interface Case {
  doctor?: Partial<DoctorRecord>;
  share?: Partial<Share>;
  mode?: DoctorViewMode;
  paidServices?: object[];
}

/** Doctor with all data that the page can show. */
const doctor = {
  name: 'Anna Weber',
  displayName: 'Dr. Anna Weber',
  awayMode: { untilDate: new Date(Date.now() + 5.5 * 3_600_000).toISOString() },
  bookingSite: 'https://booking.example',
  isRejected: false,
  isWaiting: false,
  doctorConsultationPrice: { price: 45, sign: 'EUR' },
  doctorPatientSetting: { hasVideoCalendar: true },
  onlyVisitedPatients: true,
  patientVoucherAccepted: true,
  repliesWithinText: 'an hour',
  subscriptionDef: { allowSubscribe: true },
} as Partial<DoctorRecord>;

/**
 * The case's fields are spread last, so they win. The merge is shallow: `doctorPatientSetting: {
 * denyAsk: true }` replaces the whole setting and drops `hasVideoCalendar`, which is why that case
 * expects no video calendar.
 */
function shown({ doctor: fields, share = {}, mode, paidServices }: Case): DoctorDetails {
  const services = fakeServices({
    priceService: { formatPrice: (price, currency) => `${price} ${currency}` },
    user: { customData: { paidServices: paidServices as [] } },
  });
  return detailsOf(services, { ...doctor, originalShare: share, ...fields } as DoctorRecord, mode);
}

/**
 * The `shareId` is what `partsOf` takes for a connection, so this doctor gets neither the ask
 * button nor the request button.
 */
const connected = { shareId: '1', isAccepted: true };

test.each<[string, Case, Partial<DoctorDetails>]>([
  ['of the directory', {}, { showAsk: true, showRequestToAdd: false, statusDateHidden: true, hidePrice: false }],
  ['who chooses patients', { doctor: { connectApproval: true } }, { showAsk: false, showRequestToAdd: true }],
  [
    'who is connected',
    { doctor: connected },
    { showAsk: false, showRequestToAdd: false, allowDoctorDelete: true, hideDoctorAway: false },
  ],
  [
    'who has not answered yet',
    { doctor: { shareId: '1', isWaiting: true } },
    { hideDoctorAway: true, showStatus: true },
  ],
  [
    'who takes no questions',
    { doctor: { doctorPatientSetting: { denyAsk: true } } },
    { showAsk: false, hidePrice: true, hasVideoCalendar: false },
  ],
  ['without a price', { doctor: { doctorConsultationPrice: { price: 0, sign: 'EUR' } } }, { doctorPrice: 'Not set' }],
  [
    'who has a case',
    { doctor: connected, share: { isVemoraRequest: true } },
    { hidePrice: true, hideDoctorAway: true, showScheduleAppointment: false, hideScheduleAppointment: true },
  ],
  [
    'of the service itself',
    { mode: 'ourDoctorMode' },
    {
      showAsk: false,
      showScheduleAppointment: false,
      showSubscribeButton: false,
      showVoucherAccepted: false,
      hideDoctorAway: true,
      hideDoctorShare: true,
      hidePrice: true,
    },
  ],
  [
    'whose services are paid first',
    { paidServices: [{}] },
    { hasPaidServices: true, showAsk: false, showRepliesWithin: false, hidePrice: false },
  ],
])('a doctor %s', (_case, given, expected) => {
  expect(shown(given)).toMatchObject(expected);
});

// The doctor is away for about 5.5 hours when the file loads and slightly less when this runs, yet
// the text says 6, so it rounds up here. It also uses the plain `name` and not the titled
// `displayName`.
test('a doctor who is away says when they read messages again', () => {
  expect(shown({}).doctorAwayMessage).toBe('Anna Weber is currently unavailable and will be notified in about 6 hours');
});
