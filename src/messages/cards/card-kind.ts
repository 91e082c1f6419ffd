import type { PreparedMessage } from '../model/prepared-message';
import type { CardKind, ThreadComponent, ThreadExtension } from '../model/thread-part';
import EditionCard from './EditionCard.vue';
import { editionTemplate, templateIdOf, vemoraThread } from './edition-template';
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

/** The component that draws a card. The server names some by an id, and an edition may have its own for them. */
export function componentOf(card: PreparedMessage, extensions: ThreadExtension[]): ThreadComponent {
  const custom = vemoraThread.getCustomTemplate(card);
  if (custom && editionTemplate(custom) !== undefined) return EditionCard;
  const kinds = extensions.flatMap(({ cards = [] }) => cards).filter(({ isAddition }) => !isAddition);
  const template = templateIdOf(card);
  const named = template && kinds.find(({ templates }) => templates?.includes(template));
  if (named) return named.component;
  return [...kinds, ...PLAIN].find(({ fits }) => fits?.(card))!.component;
}

/** What stands below a message, such as the conclusion that came with it. */
export const additionsOf = (card: PreparedMessage, extensions: ThreadExtension[]): ThreadComponent[] =>
  extensions
    .flatMap(({ cards = [] }) => cards)
    .filter(({ fits, isAddition }) => isAddition && fits?.(card))
    .map(({ component }) => component);
