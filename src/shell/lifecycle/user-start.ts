import { config } from '../../config';
import { texts } from '../../localization';
import type { UserPrivateData } from '../../platform/private-key/private-key-store';
import { isSignedOut } from '../requests/request-error';
import type { ShellServices } from '../services';
import { stored } from '../storage/keys';
import { isOwnVisit } from '../user/own-visit';
import type { UserData } from '../user/user-data';
import { callHook } from './call-hook';
import { type CoverOffer, coverPage } from './cover-page';
import { isPageHeld } from './is-page-held';

type Needs = Pick<
  ShellServices,
  'dialogs' | 'page' | 'pageLife' | 'reports' | 'serviceHooks' | 'site' | 'user' | 'webNotifications'
>;

/** Identifies the user of the page. No section is shown before the user is known. */
export class UserStart {
  isReady = false;
  /** Resolves when the user is known. Stays pending if the page is being left. */
  readonly ready: Promise<void>;
  /** Resolves when the page may be reloaded. The feature for calls replaces this function to wait for a call's end. */
  untilFree: () => Promise<void> = async () => {};
  #reportReady!: () => void;
  /** Functions that resolve the promises of `untilKeyIsBack`. Requests wait for these promises while the user's private
   *  key is missing. */
  readonly #keyless: (() => void)[] = [];
  /** Exists while the page is hidden because its user is signed out. `end` shows the page again. */
  #absence?: { isOver: Promise<void>; end: () => void };
  /** True once unsaved work was given up. Listeners of "beforeunload" then can't keep the page open any more. */
  #isGivenUp = false;

