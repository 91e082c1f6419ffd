import { toRaw } from 'vue';
import { askScript } from '../../toolkit';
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

/** What draws a card. */
export interface CardParts {
  component: ThreadComponent;
  /** stand below it, such as the conclusion that came with a message */
  additions: ThreadComponent[];
  /** Nothing but words: another such message can take over its elements. */
  isPlain: boolean;
}

/** The server names some cards by an id, and an edition may have its own for them. */
export function partsOf(watched: PreparedMessage, extensions: ThreadExtension[]): CardParts {
  // A message of another kind makes a new card.
  const card = toRaw(watched);
  const kinds = kindsIn(extensions);
  const component = componentOf(card, kinds.cards);
  const additions = kinds.additions.filter(({ fits }) => fits?.(card)).map((kind) => kind.component);
  return {
    component,
    additions,
    isPlain: component === MessageBubble && !card.images?.length && !additions.length,
  };
}

function componentOf(card: PreparedMessage, kinds: CardKind[]): ThreadComponent {
  const custom = askScript(() => vemoraThread.getCustomTemplate(card));
  if (custom && editionTemplate(custom) !== undefined) return EditionCard;
  const template = templateIdOf(card);
  const named = template && kinds.find(({ templates }) => templates?.includes(template));
  return (named || kinds.find(({ fits }) => fits?.(card))!).component;
}
