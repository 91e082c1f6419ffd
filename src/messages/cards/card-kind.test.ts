// @vitest-environment happy-dom
import { afterEach, expect, test } from 'vitest';
import type { PreparedMessage } from '../model/prepared-message';
import type { ThreadMessage } from '../model/thread-message';
import { partsOf } from './card-kind';
import EditionCard from './EditionCard.vue';
import { vemoraThread } from './edition-template';
import MessageBubble from './MessageBubble.vue';

/**
 * Shallow copy taken before the tests run. `afterEach` copies it back into the same object,
 * because `card-kind` holds a reference to that object and wouldn't notice a replacement.
 */
const own = { ...vemoraThread };
afterEach(() => {
  document.body.innerHTML = '';
  Object.assign(vemoraThread, own);
});

const Known = () => null;
/**
 * The only extension here claims a card by its template name `known-card` or, without a name, by a
 * `callId`. Anything else falls through to the plain kinds.
 */
const draw = (message: Partial<ThreadMessage>) =>
  partsOf({ originalMessage: message } as PreparedMessage, [
    {
      cards: [{ templates: ['known-card'], fits: ({ originalMessage }) => !!originalMessage.callId, component: Known }],
    },
  ]).component;
const named = (messageTemplateId: string) => ({ customMessageData: { messageTemplateId } });
const call = { callId: 'c', callRequestStart: true };

test.each<[string, string, Partial<ThreadMessage>, unknown]>([
  ['a card of ours', '', named('known-card'), Known],
  ['a card of ours that the edition draws in its own way', 'template', named('known-card'), EditionCard],
  ['a card that only the edition has', 'template', named('x'), EditionCard],
  ['a card that nobody has', '', named('x'), MessageBubble],
  ['a name that belongs to something else on the page', 'div', named('x'), MessageBubble],
  ['a name that can’t be one', '', named([] as unknown as string), MessageBubble],
  ['a call', '', call, Known],
  ['a call of an edition', 'template', call, EditionCard],
])('%s', (_case, element, message, component) => {
  // The two call rows have no template name, so their element gets the id
  // `callRequestStartMessage`. An empty `element` leaves the page without a template.
  const id = message.customMessageData?.messageTemplateId ?? 'callRequestStartMessage';
  if (element) document.body.innerHTML = `<${element} id="${id}"></${element}>`;
  expect(draw(message)).toBe(component);
});

test('the script of an edition chooses cards itself, among the templates of the page', () => {
  // The script's answer alone isn't enough: as long as no template with the id `mine` is on the
  // page, the bubble remains.
  vemoraThread.getCustomTemplate = () => 'mine';
  expect(draw({})).toBe(MessageBubble);
  document.body.innerHTML = '<template id="mine"></template>';
  expect(draw({})).toBe(EditionCard);
});
