import { parseAddress } from '../../toolkit/parse-address';

type SiteRoot = `http${string}`;
type Place = Pick<Location, 'host' | 'protocol'>;

/** Returns the scheme and host of the service. On a phone, the pages are local files, so the host comes from the
 *  storage. A host with a port or the name "localhost" is a developer's machine. It is reached over HTTP, unless the
 *  page itself was loaded from it over HTTPS. */
export function findSiteRoot(storedHost: string | null | undefined, { host, protocol }: Place): SiteRoot {
  const own = host.toLowerCase();
  const securedHost = protocol === 'https:' ? own : undefined;
  return rootOf(storedHost, securedHost) ?? rootOf(own, securedHost)!;
}

/** Returns `host` with its scheme, or undefined if it isn't a valid host. `securedHost`: host of the page, if the page
 *  was loaded over HTTPS. */
function rootOf(host: string | null | undefined, securedHost?: string): SiteRoot | undefined {
  if (!host) return undefined;
  const isPlain = host !== securedHost && /^localhost|:\d+$/.test(host);
  const root: SiteRoot = `${isPlain ? 'http' : 'https'}://${host}`;
  return parseAddress(root) && root;
}
