import { shallowReactive, toRaw } from 'vue';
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
  /** none when its own has failed */
  component?: ThreadComponent;
  /** stand below it, such as the conclusion that came with a message */
  additions: ThreadComponent[];
  /** Nothing but words: another such message can take over its elements. */
  isPlain: boolean;
}

/** What can't be drawn of a card, also when it comes into sight again. */
const failed = shallowReactive(new WeakMap<PreparedMessage, ThreadComponent[]>());

/** It can't be drawn. Where that was an edition's card, ours stands in its place. */
export function leaveOut(card: PreparedMessage, component: ThreadComponent): void {
  failed.set(card, [...(failed.get(card) ?? []), component]);
}

/** The server names some cards by an id, and an edition may have its own for them. */
export function partsOf(watched: PreparedMessage, extensions: ThreadExtension[]): CardParts {
  // A message of another kind makes a new card.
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
