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

/** User of the page. `id` is undefined until the user data has arrived. */
// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: `apply` copies the fields of the user data onto this object
export class User extends ObservableObject {
  id?: string;
  dates: Record<string, string> = {};
  customData: CustomData = {};
  /** number of times that new user data has arrived */
  newsCount = 0;
  /** Promises for the lists that are loaded at the start. If a list is read again, its promise is replaced. */
  data?: Partial<Record<string, Promise<object[]>>>;
  /** request for the user data, if the page has started without it */
  configPromise?: Promise<UserData | undefined>;
  /** True for a user without an account. In spite of its name, `vemoIsSocialUser` is true for every kind of account. */
  readonly isAnonymous = stored.vemoIsSocialUser.read() === false;
  readonly #keys: PrivateKeys;
  /** User data that was requested at the start. The first call of `getRefreshPromise` returns it. */
  #firstAnswer?: Promise<UserData | undefined>;
  /** true once the service has confirmed that the browser's session belongs to this user */
  #isConfirmed = false;
  #confirmation?: Promise<void>;

  constructor(
    private readonly services: Pick<ShellServices, 'page' | 'requests' | 'reports' | 'site' | 'userStart'>,
    keys: PrivateKeys,
  ) {
    super();
    this.#keys = keys;
  }

  /** `ofPage`: user data that the site has written into the page */
  start(ofPage?: Partial<UserData>): void {
    const data = ofPage ?? (stored.refreshData.take() ? undefined : this.readKnownData());
    if (data) this.apply(data);
    const { page, site } = this.services;
    // In a browser, stored user data may belong to another user than the session. On a phone, both are stored together.
    this.#isConfirmed = Boolean(this.id && (ofPage || page.isNativeShell));
    if (!this.id) this.configPromise = this.#load(ofPage ? location.origin : site.root);
    else if (!this.#isConfirmed) this.#firstAnswer = this.#ask(site.root);
  }

  /** Resolves once the service has confirmed that the browser's session belongs to this user. Wait for this before you
   *  send a change or use a reply. Rejects if the request to the service fails, or if the device now has another user's
   *  private key. Stays pending if the session belongs to another user, because the page is then reloaded for that
   *  user. */
  async recognized(): Promise<void> {
    if (!this.#confirmation && !this.#isConfirmed) void this.#ask(this.services.site.root);
    await this.#confirmation;
    if (isOwnVisit(this) && this.isReplaced()) throw RequestError.of({ status: 401 });
  }

  readKnownData(): UserData | undefined {
    // With `specialUserData`, the page shows somebody else's records, not those of the stored user.
    return config.specialUserData ? undefined : stored.vemo.read();
  }

  apply(data: Partial<UserData>): void {
    Object.assign(this, data, { dates: data.dates ?? {}, customData: data.customData ?? {} });
    this.newsCount++;
    if (data.appInfo && !data.isShare) stored.appInfo.write(data.appInfo);
  }

  /** Resolves with the user data from the service. Stays pending if another user has signed in, because the page is
   *  then reloaded for that user. */
  getRefreshPromise(): Promise<UserData | undefined> {
    const answer = this.#firstAnswer ?? this.#ask(this.services.site.root);
    this.#firstAnswer = undefined;
    return answer;
  }

  /** False for readers of shared records, and for users who may only read their own health record. */
  get canWrite(): boolean {
    return !this.isShare && this.customData.isReadOnly !== true;
  }

  async getFeatureFlag(name: string): Promise<unknown> {
    // Waits for the user data, which contains the user's own feature flags. If it can't be read, only the flags of the
    // page are used.
    await this.configPromise?.catch(() => undefined);
    return findFeatureFlag(name, this.customData.featureFlags);
  }

  getUserPrivateData(): UserPrivateData | null {
    return this.#keys.read(this.id);
  }

  getUserPrivateKey(): string | undefined {
    return this.getUserPrivateData()?.privateKey;
  }

  /** Returns whether the private key is on this device. If it is missing, reports an error, and stores what a partner's
   *  site has passed on about the user (`samlVemoData`). The application then usually leaves this page for the sign-in
   *  page, and this data would be lost with the page. */
  checkUserKeys(): boolean {
    if (this.getUserPrivateData()) return true;
    if (config.samlVemoData) stored.samlVemoData.write(config.samlVemoData);
    this.services.reports.trackError(`checkUserKeys false: userId=${this.id}`);
    return false;
  }

  /** Returns whether another user has signed in on this device. The device then has only that user's private key. */
  isReplaced(): boolean {
    return !this.getUserPrivateData() && this.#keys.read() !== null;
  }

  /** Calls `handler` when a user has signed in or out in another window. */
  onKeysChanged(handler: () => void): void {
    this.#keys.onChange = handler;
  }

  clearUserPrivateData(): void {
    this.#keys.clear();
    // The viewer page reads a document and its key from these values. If that page is still loading, it must not find
    // them any more.
    for (const value of [stored.currentImageData, stored.currentUserPrivateKey]) value.remove();
    // After a sign-out, the page is normally left, but unsaved work can keep it open. `leaveIfReplaced` can't leave the
    // page then, so it hides the data of the signed-out user instead.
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
        // Once the service has confirmed the user, a later error doesn't change that. Usually, the error only means
        // that the connection was lost. If the session has ended, the caller of `getRefreshPromise` gets the same error
        // and deals with it.
        if (!this.#isConfirmed) throw error;
      },
    );
    // Ignores the error here, because `recognized` rejects with it.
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
    // The next start begins with this stored data.
    if (data && isOwnVisit(data)) stored.vemo.write(data);
    return data;
  }
}
