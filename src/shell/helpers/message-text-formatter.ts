export interface TextPart {
  text: string;
  isLink?: boolean;
}

const ADDRESS = /(?:https?:\/\/|www\.)[a-z\d-]+\.[^\s,;()[\]{}<>]{2,}/gi;
const BREAKS = /<(?:br|\/p|\/div|\/li|\/h\d)\b[^<>]*>/gi;

/** Returns the text of some markup without its tags. Scripts in the markup don't run, and its pictures aren't loaded.
 *  The text inside `<script>` and `<style>` elements in the body is not removed. */
export const withoutMarkup = (markup: string): string =>
  new DOMParser().parseFromString(markup.replace(BREAKS, '$&\n'), 'text/html').body.textContent.trim();

/** Prepares a text from outside for the page. The result consists of plain text and links, never of markup. */
export class MessageTextFormatter {
  #parts: TextPart[];

  constructor(text: string) {
    this.#parts = [{ text }];
  }

  /** Reads the text as markup, and keeps only the words. */
  plainText(): this {
    this.#parts = [{ text: withoutMarkup(this.#parts.map(({ text }) => text).join('')) }];
    return this;
  }

  /** Turns web addresses into links. Punctuation at the end of an address isn't part of it. */
  replaceLinks(): this {
    this.#parts = this.#parts.flatMap((part) => (part.isLink ? part : textWithLinks(part.text)));
    return this;
  }

  result(): TextPart[] {
    return this.#parts;
  }
}

function textWithLinks(text: string): TextPart[] {
  const parts: TextPart[] = [];
  let end = 0;
  for (const { 0: found, index } of text.matchAll(ADDRESS)) {
    const [address] = /^.*[^….:!?'"“”‘’«»]/.exec(found)!;
    parts.push({ text: text.slice(end, index) }, { text: address, isLink: true });
    end = index + address.length;
  }
  return [...parts, { text: text.slice(end) }].filter((part) => part.text);
}
