import DOMPurify from 'dompurify';

/** Markup from the server or from a text, without anything that runs. */
export const cleanMarkup = (markup: string): string => DOMPurify.sanitize(markup);

/** Whether data may fill this attribute: an address that runs a script may not. */
export const isSafeAttribute = (element: string, name: string, value: string): boolean =>
  DOMPurify.isValidAttribute(element, name, value);
