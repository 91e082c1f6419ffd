import { texts } from '../../localization';
import { isSignedOut } from '../requests/request-error';
import type { ShellServices } from '../services';
import { stored } from '../storage/keys';

/** Ends the session. The private key goes first: whatever fails later, the next start asks for a sign-in. */
export class SignOut {
  constructor(
    private readonly services: Pick<
      ShellServices,
      'app' | 'dialogs' | 'moduleService' | 'page' | 'requests' | 'site' | 'user' | 'userStart' | 'webNotifications'
    >,
  ) {}

  async start(force: boolean): Promise<void> {
    const { app, moduleService, page, user, webNotifications } = this.services;
    const record = { cancelLogout: false };
    if (!force) moduleService.trigger('beforeLogout', record);
    if (record.cancelLogout) return;
    user.clearUserPrivateData();
    stored.appInfo.remove();
    if (!page.isNativeShell) return this.leaveWeb();
    app.showLoading();
    try {
      await webNotifications.signOut();
    } catch (error) {
      if (!isSignedOut(error)) return this.#stay();
    }
    await this.leavePhone();
  }

  /** The session ends at the service, then the phone's sign-in page opens. */
  async leavePhone(): Promise<void> {
    const { app, requests, site } = this.services;
    try {
      await requests.ajax(site.getLogoutUrl(), { reply: 'text' });
    } catch (error) {
      if (!isSignedOut(error)) return this.#stay();
    }
    app.hideLoading();
    stored.sessionCookie.remove();
    site.redirectToLogin();
  }

  /** The site ends the session, whether or not the browser could be signed off from notifications. */
  async leaveWeb(): Promise<void> {
    const { app, dialogs, page, site, userStart, webNotifications } = this.services;
    app.showLoading();
    // The browser's cookie is what the site knows the session by.
    stored.sessionCookie.remove();
    try {
      await webNotifications.signOut();
    } finally {
      app.hideLoading();
      // Without a connection the browser would show a page of its own. The records are nobody's to read all the same.
      if (site.isOnLine()) page.openPage('/logout');
      else if (!userStart.isUserGone)
        void dialogs.showMessage(texts.offlineModeMessage, () => userStart.leaveIfReplaced());
    }
  }

  #stay(): void {
    this.services.app.hideLoading();
    void this.services.dialogs.showMessage(texts.offlineModeMessage);
  }
}
