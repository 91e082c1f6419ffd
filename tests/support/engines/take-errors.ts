/** Runs in the page, and answers what its console has told since the last time. In automated windows WebKit writes its
 *  console nowhere. */
export function takeErrors(): string[] {
  const page = window as unknown as { notedErrors?: string[] };
  if (!page.notedErrors) {
    const noted: string[] = [];
    page.notedErrors = noted;
    const write = console.error;
    console.error = (...values) => {
      noted.push(values.join(' '));
      write(...values);
    };
    // What doesn't load tells it only to itself.
    const note = ({ message, target }: ErrorEvent) =>
      noted.push(message ?? `Not loaded: ${(target as HTMLImageElement).currentSrc ?? (target as Element).outerHTML}`);
    addEventListener('error', note, true);
    addEventListener('unhandledrejection', ({ reason }) => noted.push(String(reason)));
    addEventListener('securitypolicyviolation', ({ blockedURI }) => noted.push(`Refused by the policy: ${blockedURI}`));
  }
  return page.notedErrors.splice(0);
}
