import type { FastifyRequest } from 'fastify';

const COOKIE = 'timeZone';

/** The first page of a visit tells where its browser is: an old phone takes a while to say so. Beside the application stand pages
 *  that nobody has signed in to. */
export const tellTimeZone =
  `if (self.document && !document.cookie.includes('${COOKIE}=')) ` +
  `document.cookie = '${COOKIE}=' + Intl.DateTimeFormat().resolvedOptions().timeZone + ';path=/';`;

/** Nothing before the browser has told it. */
export function timeZoneOf({ cookies }: FastifyRequest): string | undefined {
  try {
    return new Intl.DateTimeFormat('en', { timeZone: cookies[COOKIE] || 'none' }).resolvedOptions().timeZone;
  } catch {
    return;
  }
}
