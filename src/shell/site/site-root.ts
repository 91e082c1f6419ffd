import { parseAddress } from '../../toolkit/parse-address';

type SiteRoot = `http${string}`;
type Place = Pick<Location, 'host' | 'protocol'>;

/** Returns scheme and host of the service. The phone's pages are files on the phone, so the launcher has stored the
 *  host. A developer's machine, which has a port or the name "localhost", is reached without encryption, unless the
 *  page itself was loaded from there with encryption. */
export function findSiteRoot(storedHost: string | null | undefined, { host, protocol }: Place): SiteRoot {
  const own = host.toLowerCase();
  const securedHost = protocol === 'https:' ? own : undefined;
  return rootOf(storedHost, securedHost) ?? rootOf(own, securedHost)!;
}

/** Returns undefined if the text isn't a valid host. */
function rootOf(host: string | null | undefined, securedHost?: string): SiteRoot | undefined {
  if (!host) return undefined;
  const isPlain = host !== securedHost && /^localhost|:\d+$/.test(host);
  const root: SiteRoot = `${isPlain ? 'http' : 'https'}://${host}`;
  return parseAddress(root) && root;
}
