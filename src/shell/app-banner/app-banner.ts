import { ObservableObject } from '../../toolkit';
import { getAppStoreLink } from '../helpers/app-store';
import type { ShellServices } from '../services';
import { stored } from '../storage/keys';

/** Banner on the mobile website, with a link to the phone's application. */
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

  /** Closes the banner until the next start. On a developer's machine it stays closed. */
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
