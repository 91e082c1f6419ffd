import { config } from '../../config';
import { texts } from '../../localization';
import type { Address, ApiPath, ApiRoot } from '../requests/operations';
import type { ShellServices } from '../services';
import { stored } from '../storage/keys';
import { isOwnVisit } from '../user/own-visit';
import { CLOSES } from './sign-in-window';
import { findSiteRoot } from './site-root';
import { takeStartMode } from './start-mode';

/** added by the phone's application to the user agent of its web view */
const SHELL_MARK = 'VemoraShell';

/** Site of the service: its addresses, whether it can be reached, and redirects to its other pages. */
export class Site {
  /** scheme and host of the service */
  readonly root = findSiteRoot(stored.vemoraUrl.read(), location);
  readonly apiRoot: ApiRoot;
  /** milliseconds by which the service delays its replies, for tests */
  readonly delayTime: number;
  readonly #startMode: string;
  #isLeaving = false;

  constructor(private readonly services: Pick<ShellServices, 'nativeShell' | 'page' | 'user'>) {
    const { isNativeShell, query } = services.page;
    this.apiRoot = `${isNativeShell ? this.root : ''}/api/v1/`;
    this.delayTime = !isNativeShell && query.includes('delay') ? (stored.delayTime.read() ?? 3000) : 0;
    this.#startMode = isNativeShell ? '' : takeStartMode();
  }

  isOnLine(): boolean {
    const { nativeShell, page, user } = this.services;
    if (page.isNativeShell) return nativeShell.isOnline();
    if (page.query.includes('online')) return true;
    // On Android, the application's window for shared records can't check the connection.
    if (user.isShare && nativeShell.device.system === 'android' && navigator.userAgent.endsWith(SHELL_MARK))
      return true;
    return config.___onLine ?? navigator.onLine;
  }

  prepareUrl(url: string): string {
    const { page, user } = this.services;
    const parameters: string[] = [];
    if (user.isShare) {
      parameters.push(`shareId=${encodeURIComponent(user.id ?? '')}`);
      if (page.isNativeShell) parameters.push('isPhoneGap=true');
    }
    if (this.delayTime) parameters.push(`delayTime=${this.delayTime}`);
    if (!parameters.length) return url;
    return `${url}${url.includes('?') ? '&' : '?'}${parameters.join('&')}`;
  }

  apiUrl(path: ApiPath): Address {
    return this.prepareUrl(this.apiRoot + path) as Address;
  }

  getLogoutUrl(): Address {
    return `${this.root}/m-logout`;
  }

  getSharePublicUrl(shareId: string): string {
    return `${this.root}/shares/${shareId}`;
  }

  /** Called when the session has ended. */
  redirectToStart(): void {
    // Several requests can fail when a session ends, but the page is left only once.
    if (this.#isLeaving) return;
    this.#isLeaving = true;
    this.#leaveFor('index.html', true);
  }

  /** Opens the sign-in page. If `noRedirect` is true, that page stays open even for a user who is still signed in. */
  redirectToLogin(noRedirect = false): void {
    this.#leaveFor(`login.${texts._language}.html`, noRedirect);
  }

  /** Opens the desktop version if a desktop browser shows the phone version. */
  leaveWrongEdition(): boolean {
    const { nativeShell, page, user } = this.services;
    const isDesktop = !page.isNativeShell && !nativeShell.device.system;
    const isWrong = isDesktop && !page.isDesktopApp && isOwnVisit(user);
    // "/" redirects to the desktop version. Browsers keep the hash in a redirect.
    if (isWrong) page.replacePage(`/${page.hash()}`);
    return isWrong;
  }

  /** Opens the sign-in page in a second window, because this page has unsaved work. That window closes after the
   *  sign-in. */
  openSignInWindow(): void {
    this.services.user.clearUserPrivateData();
    const isOpen = window.open(this.#signInAddress('noredirect=true', CLOSES));
    if (!isOpen) this.redirectToLogin(true);
  }

  #leaveFor(nativePage: string, noRedirect: boolean): void {
    const { page, user } = this.services;
    if (page.isNativeShell) {
      page.replacePage(nativePage);
      return;
    }
    stored.removeStartMode.remove();
    // The sign-in page opens the application again if it finds the user's private key. With `noRedirect`, the key is
    // deleted, so the sign-in page stays open.
    if (noRedirect) user.clearUserPrivateData();
    page.replacePage(this.#signInAddress(noRedirect && 'noredirect=true'));
  }

  #signInAddress(...wishes: (string | false)[]): string {
    const { isDesktopApp } = this.services.page;
    const query = [...wishes, isDesktopApp && 'desktop=1', this.#startMode && `startMode=${this.#startMode}`].filter(
      Boolean,
    );
    return `/m-login/${query.length ? '?' : ''}${query.join('&')}`;
  }
}
