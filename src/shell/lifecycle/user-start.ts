import { config } from '../../config';
import { texts } from '../../localization';
import { openWindow } from '../dialogs/open-window';
import { isSignedOut } from '../requests/request-error';
import type { ShellServices } from '../services';
import { stored } from '../storage/keys';
import { isOwnVisit } from '../user/own-visit';
import type { UserData } from '../user/user-data';
import { callHook } from './call-hook';
import SignedOutWindow from './SignedOutWindow.vue';

type Needs = Pick<ShellServices, 'dialogs' | 'page' | 'pageLife' | 'reports' | 'serviceHooks' | 'site' | 'user'>;

/** Settles who uses the page. No section shows before. */
export class UserStart {
  isReady = false;
  /** Stays pending when the page leaves for another one. */
  readonly ready: Promise<void>;
  /** Resolves when the page may leave by itself. A call isn't ended because of what happens in another window. */
  untilFree: () => Promise<void> = async () => {};
  #reportReady!: () => void;
  /** the window that covers a page whose user has gone */
  #closeWindow?: () => void;

  constructor(private readonly services: Needs) {
    this.ready = new Promise((resolve) => {
      this.#reportReady = resolve;
    });
  }

  async begin(areKeysOpen: Promise<void>): Promise<void> {
    const { configPromise } = this.services.user;
    const isKnown = !configPromise || (await this.#awaitUser(configPromise));
    await areKeysOpen;
    if (!isKnown || !this.checkKeys()) return;
    this.#finish();
    this.#tellOfLostStorage();
    this.services.user.onKeysChanged(() => this.leaveIfReplaced());
  }

  /** The user's private key isn't on this device: the page is leaving. */
  get isKeyMissing(): boolean {
    const { user } = this.services;
    return isOwnVisit(user) && !user.getUserPrivateData();
  }

  /** The user of this page has signed out, or somebody else has signed in, in another window or before the browser
   *  brought this one back: what it shows and sends is no longer theirs. Answers whether it is so. */
  leaveIfReplaced(): boolean {
    const isReplaced = this.isKeyMissing && !this.services.page.isStorageLost;
    if (isReplaced) void this.untilFree().then(() => this.#leave());
    else if (this.#uncover()) {
      // The same user is back, and all that they had typed is still there.
      stored.isKeyGone.remove();
      void this.services.pageLife.catchUp();
    }
    return isReplaced;
  }

  /** Without the private key nobody can read their messages: sign-in brings it. */
  checkKeys(): boolean {
    const { page, site, user } = this.services;
    // This browser loses the key again on the way back from the sign-in page.
    if (!isOwnVisit(user) || user.checkUserKeys() || page.isStorageLost) return true;
    site.redirectToLogin(true);
    return false;
  }

  /** The browser asks whether what was typed may get lost. Whoever stays can do nothing before they have signed in again. */
  #leave(): void {
    const { page, site, user } = this.services;
    if (!this.isKeyMissing) return;
    const leaveAgain = () => this.#uncover() && this.leaveIfReplaced();
    this.#closeWindow ??= openWindow(SignedOutWindow, { onClose: leaveAgain });
    if (user.isReplaced()) {
      stored.refreshData.write(true);
      page.reload();
      return;
    }
    // Somebody may be signing in there right now: the sign-in page of this window must not remove their key.
    stored.isKeyGone.write('true');
    site.redirectToLogin(true);
  }

  /** Answers whether the page was covered. */
  #uncover(): boolean {
    const closeWindow = this.#closeWindow;
    this.#closeWindow = undefined;
    closeWindow?.();
    return closeWindow !== undefined;
  }

  /** Answers false when the page leaves. */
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

  /** The user of an earlier start, who may still read what the device has. */
  #takeKnownUser(): boolean {
    const { page, user } = this.services;
    const known = user.readKnownData();
    if (!known?.id) return false;
    user.apply(known);
    // From here on the page is one that started with what the device has, and asks again.
    user.configPromise = undefined;
    void callHook(this.services, 'getConfigFromCache', page.storage);
    return true;
  }

  #finish(): void {
    // Whoever sees the records of a special user may also write them.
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
