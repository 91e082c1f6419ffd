import type { FastifyRequest } from 'fastify';

const COOKIE = 'timeZone';

/** Script that stores the browser's time zone in a cookie, only once because `Intl` is slow on old phones. */
export const tellTimeZone =
  `if (self.document && !document.cookie.includes('${COOKIE}=')) ` +
  `document.cookie = '${COOKIE}=' + Intl.DateTimeFormat().resolvedOptions().timeZone + ';path=/';`;

/** Returns the time zone of the browser, or `undefined` as long as it isn't known. */
export function timeZoneOf({ cookies }: FastifyRequest): string | undefined {
  try {
    return new Intl.DateTimeFormat('en', { timeZone: cookies[COOKIE] || 'none' }).resolvedOptions().timeZone;
  } catch {
    return;
  }
}
