/*
 * Ties the cards, banners and dialogs of a conversation to the parts that drive them. In each
 * extension, `create` builds the part for a thread, `cards` pairs messages with the component that
 * draws them, and `blocks` puts a component at a named place. A card is matched by its template id
 * or by a `fits` test. Ids such as `video-request-message-tpl` are set by the parts themselves, so
 * a change of the string here needs the same change there.
 */
import type { ThreadExtension } from '../model/thread-part';
import InstalledAppsCard from './apps/InstalledAppsCard.vue';
import { InstalledApps } from './apps/installed-apps';
import AwayNotice from './away/AwayNotice.vue';
import { AwayModeService } from './away/away-mode-service';
import CampaignCard from './campaign/CampaignCard.vue';
import { prepareCampaign } from './campaign/campaign';
import { PrescriptionActions } from './card-actions/prescription-actions';
import CoordinatorCard from './coordinator/CoordinatorCard.vue';
import { Coordinators } from './coordinator/coordinators';
import CustomRequestBanner from './custom-request/CustomRequestBanner.vue';
import { CustomRequests } from './custom-request/custom-requests';
import CaseSentCard from './own-case/CaseSentCard.vue';
import CaseTakenCard from './own-case/CaseTakenCard.vue';
import { OwnCases } from './own-case/own-cases';
import PaidCard from './paid/PaidCard.vue';
import RatingCard from './rating/RatingCard.vue';
import { RatingService } from './rating/rating-service';
import StoreQuestion from './rating/StoreQuestion.vue';
import RejectFeedbackQuestion from './reject-feedback/RejectFeedbackQuestion.vue';
import { RejectPaymentFeedbackDialog } from './reject-feedback/reject-payment-feedback-dialog';
import VideoRequestCard from './video-request/VideoRequestCard.vue';
import { VideoRequests } from './video-request/video-requests';

/**
 * `StoreQuestion` belongs to the same part as the stars, because `submitRating` opens it after a
 * high rating in the native app.
 */
export const ratingService: ThreadExtension = {
  create: (thread, services) => new RatingService(thread, services),
  cards: [
    {
      isAddition: true,
      // `allowSetRating` is set in the part's `onCard`, so the test relies on that having run. An
      // unrated conclusion from 15 days ago gets no stars, while a rated one of the same age still
      // shows its rating.
      fits: ({ allowSetRating, originalMessage: { conclusion, rated } }) =>
        Boolean(conclusion && (rated || allowSetRating)),
      component: RatingCard,
    },
  ],
  blocks: [{ place: 'windows', component: StoreQuestion }],
};

/**
 * Has no card of its own: the question opens through `onPaymentFeedback` or `showAfterReject`,
 * both of which take the card of a payment request.
 */
export const rejectPaymentFeedback: ThreadExtension = {
  create: (thread, services) => new RejectPaymentFeedbackDialog(thread, services),
  blocks: [{ place: 'windows', component: RejectFeedbackQuestion }],
};

export const awayModeService: ThreadExtension = {
  create: (thread, services) => new AwayModeService(thread, services),
  blocks: [{ place: 'after', component: AwayNotice }],
};

export const campaigns: ThreadExtension = {
  // A plain object is enough as the part, because `prepareCampaign` needs neither the thread nor
  // the services from here.
  create: () => ({ onCard: prepareCampaign }),
  cards: [{ fits: ({ campaignMessages }) => Boolean(campaignMessages), component: CampaignCard }],
};

export const videoRequests: ThreadExtension = {
  create: (thread, services) => new VideoRequests(thread, services),
  cards: [{ templates: ['video-request-message-tpl'], component: VideoRequestCard }],
};

export const prescriptions: ThreadExtension = { create: (thread) => new PrescriptionActions(thread) };

/**
 * The part needs the services because the user's custom data decides, together with the doctor's
 * location, whether prescriptions can be sent to a pharmacy.
 */
export const customRequests: ThreadExtension = {
  create: (thread, services) => new CustomRequests(thread, services),
  blocks: [{ place: 'before', component: CustomRequestBanner }],
};

export const coordinators: ThreadExtension = {
  create: (thread) => new Coordinators(thread),
  blocks: [{ place: 'before', component: CoordinatorCard }],
};

/**
 * The two ids come about differently: the local "sent" message carries its id from the start,
 * while `onCard` sets the "taken" id on messages with `requestTaken`.
 */
export const ownCases: ThreadExtension = {
  create: (thread) => new OwnCases(thread),
  cards: [
    { templates: ['case-sent-message-tpl'], component: CaseSentCard },
    { templates: ['case-taken-message-tpl'], component: CaseTakenCard },
  ],
};

export const apps: ThreadExtension = {
  create: (thread, services) => new InstalledApps(thread, services),
  cards: [{ templates: ['app-install-message-template'], component: InstalledAppsCard }],
};

/**
 * Without `create` there is no part and no state: the template id alone selects the card.
 */
export const paidNotices: ThreadExtension = { cards: [{ templates: ['card-paid'], component: PaidCard }] };
