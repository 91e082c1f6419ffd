/*
 * Declares three conversation extensions, each with a factory that builds its part from the thread
 * and the services. Two of them also bring components for the conversation.
 */
import type { ThreadExtension } from '../model/thread-part';
import OverdueAnswer from './OverdueAnswer.vue';
import PaymentCard from './PaymentCard.vue';
import PrepaymentBanner from './PrepaymentBanner.vue';
import { ThreadPayments } from './thread-payments';
import { ThreadPrepayment } from './thread-prepayment';
import { ThreadSubscription } from './thread-subscription';

export const paymentService: ThreadExtension = {
  create: (thread, services) => new ThreadPayments(thread, services),
  cards: [
    {
      // preparePaymentMessage sets both flags. An answer to a doctor's request has neither, so
      // PaymentCard isn't used for it.
      fits: ({ isPaidService, isPaymentRequest }) => Boolean(isPaymentRequest || isPaidService),
      component: PaymentCard,
    },
  ],
};

export const prepaymentService: ThreadExtension = {
  create: (thread, services) => new ThreadPrepayment(thread, services),
  blocks: [
    { place: 'after', component: PrepaymentBanner },
    { place: 'after', component: OverdueAnswer },
  ],
};

export const subscriptionService: ThreadExtension = {
  create: (thread, services) => new ThreadSubscription(thread, services),
};
