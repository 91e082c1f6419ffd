import { config } from '../../config';
import type { PrivateKeyStore, UserPrivateData } from '../../platform/private-key/private-key-store';
import { ObservableObject } from '../../toolkit';
import { findFeatureFlag } from '../helpers/feature-flags';
import type { ShellServices } from '../services';
import { stored } from '../storage/keys';
import { isOwnVisit } from './own-visit';
import { type CustomData, type UserData, withoutPrivateKeys } from './user-data';

type PrivateKeys = Pick<PrivateKeyStore, 'read' | 'clear'>;

export interface User extends Omit<UserData, 'id' | 'customData'> {}

/** The user of the page. Empty `id`: the data is still on its way. */
// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: the user data is copied onto the user as it comes
export class User extends ObservableObject {
  id?: string;
  dates: Record<string, string> = {};
  customData: CustomData = {};
  /** lists that load with the start; a newer list comes as a new promise */
  data?: Partial<Record<string, Promise<object[]>>>;
  /** the request that brings the user data, when the page started without */
  configPromise?: Promise<UserData | undefined>;
  /** signed in without an account */
  readonly isAnonymous = stored.vemoIsSocialUser.read() === false;
  readonly #keys: PrivateKeys;
  /** the user data that a page with a known user asks for as its first request */
  #firstNews?: Promise<UserData | undefined>;
  /** The service has named this user since the page started. */
  #wasRecognized = false;
  #recognition?: Promise<void>;

  constructor(
    private readonly services: Pick<ShellServices, 'nativeShell' | 'requests' | 'reports' | 'site'>,
    keys: PrivateKeys,
  ) {
    super();
    this.#keys = keys;
  }

  /** Takes the data that the site wrote into the page, else what the page before left on the device. Without any it
   *  is asked for. */
  start(ofPage?: Partial<UserData>): void {
    const data = ofPage ?? (stored.refreshData.take() ? undefined : this.readKnownData());
    if (data) this.apply(data);
    // The site that wrote the page knows whom it wrote it for.
    if (!this.id) this.configPromise = this.#load(ofPage ? location.origin : this.services.site.root);
    // A browser's cookie can be that of somebody else who has signed in since. The phone's launcher has just asked.
    else if (!ofPage && isOwnVisit(this) && !this.services.nativeShell.isPresent) this.#firstNews = this.#askAgain();
  }

  /** Resolves when it is known that what the service answers is this user's. Stays pending when it is somebody else's:
   *  the page is about to leave. */
  async recognized(): Promise<void> {
    try {
      await this.#recognition;
    } catch {
      await this.#recognize(this.#request(this.services.site.root));
    }
  }

  /** The user of the last page on this device. A special user leaves nothing behind and takes nobody else's place. */
  readKnownData(): UserData | undefined {
    return config.specialUserData ? undefined : stored.vemo.read();
  }

  apply(data: Partial<UserData>): void {
    Object.assign(this, data, { dates: data.dates ?? {}, customData: data.customData ?? {} });
    if (data.appInfo && !data.isShare) stored.appInfo.write(data.appInfo);
  }

  /** Reads the user data again. */
  getRefreshPromise(): Promise<UserData | undefined> {
    const news = this.#firstNews ?? this.#askAgain();
    this.#firstNews = undefined;
    return news;
  }

  async getFeatureFlag(name: string): Promise<unknown> {
    // Without the user's own flags those of the page hold.
    await this.configPromise?.catch(() => undefined);
    return findFeatureFlag(name, this.customData.featureFlags);
  }

  getUserPrivateData(): UserPrivateData | null {
    return this.#keys.read(this.id);
  }

  getUserPrivateKey(): string | undefined {
    return this.getUserPrivateData()?.privateKey;
  }

  /** Reports a missing private-key record and answers false. */
  checkUserKeys(): boolean {
    if (this.getUserPrivateData()) return true;
    if (config.samlVemoData) stored.samlVemoData.write(config.samlVemoData);
    this.services.reports.trackError(`checkUserKeys false: userId=${this.id}`);
    return false;
  }

  clearUserPrivateData(): void {
    this.#keys.clear();
  }

  async #load(site: string): Promise<UserData | undefined> {
    const data = await this.#request(site);
    if (data) this.apply(data);
    return data;
  }

  #askAgain(): Promise<UserData | undefined> {
    const news = this.#request(this.services.site.root);
    // Whoever needs an answer meanwhile hears of a failure.
    this.#recognize(news).catch(() => undefined);
    return news;
  }

  #recognize(news: Promise<UserData | undefined>): Promise<void> {
    this.#recognition = news.then(
      (data) => {
        if (data && String(data.id) !== String(this.id)) return new Promise(() => {});
        this.#wasRecognized = true;
      },
      (error) => {
        // What was sent has arrived: it must not pass for lost because this question did not get through.
        if (!this.#wasRecognized) throw error;
      },
    );
    return this.#recognition;
  }

  async #request(site: string): Promise<UserData | undefined> {
    const reply = await this.services.requests.getJSON<UserData | undefined>(
      `${site}/user-data?tzOffset=${new Date().getTimezoneOffset()}`,
    );
    const data = reply && withoutPrivateKeys(reply);
    // The next start begins with it.
    if (data && isOwnVisit(data)) stored.vemo.write(data);
    return data;
  }
}
