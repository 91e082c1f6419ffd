import { config } from '../../config';
import type { ShellServices } from '../services';
import { stored } from '../storage/keys';

export type HeaderServices = Pick<ShellServices, 'page' | 'site' | 'user' | 'activeProfileService'>;

/** Answers the header's value where the request must carry it. */
type Header = (address: URL, services: HeaderServices, person: string | null) => string | null | undefined | false;

const HEADERS: Record<string, Header> = {
  /** On the web the site's cookie says whose session it is. */
  'X-Vemora-Session': (address, { page, site }) =>
    isOwnSite(address, site) &&
    (config.specialUserData
      ? config.specialUserData.sessionCookie || stored.specialSessionCookie.read()
      : page.isNativeShell && stored.sessionCookie.read()),

  'X-Vemora-Version': (address, { site }) => isApi(address, site) && config.vemoraBuildVersion,

  /** Messages belong to the account, whoever of the family is shown. */
  'X-Vemora-Profile': (address, { site, user }, person) =>
    isApi(address, site) && !/message\/|newMessage/.test(address.href) && String(person) !== String(user.id) && person,
};

/** The headers by which the service knows the application, its user and whom of the family a request is about. */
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

/** Secrets go nowhere else. Addresses are compared by their parts: "https://host.evil.example" begins with "https://host". */
export const isOwnSite = ({ origin }: URL, site: ShellServices['site']): boolean =>
  origin === location.origin || origin === new URL(site.root).origin;

const isApi = (address: URL, site: ShellServices['site']) =>
  address.href.startsWith(new URL(site.apiRoot, location.href).href);

/** The records behind the API are those of whoever the session belongs to. */
export const isOfUser = (url: string, { site }: Pick<ShellServices, 'site'>): boolean =>
  isApi(new URL(url, location.href), site);

/** The API answers itself. Browsers would take the session and the private key along to wherever a redirect leads. */
export const redirectOf = (url: string, { site }: Pick<ShellServices, 'site'>): RequestRedirect =>
  isOfUser(url, { site }) ? 'error' : 'follow';
