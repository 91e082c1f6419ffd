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

/** Settles who uses the page. No section shows before. */
export class UserStart {
  isReady = false;
  /** Stays pending when the page leaves for another one. */
  readonly ready: Promise<void>;
  /** Resolves when the page may leave by itself. A call isn't ended because of what happens in another window. */
  untilFree: () => Promise<void> = async () => {};
  #reportReady!: () => void;
  /** What waits for the user's private key. */
  readonly #keyless: (() => void)[] = [];
  /** The page shows nothing until its user is back. */
  #absence?: { isOver: Promise<void>; end: () => void };
  /** Nothing unfinished may hold the page any more. */
  #isGivenUp = false;

  constructor(private readonly services: Needs) {
    // A window asks its listeners in the order in which they came: later than now, it would have been held already.
    addEventListener('beforeunload', (event) => {
      if (this.#isGivenUp) event.stopImmediatePropagation();
    });
    this.ready = new Promise((resolve) => {
      this.#reportReady = resolve;
    });
  }

  async begin(areKeysOpen: Promise<void>): Promise<void> {
    const { configPromise } = this.services.user;
    // Who is sent to the sign-in page leaves no key behind, so it has to be open by then.
    await Promise.allSettled([configPromise, areKeysOpen]);
    const isKnown = !configPromise || (await this.#awaitUser(configPromise));
    if (!isKnown || !this.#checkKeys(Boolean(configPromise))) return;
    this.#finish();
    this.#tellOfLostStorage();
    this.services.user.onKeysChanged(() => this.leaveIfReplaced());
  }

  /** The user's private key isn't on this device: the page is leaving. */
  get isKeyMissing(): boolean {
    const { user } = this.services;
    return isOwnVisit(user) && !user.getUserPrivateData();
  }

  /** Who has signed out takes the key along, and their page goes on asking until it has left. Resolves when they are back. */
  async untilKeyIsBack(): Promise<void> {
    if (this.isReady && this.isKeyMissing && !this.services.page.isStorageLost)
      await new Promise<void>((resolve) => this.#keyless.push(resolve));
  }

  /** The page shows nothing, as nobody is signed in any more. */
  get isUserGone(): boolean {
    return this.#absence !== undefined;
  }

  /** The user of this page has signed out, or somebody else has signed in, in another window or before the browser
   *  brought this one back: what it shows and sends is no longer theirs. Answers whether it is so. */
  leaveIfReplaced(): boolean {
    const isReplaced = this.isKeyMissing && !this.services.page.isStorageLost;
    if (isReplaced) void this.#leave();
    else this.#absence?.end();
    return isReplaced;
  }

  /** Nobody is signed in any more, so the page shows nothing more. It opens the sign-in page, unless something unfinished
   *  would end with it: its owner reads so first. Without a connection a browser can't open it yet. Resolves when they are
   *  back. `key`: the user's when the session was found to be over. */
  async signInAgain(
    key: UserPrivateData | null,
    openSignIn = () => this.services.site.redirectToLogin(true),
  ): Promise<void> {
    const { page, pageLife, site } = this.services;
    if (!this.#isKeyNewerThan(key)) await this.untilFree();
    // Whoever has signed in in another window by now would be signed out again. The page reads what it couldn't.
    if (this.#isKeyNewerThan(key)) return void pageLife.catchUp();
    if (!this.#absence) {
      const stays = isPageHeld() || !(page.isNativeShell || site.isOnLine());
      this.#absence = this.#hide(stays ? this.#offer(openSignIn) : undefined);
      if (!stays) openSignIn();
    }
    await this.#absence.isOver;
  }

  /** Somebody has signed in since the user had this one. */
  #isKeyNewerThan(key: UserPrivateData | null): boolean {
    const { user } = this.services;
    return this.isKeyMissing ? user.isReplaced() : user.getUserPrivateData() !== key;
  }

  /** What is unfinished waits while its owner signs in in a second window. Neither a phone nor a browser that keeps nothing
   *  has one whose sign-in would be heard of here. */
  #offer(openSignIn: () => void): CoverOffer {
    const { page, site } = this.services;
    if (!page.isNativeShell && !page.isStorageLost)
      return { text: texts.unfinishedIsKept, onSignIn: () => site.openSignInWindow() };
    const onSignIn = () => {
      this.#isGivenUp = true;
      openSignIn();
    };
    return { text: texts.unfinishedIsLost, onSignIn };
  }

  /** For somebody else. Nothing that the last user left unfinished holds the page. */
  async startAnew(): Promise<void> {
    await this.untilFree();
    this.#absence ??= this.#hide();
    this.#isGivenUp = true;
    // What the device knows may be of either.
    stored.refreshData.write(true);
    this.services.page.reload();
  }

  /** Without the private key nobody can read their messages: sign-in brings it. */
  #checkKeys(isNamedByService: boolean): boolean {
    const { page, user } = this.services;
    // This browser loses the key again on the way back from the sign-in page.
    if (!isOwnVisit(user) || user.checkUserKeys() || page.isStorageLost) return true;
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
