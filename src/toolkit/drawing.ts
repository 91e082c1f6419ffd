import { createElementVNode, createTextVNode as createText, type VNode } from 'vue';

// Compiled templates import this module in place of "vue". `build/templates.ts` sets that up.
export * from 'vue';

/** Vue's patch flag for a text that can change. */
const CHANGES = 1;

/** Wraps a text in an element, because Vue can't update a text node that the browser's translation has replaced. */
export function createTextVNode(text = ' ', flag?: number): VNode {
  // White space between two elements isn't translated, so it needs no element.
  if (flag !== CHANGES && !text.trim()) return createText(text, flag);
  const element = createElementVNode('own-text', null, text, flag);
  // The added element gets no scope id: scoped styles are only for elements that the template names.
  element.scopeId = null;
  return element;
}
