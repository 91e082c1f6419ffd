import { createElementVNode, createTextVNode as createText, type VNode } from 'vue';

// What compiled templates draw with, in place of "vue" itself: `build/templates.ts`.
export * from 'vue';

/** How Vue marks a text that can change. */
const CHANGES = 1;

/** A text beside other content gets an element of its own. Browsers that translate a page take its text nodes out, and Vue
 *  would go on changing those; of an element it writes the content anew. */
export function createTextVNode(text = ' ', flag?: number): VNode {
  // Nobody translates the blank between two elements.
  if (flag !== CHANGES && !text.trim()) return createText(text, flag);
  const element = createElementVNode('own-text', null, text, flag);
  // The component's styles are for what its template names.
  element.scopeId = null;
  return element;
}
