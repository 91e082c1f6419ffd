/*
 * Connects the assistant to conversations: `create` makes a service for the given thread, and
 * `cards` match a message's content with the component that shows it.
 */
import type { ThreadExtension } from '../../messages';
import AssistantCard from './AssistantCard.vue';
import { hasBubbles } from './assistant-card';
import { AssistantService } from './assistant-service';
import SummaryCard from './SummaryCard.vue';

export const assistantService: ThreadExtension = {
  create: (thread, services) => new AssistantService(thread, services),
  cards: [
    { fits: ({ botData }) => Boolean(botData), component: SummaryCard },
    { fits: hasBubbles, component: AssistantCard },
  ],
};
