/*
 * Connects forms to conversations: it supplies the factory for a thread's service, and the rules
 * that pair messages with card components. Each rule lists templates, and two of them can also
 * recognise a message by its data.
 */
import type { PreparedMessage, ThreadExtension } from '../../../messages';
import ChatRequestCard from './ChatRequestCard.vue';
import CompletedFormCard from './CompletedFormCard.vue';
import { MedicalFormService } from './medical-form-service';
import RequestCard from './RequestCard.vue';

const formOf = ({ originalMessage }: PreparedMessage) => originalMessage.customMessageData;

export const medicalFormService: ThreadExtension = {
  create: (thread, services) => new MedicalFormService(thread, services),
  cards: [
    { templates: ['medical-form-request-card-chat'], component: ChatRequestCard },
    {
      templates: ['medical-form-completed-card'],
      // Recognises completed forms by their data too, because a clinic's form can have a template of its own.
      fits: (card) => Boolean(formOf(card)?.medicalFormData),
      component: CompletedFormCard,
    },
    {
      templates: ['medical-form-request-card'],
      // The answers that `RequestedForms` sends carry a `medicalFormId` as well, so this test
      // alone doesn't tell a request from its answers.
      fits: (card) => Boolean(formOf(card)?.medicalFormId),
      component: RequestCard,
    },
  ],
};
