import type { Feature } from '.';

interface ErrorReport {
  errorMessage?: string;
  userId?: string;
  page?: string;
}

const LONGEST = 500;

/** Returns a text as one line without secrets. Tokens, keys and passwords are recognised by their length or their
 *  name. */
const oneLine = (text: string): string =>
  text
    // Shortened first, because anybody can send a report of any length.
    .slice(0, 10 * LONGEST)
    .replace(/\s+/g, ' ')
    .replace(/((?:pass|key|token|session)\w*["']?\s*[=:]\s*["']?)[^\s"'&,;}]+/gi, '$1…')
    .replace(/[\w+/=-]{32,}/g, '…')
    .slice(0, LONGEST);

/** Routes that receive error reports of pages and print them to the console. */
export const reports: Feature = (app) => {
  app.post<{ Body: ErrorReport | undefined }>('/trackClientError', ({ body = {} }) => {
    const { page = '?', userId = '-', errorMessage = '' } = body;
    console.warn(`Error on page "${oneLine(page)}" of user ${oneLine(userId)}: ${oneLine(errorMessage)}`);
    return {};
  });
  app.post('/trackClientEvent', () => ({}));
};
