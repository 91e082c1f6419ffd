import { config } from '../../config';
import type { PrivateKeyStore, UserPrivateData } from '../../platform/private-key/private-key-store';
import { ObservableObject } from '../../toolkit';
import { findFeatureFlag } from '../helpers/feature-flags';
import { isPageHeld } from '../lifecycle/is-page-held';
import type { Address } from '../requests/operations';
import { RequestError } from '../requests/request-error';
import type { ShellServices } from '../services';
import { stored } from '../storage/keys';
import { isOwnVisit } from './own-visit';
import { type CustomData, type UserData, withoutPrivateKeys } from './user-data';

type PrivateKeys = Pick<PrivateKeyStore, 'read' | 'clear' | 'onChange'>;

export interface User extends Omit<UserData, 'id' | 'customData'> {}

/** The user of the page. Empty `id`: the data is still on its way. */
// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: the user data is copied onto the user as it comes
export class User extends ObservableObject {
  id?: string;
  dates: Record<string, string> = {};
  customData: CustomData = {};
  /** how often the service has told what is new */
  newsCount = 0;
  /** lists that load with the start; a newer list comes as a new promise */
  data?: Partial<Record<string, Promise<object[]>>>;
  /** the request that brings the user data, when the page started without */
  configPromise?: Promise<UserData | undefined>;
  /** signed in without an account */
  readonly isAnonymous = stored.vemoIsSocialUser.read() === false;
  readonly #keys: PrivateKeys;
  /** what the start asked the service before anybody needed it */
  #firstAnswer?: Promise<UserData | undefined>;
  /** The service has named this user for the browser's session at least once. */
  #isConfirmed = false;
  #confirmation?: Promise<void>;

  constructor(
    private readonly services: Pick<ShellServices, 'page' | 'requests' | 'reports' | 'site' | 'userStart'>,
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
    const { page, site } = this.services;
    // The site that wrote the page knows whom it wrote it for. On a phone the session lies beside the user data.
    this.#isConfirmed = Boolean(this.id && (ofPage || page.isNativeShell));
    if (!this.id) this.configPromise = this.#load(ofPage ? location.origin : site.root);
    else if (!this.#isConfirmed) this.#firstAnswer = this.#ask(site.root);
  }

  /** Resolves when the service has said that the browser's session is this user's; another page may have signed somebody
   *  else in. Until then nothing may be stored, shown or sent in the user's name. Rejects when the service can't be
   *  asked, and asks again the next time. */
  async recognized(): Promise<void> {
    if (!this.#confirmation && !this.#isConfirmed) void this.#ask(this.services.site.root);
    await this.#confirmation;
    // A call keeps the page open after somebody else has signed in.
    if (isOwnVisit(this) && this.isReplaced()) throw RequestError.of({ status: 401 });
  }

  /** The user of the last page on this device. A special user leaves nothing behind and takes nobody else's place. */
  readKnownData(): UserData | undefined {
    return config.specialUserData ? undefined : stored.vemo.read();
  }

  apply(data: Partial<UserData>): void {
    Object.assign(this, data, { dates: data.dates ?? {}, customData: data.customData ?? {} });
    this.newsCount++;
    if (data.appInfo && !data.isShare) stored.appInfo.write(data.appInfo);
  }

  /** Reads the user data again. Stays pending when the session is somebody else's: the page then starts anew for them. */
  getRefreshPromise(): Promise<UserData | undefined> {
    const answer = this.#firstAnswer ?? this.#ask(this.services.site.root);
    this.#firstAnswer = undefined;
    return answer;
  }

  /** Whoever looks at a share, or has a record that only others write, may change nothing. */
  get canWrite(): boolean {
    return !this.isShare && this.customData.isReadOnly !== true;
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

  /** Somebody else's private key is on the device: they have signed in. */
  isReplaced(): boolean {
    return !this.getUserPrivateData() && this.#keys.read() !== null;
  }

  /** Another window has signed somebody in or out. */
  onKeysChanged(handler: () => void): void {
    this.#keys.onChange = handler;
  }

  clearUserPrivateData(): void {
    this.#keys.clear();
    // A viewer page that arrives late must not find them any more.
    for (const value of [stored.currentImageData, stored.currentUserPrivateKey]) value.remove();
    // The browser will ask whether to leave. A page whose user stays waits for them as all their other windows do.
    if (isPageHeld()) this.services.userStart.leaveIfReplaced();
  }

  async #load(site: string): Promise<UserData | undefined> {
    const data = await this.#ask(site);
    if (data) this.apply(data);
    return data;
  }

  #ask(site: string): Promise<UserData | undefined> {
    const answer = this.#request(site);
    const confirmation = answer.then(
      () => {
        this.#isConfirmed = true;
      },
      (error) => {
        if (this.#confirmation === confirmation) this.#confirmation = undefined;
        // Who was confirmed before and lost the connection is still the same.
        if (!this.#isConfirmed) throw error;
      },
    );
    // Whoever needs it awaits it.
    confirmation.catch(() => {});
    this.#confirmation = confirmation;
    return answer;
  }

  async #request(site: string): Promise<UserData | undefined> {
    const reply = await this.services.requests.getJSON<UserData | undefined>(
      `${site}/user-data?tzOffset=${new Date().getTimezoneOffset()}` as Address,
    );
    const data = reply && withoutPrivateKeys(reply);
    if (data && this.id && String(data.id) !== String(this.id)) {
      void this.services.userStart.startAnew();
      return new Promise(() => {});
    }
    // The next start begins with it.
    if (data && isOwnVisit(data)) stored.vemo.write(data);
    return data;
  }
}
