/*
 * Connects the e-mail offer to conversations: `create` makes a service for a thread, and the card
 * goes into the 'after' place.
 */
import type { ThreadExtension } from '../../../messages';
import SuggestNotifyCard from './SuggestNotifyCard.vue';
import { SuggestNotifyService } from './suggest-notify-service';

export const suggestNotify: ThreadExtension = {
  create: (thread, services) => new SuggestNotifyService(thread, services),
  blocks: [{ place: 'after', component: SuggestNotifyCard }],
};
