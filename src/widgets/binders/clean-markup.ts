import DOMPurify from 'dompurify';
import { findSiteRoot } from '../../shell/site/site-root';
import { stored } from '../../shell/storage/keys';
import { parseAddress } from '../../toolkit/parse-address';

const cleaner = DOMPurify();

const RULES = {
  USE_PROFILES: { html: true },
  // They would send what the reader types elsewhere, or lay themselves over the page.
  FORBID_TAGS: ['form', 'input', 'button', 'select', 'textarea', 'style', 'dialog'],
  // The page's own styles go by class and id: with those of a layer, a text would be one.
  FORBID_ATTR: ['style', 'class', 'id', 'name', 'popover', 'srcset'],
};

const LOADED = ['src', 'poster', 'background'];

/** Whoever wrote the markup would learn who reads it, and when. */
cleaner.addHook('afterSanitizeAttributes', (element) => {
  for (const name of LOADED) if (isForeign(element.getAttribute(name))) element.removeAttribute(name);
});

export function isForeign(address: string | null): boolean {
  if (!address || /^\s*(data|blob):/i.test(address)) return false;
  const origin = parseAddress(address, location.href)?.origin;
  return origin !== location.origin && origin !== new URL(siteRoot()).origin;
}

/** The phone's pages lie on the phone, and the service's pictures at the service. */
const siteRoot = () => findSiteRoot(stored.vemoraUrl.read(), location);

/** Address of the first picture in markup, which may have been written for the pages of the service's own site. */
export function pictureIn(markup: string): string | undefined {
  const clean = new DOMParser().parseFromString(cleanMarkup(markup), 'text/html');
  const address = clean.querySelector('img')?.getAttribute('src');
  return address ? parseAddress(address, siteRoot())?.href : undefined;
}

/** Markup from the server or from a text, without anything that runs, covers the page or asks foreign hosts. */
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

/** Only words of it, in their paragraphs and lists, with links. */
export const cleanWords = (markup: string): string =>
  cleaner.sanitize(markup, { ALLOWED_TAGS: WORDS, ALLOWED_ATTR: ['href'] });
