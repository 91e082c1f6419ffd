/*
 * Checks the fields in replies of the service against lists of permitted names. The service and
 * one patient are created once, and requests are injected without a network port. Each case gives
 * a path, the shape that its reply may have and, if the request needs one, a payload. The shapes
 * are built from smaller ones, so a doctor is described once for several paths.
 */
import type { FastifyInstance } from 'fastify';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { listOf, named, parts, type Shape } from './http/shape';
import { createService } from './server';

/**
 * Shared by all cases, so what one request changes in the patient's data stays for the cases after
 * it.
 */
let service: FastifyInstance;
let headers: Record<string, string>;

beforeAll(async () => {
  service = await createService();
  const patient = await service.inject({ method: 'POST', url: '/control/patients', payload: {} });
  // The reply to the creation already contains the session and the private key, so no sign-in is
  // needed before the first request.
  const { securityKey, session } = patient.json();
  headers = { 'x-vemora-session': session, 'x-vemora-user-key': securityKey.privateKey };
});
afterAll(() => service.close());

const multilingualEntry = named('_id key name shortDescription icon color termsLink privacyLink hasProviders');
/**
 * Joins plain names with fields that have a shape of their own. If a name is in both, the shape
 * from `inner` wins, because it is spread last.
 */
const only = (names: string, inner = {}): Shape => parts({ ...named(names), ...inner });

/**
 * The names are separated by single spaces, so the line breaks and indentation of the template are
 * reduced to one space each.
 */
const doctor = only(
  `doctorId name institution specialty customSpecialty about title approved profileImage profileImageId experience
   location cityName website bookingSite languages connectApproval awayMode responseType prices prepaymentType
   prepaymentSetting subscriptionSetting patientSetting depositPrice ratingScore acceptedVouchers isHospital
   parentHospitalId parentHospitalName hasAssistant protocols assets doctorFieldsWhite fieldsWhite
   ordavioProfileFields`.replace(/\s+/g, ' '),
);
const customData = only(
  `featureFlags isReadOnly mfaEnabled userHasDevice profileOrdavioData systemPropertyTags sendToPharmacyEnabled
   profileName profileLocation profileTimezone paidServices consultationEndTime aptConsultationEndTime patientVoucher
   cardPaymentProviders paymentProviders isDemoUser protocolsEnabled calendarCountry calendarVisible`.replace(
    /\s+/g,
    ' ',
  ),
);
const voucher = only(
  'voucherCode voucherPolicy voucherPolicyName remainingCount consultationsCount consultationsPeriod expiryDate maxBookingDate expired',
);
const subscription = only(
  `id product_name product_description status isActive interval intervalCount amount currency next_on_day next_on_month
   started_day started_month canceled_day canceled_month last_period_day last_period_month currentPeriodEnd`.replace(
    /\s+/g,
    ' ',
  ),
);

/** A reply may have only fields that the real service sends. Otherwise the application could rely on fields that the
 *  real service doesn't have. */
test.each<[string, Shape, object?]>([
  ['searchDoctors', only('hasMore', { items: only('', { doctorData: doctor }) }), { location: 'bg' }],
  ['vemoraDoctorsData', only('count', { doctors: doctor })],
  ['findDoctor/PAPAS', doctor],
  ['allProtocols', listOf(parts(multilingualEntry))],
  [
    'installedProtocols',
    only('_id protocolKey doctorId isHospital clientItems serverItems patientClientItems patientServerItems', {
      meta: only('name key icon canRemove templates layout css preloads minVersion locals components'),
    }),
  ],
  ['getPatientVoucher', only('', { voucher })],
  ['subscriptions', only('', { subscriptions: subscription, paymentMethod: only('card_brand last4 expires_on') })],
  [
    '/user-data',
    only(
      `id dates sendNotifications language version requiresUpdate appInfo connectToMD medicineHtmlsBasePath
       labPanelsVersion conditionInfoVersion user userPublicKey loginInfo termsAccepted isNewUser`.replace(/\s+/g, ' '),
      { customData },
    ),
  ],
])('%s', async (path, expected, payload) => {
  // `findDoctor/PAPAS` becomes `/api/v1/findDoctor/PAPAS`, while `/user-data` stays as it is.
  const url = path.startsWith('/') ? path : `/api/v1/${path}`;
  const reply = await service.inject({ method: payload ? 'POST' : 'GET', url, headers, payload });
  expect(reply.statusCode).toBe(200);
  // A shape returns undefined for a reply that fits. Anything else that it returns appears in the
  // failure message.
  expect(expected(reply.json(), path)).toBeUndefined();
});
