/** Runs in the page. Returns the errors on its console since the last call. They are noted here, because WebKit writes
 *  the console of automated windows nowhere. */
export function takeErrors(): string[] {
  // Firefox runs this in a scope of its own, which reaches the page's objects only through its window.
  const page = window as Window & { notedErrors?: string[] };
  if (!page.notedErrors) {
    const noted: string[] = [];
    page.notedErrors = noted;
    // Ignores errors from here on: when a page is left, WebKit reports its open requests as failed.
    page.addEventListener('beforeunload', () => {
      page.notedErrors = [...noted];
    });
    const write = console.error;
    console.error = (...values) => {
      noted.push(values.join(' '));
      write(...values);
    };
    // Listens in the capture phase, because the error of a missing file doesn't bubble.
    const note = ({ message, target }: ErrorEvent) =>
      noted.push(message ?? `Not loaded: ${(target as HTMLImageElement).currentSrc ?? (target as Element).outerHTML}`);
    page.addEventListener('error', note, true);
    page.addEventListener('unhandledrejection', ({ reason }) => noted.push(String(reason)));
    page.addEventListener('securitypolicyviolation', ({ blockedURI }) =>
      noted.push(`Refused by the policy: ${blockedURI}`),
    );
  }
  return page.notedErrors.splice(0);
}