  constructor(private readonly services: Needs) {
    // This listener has to be the first one for the event, because it can stop only those that are added later.
    addEventListener('beforeunload', (event) => {
      if (this.#isGivenUp) event.stopImmediatePropagation();
    });
    this.ready = new Promise((resolve) => {
      this.#reportReady = resolve;
    });
  }

  async begin(areKeysOpen: Promise<void>): Promise<void> {
    const { configPromise } = this.services.user;
    // Waits until the private keys are loaded, because they are checked below, or deleted if the session has ended.
    await Promise.allSettled([configPromise, areKeysOpen]);
    const isKnown = !configPromise || (await this.#awaitUser(configPromise));
    if (!isKnown || !this.#checkKeys(Boolean(configPromise))) return;
    this.#finish();
    this.#tellOfLostStorage();
    this.services.user.onKeysChanged(() => this.leaveIfReplaced());
  }

  /** True after a sign-out in another window, and also if the browser can't store the private key. */
  get isKeyMissing(): boolean {
    const { user } = this.services;
    return isOwnVisit(user) && !user.getUserPrivateData();
  }

  /** Waits for the next sign-in if a sign-out in another window has deleted the user's private key. */
  async untilKeyIsBack(): Promise<void> {
    if (this.isReady && this.isKeyMissing && !this.services.page.isStorageLost)
      await new Promise<void>((resolve) => this.#keyless.push(resolve));
  }

  /** True while the page is hidden because its user isn't signed in any more. */
  get isUserGone(): boolean {
    return this.#absence !== undefined;
  }

  /** Returns true if the page's user has signed out or another user has signed in. The page is then left, or at least
   *  hidden. */
  leaveIfReplaced(): boolean {
    const isReplaced = this.isKeyMissing && !this.services.page.isStorageLost;
    if (isReplaced) void this.#leave();
    else this.#absence?.end();
    return isReplaced;
  }

  /** Hides the page after its session has ended. Resolves when the user has signed in again. */
  async signInAgain(
    /** private key of the ended session */
    key: UserPrivateData | null,
    openSignIn = () => this.services.site.redirectToLogin(true),
  ): Promise<void> {
    const { page, pageLife, site } = this.services;
    if (!this.#isKeyNewerThan(key)) await this.untilFree();
    // Somebody has signed in meanwhile. The sign-in page would sign them out, so this page only reads its data again.
    if (this.#isKeyNewerThan(key)) return void pageLife.catchUp();
    if (!this.#absence) {
      const stays = isPageHeld() || !(page.isNativeShell || site.isOnLine());
      this.#absence = this.#hide(stays ? this.#offer(openSignIn) : undefined);
      if (!stays) openSignIn();
    }
    await this.#absence.isOver;
  }

  /** Returns whether this user or another one has signed in since `key` was read. */
  #isKeyNewerThan(key: UserPrivateData | null): boolean {
    const { user } = this.services;
    return this.isKeyMissing ? user.isReplaced() : user.getUserPrivateData() !== key;
  }

  #offer(openSignIn: () => void): CoverOffer {
    const { page, site } = this.services;
    if (!page.isNativeShell && !page.isStorageLost)
      return { text: texts.unfinishedIsKept, onSignIn: () => site.openSignInWindow() };
    // In the phone's application or without storage, this page couldn't notice a sign-in in a second window. So the
    // user signs in in this window, and unsaved entries are lost.
    const onSignIn = () => {
      this.#isGivenUp = true;
      openSignIn();
    };
    return { text: texts.unfinishedIsLost, onSignIn };
  }

  /** Reloads the page for another user as soon as no call is running. The last user's unsaved entries are lost. */
  async startAnew(): Promise<void> {
    await this.untilFree();
    this.#absence ??= this.#hide();
    this.#isGivenUp = true;
    // The stored user data may belong to the last user or to the new one. So the next page requests it from the
    // service.
    stored.refreshData.write(true);
    this.services.page.reload();
  }

  /** Returns false if the page is left because the private key is missing. */
  #checkKeys(isNamedByService: boolean): boolean {
    const { page, user } = this.services;
    // A browser without storage would lose the key again after the sign-in, so the page goes on without it.
    if (!isOwnVisit(user) || user.checkUserKeys() || page.isStorageLost) return true;
    // If the service itself has just told the page that this user is signed in, `startAnew` wouldn't help. After the
    // reload, the service would give the same answer, the key would still be missing, and the page would reload
    // endlessly. So the user has to sign in again instead.
    if (user.isReplaced() && !isNamedByService) void this.startAnew();
    else this.services.site.redirectToLogin(true);
    return false;
  }

  async #leave(): Promise<void> {
    await this.untilFree();
    if (!this.isKeyMissing) return;
    if (this.services.user.isReplaced()) await this.startAnew();
    else await this.signInAgain(null);
  }

  #hide(offer?: CoverOffer): { isOver: Promise<void>; end: () => void } {
    const { pageLife, webNotifications } = this.services;
    const show = coverPage(offer);
    webNotifications.stop(true);
    let end = () => {};
    const isOver = new Promise<void>((resolve) => {
      end = () => {
        this.#absence = undefined;
        show();
        webNotifications.start(true);
        for (const goOn of this.#keyless.splice(0)) goOn();
        void pageLife.catchUp();
        resolve();
      };
    });
    return { isOver, end };
  }

  /** Resolves with false if there is no user data. The page is then left or reloaded. */
  async #awaitUser(request: Promise<UserData | undefined>): Promise<boolean> {
    const { dialogs, page, site } = this.services;
    try {
      const userData = await request;
      if (userData) void callHook(this.services, 'loadVemoData', userData, page.storage);
      else site.redirectToStart();
      return userData !== undefined;
    } catch (error) {
      if (isSignedOut(error)) site.redirectToStart();
      else if (this.#takeKnownUser()) return true;
      else void dialogs.showMessage(error)?.then(() => page.reload());
      return false;
    }
  }

  /** Uses the stored data of the last visit, so that the user can read cached records. Returns false if no data is
   *  stored. */
  #takeKnownUser(): boolean {
    const { page, user } = this.services;
    const known = user.readKnownData();
    if (!known?.id) return false;
    user.apply(known);
    // Clearing `configPromise` makes the application read its data again, because the stored data may be outdated.
    user.configPromise = undefined;
    void callHook(this.services, 'getConfigFromCache', page.storage);
    return true;
  }

  #finish(): void {
    // `specialUserData` is set when the user looks at somebody else's health records. The service opens them only for
    // people who may also change them, so they are never read-only here.
    if (config.specialUserData) this.services.user.customData.isReadOnly = false;
    void callHook(this.services, 'preloadInitialData');
    this.isReady = true;
    this.#reportReady();
  }

  #tellOfLostStorage(): void {
    const { dialogs, page, user } = this.services;
    if (!page.isStorageLost || !isOwnVisit(user)) return;
    void dialogs.showMessage(this.isKeyMissing ? texts.keyNotKeptMessage : texts.nothingKeptMessage);
  }
}
