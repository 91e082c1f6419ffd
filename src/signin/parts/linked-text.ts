import { type FunctionalComponent, h } from 'vue';
import { createTextVNode } from '../../toolkit/drawing';

/** Text in which some words are links. "press" passes the index of the pressed link. */
export const LinkedText: FunctionalComponent<{ text: string }, { press: (index: number) => void }> = (
  { text },
  { emit },
) =>
  // `split` returns groups of three parts: a plain text, the name of a tag, and the words inside that tag.
  text.split(/<(a|span)\b[^>]*>(.*?)<\/\1>/).map((part, index) => {
    if (index % 3 === 0) return createTextVNode(part);
    if (index % 3 === 1) return null;
    const press = (event: Event) => {
      event.preventDefault();
      emit('press', (index - 2) / 3);
    };
    // A link and not a button, because only a link can break across two lines.
    return h('a', { href: '', class: 'link', onClick: press }, part);
  });
LinkedText.props = ['text'];
LinkedText.emits = ['press'];
