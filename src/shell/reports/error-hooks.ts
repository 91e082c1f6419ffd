import type { Dialogs } from '../dialogs/dialogs';
import { MissingFileError } from '../helpers/missing-file';
import type { Reports } from './reports';

interface Needs {
  reports: Pick<Reports, 'trackError'> & { lastPressed?: Element };
  /** The sign-in page has its own way to tell what didn't arrive. */
  dialogs?: Pick<Dialogs, 'showMessage'>;
}

/** Reports what nobody caught, and remembers what the user pressed before. The browser writes it to its console as ever. Of a
 *  part of the page that didn't arrive the user reads as well. */
export function installErrorHooks(services: Needs): void {
  addEventListener('error', ({ message, filename, lineno, colno, error }) => {
    // Some sizes came a frame later, which is no fault. Chromium 106 says so at each visit of a long section.
    if (/^ResizeObserver loop/.test(message)) return;
    const parts = [
      `Message: ${message}`,
      `URL: ${filename || 'N/A'}`,
      `Line: ${lineno}`,
      `Column: ${colno}`,
      `Error stack: ${error?.stack ?? ''}`,
    ];
    services.reports.trackError(parts.join(' - '));
  });
  addEventListener('unhandledrejection', ({ reason }) => {
    // Outside libraries reject without one.
    if (reason) services.reports.trackError(`Message: ${reason} - Error stack: ${reason.stack ?? ''}`);
    // The press that needed the file would do nothing, without a word.
    if (reason instanceof MissingFileError) void services.dialogs?.showMessage(reason);
  });
  const rememberPress = ({ target }: Event) => {
    services.reports.lastPressed = target instanceof Element ? target : undefined;
  };
  addEventListener('pointerdown', rememberPress, true);
}
