import type { PreparedMessage } from '../model/prepared-message';
import type { CardKind, ThreadComponent, ThreadExtension } from '../model/thread-part';
import EditionCard from './EditionCard.vue';
import { editionTemplate } from './edition-template';
import MessageBubble from './MessageBubble.vue';
import SystemNote from './SystemNote.vue';

/** What is left when no feature knows the message. */
const PLAIN: CardKind[] = [
  {
    fits: ({ isSystemMessageCard, uiMessageType }) => Boolean(uiMessageType || isSystemMessageCard),
    component: SystemNote,
  },
  { fits: () => true, component: MessageBubble },
];

/** The component that draws a card. The server and editions name some by an id. */
export function componentOf(card: PreparedMessage, extensions: ThreadExtension[]): ThreadComponent {
  const kinds = extensions.flatMap(({ cards = [] }) => cards).filter(({ isAddition }) => !isAddition);
  const template = card.messageTemplateId ?? card.originalMessage.customMessageData?.messageTemplateId;
  if (template) {
    const named = kinds.find(({ templates }) => templates?.includes(template));
    if (named) return named.component;
    if (editionTemplate(template)) return EditionCard;
  }
  return [...kinds, ...PLAIN].find(({ fits }) => fits?.(card))!.component;
}

/** What stands below a message, such as the conclusion that came with it. */
export const additionsOf = (card: PreparedMessage, extensions: ThreadExtension[]): ThreadComponent[] =>
  extensions
    .flatMap(({ cards = [] }) => cards)
    .filter(({ fits, isAddition }) => isAddition && fits?.(card))
    .map(({ component }) => component);
