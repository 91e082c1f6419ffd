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

/** Ways to the booking partner. They lead over a page of the service that signs the patient in there, so their addresses
 *  hold the patient's key: never report or store one. */
export class OrdavioHelper {
  constructor(private readonly services: Needs) {}

  /** An address that a doctor's record names. Any other than the partner's opens without a word of who comes. */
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

  #redirectTo(target: PartnerTarget): string {
    const { page, site } = this.services;
    const session = page.isNativeShell && stored.sessionCookie.read();
    const address = `${site.root}/ordavio-redirect?param=${redirectParameter(this.#identity, target)}`;
    return session ? `${address}&x-vemora-session=${encodeURIComponent(session)}` : address;
  }

  #leave(target: PartnerTarget): void {
    this.services.page.openPage(this.#redirectTo(target));
  }

  /** The phone's browser gets a key that works once in place of the patient's own. */
  async #openUrlOutside(url: string): Promise<void> {
    const key = await this.#ask<{ vemora: string }>({}).catch(() => undefined);
    // The patient can sign in there by hand.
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

/** Addresses are compared by their parts: "https://partner.example.evil.example" begins like one of the partner's. */
function isPartnerAddress(url: string): boolean {
  const { origin, protocol, hostname } = parseAddress(url) ?? {};
  const { ordavioMainSite } = config.clientConfig;
  const isOfMainSite = protocol === 'https:' && `.${hostname}`.endsWith(`.${ordavioMainSite}`);
  return origin === config.ordavioOrigin || isOfMainSite;
}
