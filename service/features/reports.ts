import type { Feature } from '.';

interface ErrorReport {
  errorMessage?: string;
  userId?: string;
  page?: string;
}

const LONGEST = 500;

/** One line without what could open an account: tokens, keys and passwords are long or have a telling name. */
export const oneLine = (text: string): string =>
  text
    // Anybody may send a report, of any length.
    .slice(0, 10 * LONGEST)
    .replace(/\s+/g, ' ')
    .replace(/((?:pass|key|token|session)\w*["']?\s*[=:]\s*["']?)[^\s"'&,;}]+/gi, '$1…')
    .replace(/[\w+/=-]{32,}/g, '…')
    .slice(0, LONGEST);

/** What went wrong on a page, for whoever runs the service. */
export const reports: Feature = (app) => {
  app.post<{ Body: ErrorReport | undefined }>('/trackClientError', ({ body = {} }) => {
    const { page = '?', userId = '-', errorMessage = '' } = body;
    console.warn(`Error on page "${oneLine(page)}" of user ${oneLine(userId)}: ${oneLine(errorMessage)}`);
    return {};
  });
  app.post('/trackClientEvent', () => ({}));
};
