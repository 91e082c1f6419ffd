import { config } from '../../config';
import { getUserEmail } from '../../shell/helpers/email';
import type { Services } from '../../shell/services';
import { stored } from '../../shell/storage/keys';
import { parseAddress } from '../../toolkit/parse-address';
import { type PartnerIdentity, type PartnerTarget, redirectParameter } from './redirect-parameter';

declare module '../../shell/services' {
  interface Services {
    ordavioHelper: OrdavioHelper;
  }
}

type Needs = Pick<Services, 'app' | 'dialogs' | 'links' | 'page' | 'requests' | 'site' | 'user'>;

/** Opens pages of the booking partner with the patient signed in. */
export class OrdavioHelper {
  constructor(private readonly services: Needs) {}

  /** Opens an address from a doctor's record. An address outside the booking partner's site is opened without the
   *  patient's data. */
  openOrdavioUrl(url: string): void {
    if (!isPartnerAddress(url)) this.services.links.openWrittenLink(url);
    else if (this.services.page.isNativeShell) void this.#openUrlOutside(url);
    else this.#leave({ url });
  }

  openOrdavioPage(page: string, country = ''): void {
    if (this.services.page.isNativeShell) void this.#openPageOutside(page, country);
    else this.#leave({ page, country });
  }

  getRedirectUrl(page?: string, country?: string, embed?: boolean): string {
    return this.#redirectTo({ page, country, embed });
  }

  getRedirectUrlWithPath(path: string, country?: string, embed?: boolean): string {
    return this.#redirectTo({ path, country, embed });
  }

  get #identity(): PartnerIdentity {
    return { privateKey: this.services.user.getUserPrivateKey() ?? '', mail: getUserEmail() };
  }

  /** Returns an address that contains the patient's private key, so it must never be reported or stored. */
  #redirectTo(target: PartnerTarget): string {
    const { page, site } = this.services;
    const session = page.isNativeShell && stored.sessionCookie.read();
    const address = `${site.root}/ordavio-redirect?param=${redirectParameter(this.#identity, target)}`;
    return session ? `${address}&x-vemora-session=${encodeURIComponent(session)}` : address;
  }

  #leave(target: PartnerTarget): void {
    this.services.page.openPage(this.#redirectTo(target));
  }

  /** Opens the partner's page in the phone's browser, which must never get the private key. Instead, the address
   *  contains a key that signs the patient in only once. */
  async #openUrlOutside(url: string): Promise<void> {
    const key = await this.#ask<{ vemora: string }>({}).catch(() => undefined);
    // Without a key, the patient can sign in on the partner's page.
    this.#openOutside(key ? `${url}?vemora=${key.vemora}` : url);
  }

  async #openPageOutside(page: string, country: string): Promise<void> {
    try {
      const { ordavioUrl } = await this.#ask<{ ordavioUrl: string }>({ getOrdavioUrl: true, page, country });
      this.#openOutside(ordavioUrl);
    } catch (error) {
      void this.services.dialogs.showMessage(error);
    }
  }

  async #ask<Reply>(wish: object): Promise<Reply> {
    const { app, requests } = this.services;
    app.showLoading();
    try {
      return await requests.postJSON<Reply>('generateOrdavioKey', { ...this.#identity, ...wish });
    } finally {
      app.hideLoading();
    }
  }

  #openOutside(address: string): void {
    if (/^https?:\/\//i.test(address)) this.services.links.openPrivateLink(address);
  }
}

function isPartnerAddress(url: string): boolean {
  const { origin, protocol, hostname } = parseAddress(url) ?? {};
  const { ordavioMainSite } = config.clientConfig;
  // The dots reject "evil-partner.example", because its owner would get a key to sign in as the patient.
  const isOfMainSite = protocol === 'https:' && `.${hostname}`.endsWith(`.${ordavioMainSite}`);
  return origin === config.ordavioOrigin || isOfMainSite;
}
