import { parseAddress } from '../../toolkit/parse-address';

/** Scheme and host of the service. The phone's pages lie on the phone itself, so the launcher stores the host. Only a
 *  developer's machine, known by its name or a port, is reached without encryption. */
export function findSiteRoot(storedHost: string | null | undefined, page: Pick<Location, 'host'>): string {
  return rootOf(storedHost) ?? rootOf(page.host.toLowerCase())!;
}

/** Nothing for what is no host. */
function rootOf(host: string | null | undefined): string | undefined {
  if (!host) return undefined;
  const root = `${/^localhost|:\d+$/.test(host) ? 'http' : 'https'}://${host}`;
  return parseAddress(root) && root;
}
