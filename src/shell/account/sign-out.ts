import { texts } from '../../localization';
import { isSignedOut } from '../requests/request-error';
import type { ShellServices } from '../services';
import { stored } from '../storage/keys';

/** Ends the session. The private key is deleted first, so that the next start asks for a sign-in even if a later step
 *  fails. */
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

  /** Ends the session on the service, then opens the phone's sign-in page. */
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

  /** Ends the session by opening the site's page "/logout", even if the notifications couldn't be turned off. Without a
   *  connection, that page isn't opened. */
  async leaveWeb(): Promise<void> {
    const { app, dialogs, page, site, userStart, webNotifications } = this.services;
    app.showLoading();
    // Deletes only our copy of the session cookie. The browser still has the cookie itself, which the site needs to end
    // the session.
    stored.sessionCookie.remove();
    try {
      await webNotifications.signOut();
    } finally {
      app.hideLoading();
      // Without a connection, the browser would show an error page in place of "/logout".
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
