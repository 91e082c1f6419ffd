import DOMPurify from 'dompurify';
import { findSiteRoot } from '../../shell/site/site-root';
import { stored } from '../../shell/storage/keys';
import { parseAddress } from '../../toolkit/parse-address';

const cleaner = DOMPurify();

const RULES = {
  USE_PROFILES: { html: true },
  // Forms are removed, because they could send the reader's entries to somebody else. Styles and dialogs are removed,
  // because they could cover the page.
  FORBID_TAGS: ['form', 'input', 'button', 'select', 'textarea', 'style', 'dialog'],
  // Classes and ids are removed, because the page's own styles would apply to them and could turn a text into a layer
  // over the page.
  FORBID_ATTR: ['style', 'class', 'id', 'name', 'popover', 'srcset'],
};

const LOADED = ['src', 'poster', 'background'];

/** Removes the addresses of pictures and media on foreign hosts. Loading them would tell the author of the markup who
 *  reads the text, and when. */
cleaner.addHook('afterSanitizeAttributes', (element) => {
  for (const name of LOADED) if (isForeign(element.getAttribute(name))) element.removeAttribute(name);
});

export function isForeign(address: string | null): boolean {
  if (!address || /^\s*(data|blob):/i.test(address)) return false;
  const origin = parseAddress(address, location.href)?.origin;
  return origin !== location.origin && origin !== new URL(siteRoot()).origin;
}

/** Returns the root address of the service's site. It can't always be taken from the page's own address, because pages
 *  of the phone's application are local files. */
const siteRoot = () => findSiteRoot(stored.vemoraUrl.read(), location);

/** Returns the address of the first picture in markup. Relative addresses are resolved against the service's site. */
export function pictureIn(markup: string): string | undefined {
  const clean = new DOMParser().parseFromString(cleanMarkup(markup), 'text/html');
  const address = clean.querySelector('img')?.getAttribute('src');
  return address ? parseAddress(address, siteRoot())?.href : undefined;
}

/** Sanitises HTML: removes scripts, forms, elements that could cover the page, and addresses on foreign hosts that the
 *  browser would load. */
export const cleanMarkup = (markup: string): string => cleaner.sanitize(markup, RULES);

const WORDS = [
  'p',
  'br',
  'ul',
  'ol',
  'li',
  'b',
  'strong',
  'i',
  'em',
  'u',
  'sub',
  'sup',
  'a',
  'h3',
  'h4',
  'span',
  'div',
];

/** Sanitises HTML: keeps only text, links and simple formatting such as lists. */
export const cleanWords = (markup: string): string =>
  cleaner.sanitize(markup, { ALLOWED_TAGS: WORDS, ALLOWED_ATTR: ['href'] });
