/** Scheme and host of the service. The phone's pages lie on the phone itself, so the launcher stores the host. */
export function findSiteRoot(storedHost: string | null | undefined, page: Pick<Location, 'host' | 'port'>): string {
  const host = storedHost || page.host.toLowerCase();
  return `${host.startsWith('localhost') || page.port ? 'http' : 'https'}://${host}`;
}
