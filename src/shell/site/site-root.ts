import { parseAddress } from '../../toolkit/parse-address';

type SiteRoot = `http${string}`;
type Place = Pick<Location, 'host' | 'protocol'>;

/** Scheme and host of the service. The phone's pages lie on the phone itself, so the launcher stores the host. Only a
 *  developer's machine, known by its name or a port, is reached without encryption, and no site whose page has it. */
export function findSiteRoot(storedHost: string | null | undefined, { host, protocol }: Place): SiteRoot {
  const own = host.toLowerCase();
  const securedHost = protocol === 'https:' ? own : undefined;
  return rootOf(storedHost, securedHost) ?? rootOf(own, securedHost)!;
}

/** Nothing for what is no host. */
function rootOf(host: string | null | undefined, securedHost?: string): SiteRoot | undefined {
  if (!host) return undefined;
  const isPlain = host !== securedHost && /^localhost|:\d+$/.test(host);
  const root: SiteRoot = `${isPlain ? 'http' : 'https'}://${host}`;
  return parseAddress(root) && root;
}
