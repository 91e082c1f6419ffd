type SiteRoot = `http${string}`;

/** Scheme and host of the service. The phone's pages lie on the phone itself, so the launcher stores the host. Only a
 *  developer's machine, known by its name or a port, is reached without encryption. */
export function findSiteRoot(storedHost: string | null | undefined, page: Pick<Location, 'host'>): SiteRoot {
  return rootOf(storedHost) ?? rootOf(page.host.toLowerCase())!;
}

/** Nothing for what is no host. */
function rootOf(host: string | null | undefined): SiteRoot | undefined {
  if (!host) return undefined;
  const root: SiteRoot = `${/^localhost|:\d+$/.test(host) ? 'http' : 'https'}://${host}`;
  return URL.canParse(root) ? root : undefined;
}
