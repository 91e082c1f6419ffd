interface TextPart {
  text: string;
  isLink?: boolean;
}

const ADDRESS = /(?:https?:\/\/|www\.)[a-z\d-]+\.[^\s,;()[\]{}<>]{2,}/gi;

/** A text in parts, so that the web addresses in it can be pressed. What ends a sentence doesn't belong to an address. */
export function textWithLinks(text: string): TextPart[] {
  const parts: TextPart[] = [];
  let end = 0;
  for (const { 0: found, index } of text.matchAll(ADDRESS)) {
    const address = found.replace(/[.:!?'"]+$/, '');
    parts.push({ text: text.slice(end, index) }, { text: address, isLink: true });
    end = index + address.length;
  }
  return [...parts, { text: text.slice(end) }].filter((part) => part.text);
}

const BREAKS = /<(?:br|\/p|\/div|\/li|\/h\d)\b[^>]*>/gi;

/** What a reader sees of a text with markup. Nothing in it runs or loads. */
export const withoutMarkup = (markup: string): string =>
  new DOMParser().parseFromString(markup.replace(BREAKS, '$&\n'), 'text/html').body.textContent.trim();
