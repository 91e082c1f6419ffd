export interface TextPart {
  text: string;
  isLink?: boolean;
}

const ADDRESS = /(?:https?:\/\/|www\.)[a-z\d-]+\.[^\s,;()[\]{}<>]{2,}/gi;
const BREAKS = /<(?:br|\/p|\/div|\/li|\/h\d)\b[^<>]*>/gi;

/** What a reader sees of a text with markup. Nothing in it runs or loads. */
export const withoutMarkup = (markup: string): string =>
  new DOMParser().parseFromString(markup.replace(BREAKS, '$&\n'), 'text/html').body.textContent.trim();

/** Makes a text from outside ready to be shown. Whatever it holds is shown as text, never read as markup. */
export class MessageTextFormatter {
  #parts: TextPart[];

  constructor(text: string) {
    this.#parts = [{ text }];
  }

  /** Takes it for markup, of which only the words are left. */
  plainText(): this {
    this.#parts = [{ text: withoutMarkup(this.#parts.map(({ text }) => text).join('')) }];
    return this;
  }

  /** Web addresses can be pressed. What ends a sentence doesn't belong to one. */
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
