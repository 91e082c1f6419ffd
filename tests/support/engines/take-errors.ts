/** Runs in the page, and answers what its console has told since the last time. In automated windows WebKit writes its
 *  console nowhere. */
export function takeErrors(): string[] {
  // Firefox runs this beside the page: what belongs to the page is reached by its window.
  const page = window as Window & { notedErrors?: string[] };
  if (!page.notedErrors) {
    const noted: string[] = [];
    page.notedErrors = noted;
    // In WebKit a page that is left learns that its requests have failed.
    page.addEventListener('beforeunload', () => {
      page.notedErrors = [...noted];
    });
    const write = console.error;
    console.error = (...values) => {
      noted.push(values.join(' '));
      write(...values);
    };
    // What doesn't load tells it only to itself.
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
