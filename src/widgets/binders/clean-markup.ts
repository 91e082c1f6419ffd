import DOMPurify from 'dompurify';

const cleaner = DOMPurify();

/** They would send what the reader types elsewhere, or lay themselves over the page. */
const FORBIDDEN = {
  FORBID_TAGS: ['form', 'input', 'button', 'select', 'textarea', 'style', 'dialog'],
  FORBID_ATTR: ['style', 'popover'],
};

const LOADED = ['src', 'srcset', 'poster', 'background', 'href', 'xlink:href'];

/** Whoever wrote the markup would learn who reads it, and when. */
cleaner.addHook('afterSanitizeAttributes', (element) => {
  if (element.nodeName.toLowerCase() === 'a') return;
  for (const name of LOADED) if (isForeign(element.getAttribute(name))) element.removeAttribute(name);
});

function isForeign(value: string | null): boolean {
  if (!value) return false;
  // The first address of a "srcset" stands for all: they are of one picture.
  const address = value.trim().split(/\s/)[0]!;
  return !/^(#|data:|blob:)/i.test(address) && URL.parse(address, location.href)?.origin !== location.origin;
}

/** Markup from the server or from a text, without anything that runs, covers the page or asks foreign hosts. */
export const cleanMarkup = (markup: string): string => cleaner.sanitize(markup, FORBIDDEN);
