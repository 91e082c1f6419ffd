import type { Dialogs } from '../dialogs/dialogs';
import { MissingFileError } from '../helpers/missing-file';
import type { Reports } from './reports';

interface Needs {
  reports: Pick<Reports, 'trackError'> & { lastPressed?: Element };
  /** Undefined on the sign-in page, which tells the user about missing files in its own way. */
  dialogs?: Pick<Dialogs, 'showMessage'>;
}

/** Reports uncaught errors, and remembers which element was pressed last. If a file of the application is missing, the
 *  user also sees a message. */
export function installErrorHooks(services: Needs): void {
  addEventListener('error', ({ message, filename, lineno, colno, error }) => {
    // Not an error: the browser only updates some sizes one frame later. Chromium 106 reports this each time a long
    // section is opened.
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
    // Some libraries reject without a reason. There is then nothing to report.
    if (reason) services.reports.trackError(`Message: ${reason} - Error stack: ${reason.stack ?? ''}`);
    // Tells the user that a file of the application is missing. Otherwise the button that needs this file would seem to
    // do nothing.
    if (reason instanceof MissingFileError) void services.dialogs?.showMessage(reason);
  });
  const rememberPress = ({ target }: Event) => {
    services.reports.lastPressed = target instanceof Element ? target : undefined;
  };
  addEventListener('pointerdown', rememberPress, true);
}
