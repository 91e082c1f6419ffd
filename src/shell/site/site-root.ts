/** Scheme and host of the service. The phone's pages lie on the phone itself, so the launcher stores the host. Only a
 *  developer's machine, known by its name or a port, is reached without encryption. */
export function findSiteRoot(storedHost: string | null | undefined, page: Pick<Location, 'host'>): string {
  const host = storedHost || page.host.toLowerCase();
  return `${/^localhost|:\d+$/.test(host) ? 'http' : 'https'}://${host}`;
}
