/** What the messages themselves bring to every conversation, each by the name of its part. Other features add theirs in
 *  their own `register.ts`. */
export { appointmentExtension as appointmentService } from './appointments';
export { attachmentsExtension as threadAttachImage } from './attachments/extension';
export { voiceMessages } from './audio/extension';
export {
  apps,
  awayMode as awayModeService,
  campaigns,
  coordinators,
  customRequests,
  ownCases,
  paidNotices,
  prescriptionActions as prescriptions,
  ratings as ratingService,
  rejectFeedback as rejectPaymentFeedback,
  videoRequests,
} from './conversation/cards-and-banners';
export { conclusions } from './diagnosis/conclusion-cards';
export { groupsExtension as groupChats } from './groups/extension';
export {
  payments as paymentService,
  prepayment as prepaymentService,
  subscription as subscriptionService,
} from './paying';
export { referrals as patientReferralService } from './referrals/referral-cards';
export { waitingRoomExtension as waitingRoomService } from './waiting-room/extension';
