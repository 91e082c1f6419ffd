import { config } from '../../config';
import type { ShellServices } from '../services';
import { stored } from '../storage/keys';

export type HeaderServices = Pick<ShellServices, 'page' | 'site' | 'user' | 'activeProfileService'>;

/** Returns the header's value, or nothing if the request must not have the header. */
type Header = (address: URL, services: HeaderServices, person: string | null) => string | null | undefined | false;

const HEADERS: Record<string, Header> = {
  /** Session of the user. In a browser, this header isn't needed, because the site's cookie already contains the
   *  session. It is sent only by the phone's application, and on a visit to somebody else's records, which has a
   *  separate session. */
  'X-Vemora-Session': (address, { page, site }) =>
    isOwnSite(address, site) &&
    (config.specialUserData
      ? config.specialUserData.sessionCookie || stored.specialSessionCookie.read()
      : page.isNativeShell && stored.sessionCookie.read()),

  'X-Vemora-Version': (address, { site }) => isApi(address, site) && config.vemoraBuildVersion,

  /** Family member whom the request is about. Not sent for messages, because the service stores those of the whole
   *  family with the account holder. */
  'X-Vemora-Profile': (address, { site, user }, person) =>
    isApi(address, site) && !/message\/|newMessage/.test(address.href) && String(person) !== String(user.id) && person,
};

/** Returns the headers for a request. `person`: the family member whom the request is about. */
export function requestHeaders(
  url: string,
  services: HeaderServices,
  addPrivateKey = false,
  person = services.activeProfileService.getId(),
): Record<string, string> {
  const address = new URL(url, location.href);
  const headers = addPrivateKey && isOwnSite(address, services.site) ? keyHeader(services.user) : {};
  for (const [name, valueFor] of Object.entries(HEADERS)) {
    const value = valueFor(address, services, person);
    if (value) headers[name] = value;
  }
  return headers;
}

export function keyHeader(user: ShellServices['user']): Record<string, string> {
  const privateKey = user.getUserPrivateKey();
  return privateKey ? { 'X-Vemora-User-Key': privateKey } : {};
}

/** Returns whether an address belongs to the application's site. Secrets are sent nowhere else. */
export const isOwnSite = ({ origin }: URL, site: ShellServices['site']): boolean =>
  // Not `startsWith`: "https://host.evil.example" begins with "https://host".
  origin === location.origin || origin === new URL(site.root).origin;

const isApi = (address: URL, site: ShellServices['site']) =>
  address.href.startsWith(new URL(site.apiRoot, location.href).href);

/** Returns whether an address belongs to the API, whose replies depend on the signed-in user. */
export const isOfUser = (url: string, { site }: Pick<ShellServices, 'site'>): boolean =>
  isApi(new URL(url, location.href), site);

/** Returns how `fetch` treats a redirect. An API request must not follow redirects, because it contains secrets. */
export const redirectOf = (url: string, { site }: Pick<ShellServices, 'site'>): RequestRedirect =>
  isOfUser(url, { site }) ? 'error' : 'follow';
