import { parseAddress } from '../../toolkit/parse-address';

type SiteRoot = `http${string}`;
type Place = Pick<Location, 'host' | 'protocol'>;

/** Returns the scheme and host of the service. Only phones have a `storedHost`, because their pages are local files. */
export function findSiteRoot(storedHost: string | null | undefined, { host, protocol }: Place): SiteRoot {
  const own = host.toLowerCase();
  const securedHost = protocol === 'https:' ? own : undefined;
  return rootOf(storedHost, securedHost) ?? rootOf(own, securedHost)!;
}

/** Returns `host` with its scheme, or undefined if it isn't a valid host. `securedHost`: host of the page, if the page
 *  was loaded over HTTPS. */
function rootOf(host: string | null | undefined, securedHost?: string): SiteRoot | undefined {
  if (!host) return undefined;
  // "localhost" or a port means a developer's machine, which usually has no HTTPS.
  const isPlain = host !== securedHost && /^localhost|:\d+$/.test(host);
  const root: SiteRoot = `${isPlain ? 'http' : 'https'}://${host}`;
  return parseAddress(root) && root;
}
