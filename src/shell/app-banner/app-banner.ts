import { ObservableObject } from '../../toolkit';
import { getAppStoreLink } from '../helpers/app-store';
import type { ShellServices } from '../services';
import { stored } from '../storage/keys';

/** Invites those who use the site on a phone to the application. */
export class AppBanner extends ObservableObject {
  isClosed = stored.disableAppBanner.read() === 'true';

  constructor(private readonly services: Pick<ShellServices, 'links' | 'nativeShell' | 'page' | 'user'>) {
    super();
  }

  get isVisible(): boolean {
    const { page, user } = this.services;
    const isMobileWeb = !page.isNativeShell && !page.isDesktopApp;
    return isMobileWeb && !this.isClosed && !user.isTestUser && this.#link !== '';
  }

  /** It comes back with the next start, except where developers see it all day. */
  close(): void {
    this.isClosed = true;
    if (location.hostname === 'localhost') stored.disableAppBanner.write('true');
  }

  open(): void {
    this.services.links.openLink(this.#link);
  }

  get #link(): string {
    return getAppStoreLink(this.services.nativeShell.device);
  }
}
