import { config } from '../../config';
import { texts } from '../../localization';
import type { Address, ApiPath, ApiRoot } from '../requests/operations';
import type { ShellServices } from '../services';
import { stored } from '../storage/keys';
import { isOwnVisit } from '../user/own-visit';
import { CLOSES } from './sign-in-window';
import { findSiteRoot } from './site-root';
import { takeStartMode } from './start-mode';

/** The phone's application adds it to the name of its web view. */
const SHELL_MARK = 'VemoraShell';

/** The service's site: its addresses, whether it can be reached, and the ways to its other pages. */
export class Site {
  /** scheme and host */
  readonly root = findSiteRoot(stored.vemoraUrl.read(), location);
  readonly apiRoot: ApiRoot;
  /** milliseconds by which tests slow the service down */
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
    // A share that the phone's application shows in a window of its own, without its plugins.
    if (user.isShare && nativeShell.device.system === 'android' && navigator.userAgent.endsWith(SHELL_MARK))
      return true;
    return config.___onLine ?? navigator.onLine;
  }

  /** Adds what the service needs to know in share mode and in slow tests. */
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

  /** The session is over. The browser may still have its cookie, by which a site would lead back here. Several failures can
   *  ask for it at once. */
  redirectToStart(): void {
    if (this.#isLeaving) return;
    this.#isLeaving = true;
    this.#leaveFor('index.html', true);
  }

  /** `noRedirect`: whoever is signed in isn't sent straight back. */
  redirectToLogin(noRedirect = false): void {
    this.#leaveFor(`login.${texts._language}.html`, noRedirect);
  }

  /** A desktop browser without the desktop edition's address: the site sends it to the right one, and the browser keeps
   *  what follows "#" on the way. Answers whether the page leaves. */
  leaveWrongEdition(): boolean {
    const { nativeShell, page, user } = this.services;
    const isDesktop = !page.isNativeShell && !nativeShell.device.system;
    const isWrong = isDesktop && !page.isDesktopApp && isOwnVisit(user);
    if (isWrong) page.replacePage(`/${page.hash()}`);
    return isWrong;
  }

  /** For a page that waits for its user. The window closes by itself once somebody has signed in there. */
  openSignInWindow(): void {
    const isOpen = window.open(this.#signInAddress('noredirect=true', CLOSES));
    if (!isOpen) this.redirectToLogin(true);
  }

  #leaveFor(nativePage: string, noRedirect: boolean): void {
    const { page } = this.services;
    if (page.isNativeShell) {
      page.replacePage(nativePage);
      return;
    }
    stored.removeStartMode.remove();
    // Whoever has a bookmark of that address stays signed in.
    if (noRedirect) stored.isKeyGone.write('false');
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
