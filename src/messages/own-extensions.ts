import type { LoadExtension, ThreadPartName } from './thread-extensions';

const cardsAndBanners = () => import('./conversation/cards-and-banners');
const paying = () => import('./paying');

/** What the messages themselves bring to every conversation. Other features add theirs in their own `register.ts`. */
export const ownExtensions: [ThreadPartName, LoadExtension][] = [
  ['threadAttachImage', async () => (await import('./attachments/extension')).attachmentsExtension],
  ['conclusions', async () => (await import('./diagnosis/conclusion-cards')).conclusions],
  ['voiceMessages', async () => (await import('./audio/extension')).voiceMessages],
  ['ratingService', async () => (await cardsAndBanners()).ratings],
  ['rejectPaymentFeedback', async () => (await cardsAndBanners()).rejectFeedback],
  ['awayModeService', async () => (await cardsAndBanners()).awayMode],
  ['paymentService', async () => (await paying()).payments],
  ['prepaymentService', async () => (await paying()).prepayment],
  ['subscriptionService', async () => (await paying()).subscription],
  ['appointmentService', async () => (await import('./appointments')).appointmentExtension],
  ['subViews', async () => (await cardsAndBanners()).subViews],
  ['waitingRoomService', async () => (await import('./waiting-room/extension')).waitingRoomExtension],
  ['campaigns', async () => (await cardsAndBanners()).campaigns],
  ['videoRequests', async () => (await cardsAndBanners()).videoRequests],
  ['prescriptions', async () => (await cardsAndBanners()).prescriptionActions],
  ['patientReferralService', async () => (await import('./referrals/referral-cards')).referrals],
  ['customRequests', async () => (await cardsAndBanners()).customRequests],
  ['groupChats', async () => (await import('./groups/extension')).groupsExtension],
  ['coordinators', async () => (await cardsAndBanners()).coordinators],
  ['ownCases', async () => (await cardsAndBanners()).ownCases],
  ['apps', async () => (await cardsAndBanners()).apps],
  ['paidNotices', async () => (await cardsAndBanners()).paidNotices],
];
