import { toRaw } from 'vue';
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

interface Kinds {
  cards: CardKind[];
  additions: CardKind[];
}

/** Asked for each card that comes into sight. */
const kindsOf = new WeakMap<ThreadExtension[], Kinds>();

function kindsIn(extensions: ThreadExtension[]): Kinds {
  const known = kindsOf.get(extensions);
  if (known) return known;
  const all = extensions.flatMap(({ cards = [] }) => cards);
  const kinds = {
    cards: [...all.filter(({ isAddition }) => !isAddition), ...PLAIN],
    additions: all.filter(({ isAddition }) => isAddition),
  };
  kindsOf.set(extensions, kinds);
  return kinds;
}

/** The component that draws a card. The server names some by an id, and an edition may have its own for them. */
export function componentOf(watched: PreparedMessage, extensions: ThreadExtension[]): ThreadComponent {
  // A message of another kind makes a new card.
  const card = toRaw(watched);
  const custom = vemoraThread.getCustomTemplate(card);
  if (custom && editionTemplate(custom) !== undefined) return EditionCard;
  const { cards } = kindsIn(extensions);
  const template = templateIdOf(card);
  const named = template && cards.find(({ templates }) => templates?.includes(template));
  return (named || cards.find(({ fits }) => fits?.(card))!).component;
}

/** What stands below a message, such as the conclusion that came with it. */
export const additionsOf = (card: PreparedMessage, extensions: ThreadExtension[]): ThreadComponent[] =>
  kindsIn(extensions)
    .additions.filter(({ fits }) => fits?.(toRaw(card)))
    .map(({ component }) => component);

/** Nothing but words: another such message can take over its elements. */
export const isPlain = (card: PreparedMessage, extensions: ThreadExtension[]): boolean =>
  !card.images?.length && componentOf(card, extensions) === MessageBubble && !additionsOf(card, extensions).length;
