import { shallowReactive, toRaw } from 'vue';
import { askScript } from '../../toolkit';
import type { PreparedMessage } from '../model/prepared-message';
import type { CardKind, ThreadComponent, ThreadExtension } from '../model/thread-part';
import EditionCard from './EditionCard.vue';
import { editionTemplate, templateIdOf, vemoraThread } from './edition-template';
import MessageBubble from './MessageBubble.vue';
import SystemNote from './SystemNote.vue';

/** Fallback for messages that no feature draws: a notice or a text bubble. */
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

/** Cache of the card kinds for each list of extensions. Every card that scrolls into view needs them. */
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

/** Components that draw one card. */
export interface CardParts {
  /** Component for the card itself: a clinic's template, or the application's own component. Undefined if neither of
   *  them could draw the card without an error. */
  component?: ThreadComponent;
  /** Components below the card, such as a diagnosis that came with the message. */
  additions: ThreadComponent[];
  /** True if the card is a bubble with text only. Another such card can reuse its DOM elements. */
  isPlain: boolean;
}

/** Components that threw an error while they drew a card. They aren't tried again when the card scrolls back into
 *  view. */
const failed = shallowReactive(new WeakMap<PreparedMessage, ThreadComponent[]>());

/** Stops using `component` for `card`, because it has thrown an error there. If it draws a clinic's template, the
 *  application's own card replaces it. */
export function leaveOut(card: PreparedMessage, component: ThreadComponent): void {
  failed.set(card, [...(failed.get(card) ?? []), component]);
}

/** Returns the components for a card. A clinic's template has priority over the application's own component. */
export function partsOf(watched: PreparedMessage, extensions: ThreadExtension[]): CardParts {
  // Vue doesn't need to track the fields that are read here. When a message changes, a new object replaces `card`, and
  // this function is called again for that object.
  const card = toRaw(watched);
  const kinds = kindsIn(extensions);
  const isSound = (component: ThreadComponent) => !failed.get(card)?.includes(component);
  const component = [editionCardOf(card), componentOf(card, kinds.cards)].find((one) => one && isSound(one));
  const additions = kinds.additions.filter(({ fits }) => fits?.(card)).map((kind) => kind.component);
  return {
    component,
    additions: additions.filter(isSound),
    isPlain: component === MessageBubble && !card.images?.length && !additions.length,
  };
}

function editionCardOf(card: PreparedMessage): ThreadComponent | undefined {
  const custom = askScript(() => vemoraThread.getCustomTemplate(card));
  return custom && editionTemplate(custom) !== undefined ? EditionCard : undefined;
}

function componentOf(card: PreparedMessage, kinds: CardKind[]): ThreadComponent {
  const template = templateIdOf(card);
  const named = template && kinds.find(({ templates }) => templates?.includes(template));
  return (named || kinds.find(({ fits }) => fits?.(card))!).component;
}
