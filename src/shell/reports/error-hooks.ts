import type { Reports } from './reports';

interface Needs {
  reports: Pick<Reports, 'trackError'> & { lastPressed?: Element };
}

/** Reports what nobody caught, and remembers what the user pressed before. The browser writes it to its console as ever. */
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
  });
  const rememberPress = ({ target }: Event) => {
    services.reports.lastPressed = target instanceof Element ? target : undefined;
  };
  addEventListener('pointerdown', rememberPress, true);
}
