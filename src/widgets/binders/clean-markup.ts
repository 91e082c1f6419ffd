import DOMPurify from 'dompurify';

/** Markup from the server or from a text, without anything that runs. */
export const cleanMarkup = (markup: string): string => DOMPurify.sanitize(markup);
