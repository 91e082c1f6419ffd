import { type FunctionalComponent, h } from 'vue';
import { createTextVNode } from '../../toolkit/drawing';

/** A sentence of the text table whose marked words can be pressed, each by its place among them. */
export const LinkedText: FunctionalComponent<{ text: string }, { press: (index: number) => void }> = (
  { text },
  { emit },
) =>
  // Text, tag, words in it, text …
  text.split(/<(a|span)\b[^>]*>(.*?)<\/\1>/).map((part, index) => {
    if (index % 3 === 0) return createTextVNode(part);
    if (index % 3 === 1) return null;
    const press = (event: Event) => {
      event.preventDefault();
      emit('press', (index - 2) / 3);
    };
    // Unlike a button it breaks with its line.
    return h('a', { href: '', class: 'link', onClick: press }, part);
  });
LinkedText.props = ['text'];
LinkedText.emits = ['press'];
