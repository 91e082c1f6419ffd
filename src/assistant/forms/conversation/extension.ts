import type { PreparedMessage, ThreadExtension } from '../../../messages';
import ChatRequestCard from './ChatRequestCard.vue';
import CompletedFormCard from './CompletedFormCard.vue';
import { MedicalFormService } from './medical-form-service';
import RequestCard from './RequestCard.vue';

const formOf = ({ originalMessage }: PreparedMessage) => originalMessage.customMessageData;

/** Cards for forms. A message may name a card template that only a clinic's edition has. If this page doesn't have that
 *  template, `fits` chooses the card by the message's content. */
export const medicalFormService: ThreadExtension = {
  create: (thread, services) => new MedicalFormService(thread, services),
  cards: [
    { templates: ['medical-form-request-card-chat'], component: ChatRequestCard },
    {
      templates: ['medical-form-completed-card'],
      fits: (card) => Boolean(formOf(card)?.medicalFormData),
      component: CompletedFormCard,
    },
    {
      templates: ['medical-form-request-card'],
      fits: (card) => Boolean(formOf(card)?.medicalFormId),
      component: RequestCard,
    },
  ],
};
