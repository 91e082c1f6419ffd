import type { LoadExtension, ThreadPartName } from './thread-extensions';

const services = () => import('./conversation/services');
const paying = () => import('./paying');

/** What the messages themselves bring to every conversation. Other features add theirs in their own `register.ts`. */
export const ownExtensions: [ThreadPartName, LoadExtension][] = [
  ['threadAttachImage', async () => (await import('./attachments/extension')).attachmentsExtension],
  ['conclusions', async () => (await import('./diagnosis/conclusion-cards')).conclusions],
  ['voiceMessages', async () => (await import('./audio/extension')).voiceMessages],
  ['ratingService', async () => (await services()).ratings],
  ['rejectPaymentFeedback', async () => (await services()).rejectFeedback],
  ['awayModeService', async () => (await services()).awayMode],
  ['paymentService', async () => (await paying()).payments],
  ['prepaymentService', async () => (await paying()).prepayment],
  ['subscriptionService', async () => (await paying()).subscription],
  ['appointmentService', async () => (await import('./appointments')).appointmentExtension],
  ['subViews', async () => (await services()).subViews],
  ['waitingRoomService', async () => (await import('./waiting-room/extension')).waitingRoomExtension],
  ['campaigns', async () => (await services()).campaigns],
  ['videoRequests', async () => (await services()).videoRequests],
  ['prescriptions', async () => (await services()).prescriptionActions],
  ['patientReferralService', async () => (await import('./referrals/referral-cards')).referrals],
  ['customRequests', async () => (await services()).customRequests],
  ['groupChats', async () => (await import('./groups/extension')).groupsExtension],
  ['coordinators', async () => (await services()).coordinators],
  ['ownCases', async () => (await services()).ownCases],
  ['apps', async () => (await services()).apps],
  ['paidNotices', async () => (await services()).paidNotices],
];
