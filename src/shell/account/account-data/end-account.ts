import { texts } from '../../../localization';
import { asOffline, isRefused, isSignedOut, RequestError } from '../../requests/request-error';
import { forgetLastUser } from '../../storage/forget-user';
import { stored } from '../../storage/keys';
import type { AccountServices } from '../account-actions';

/** Time-out in milliseconds: deleting all records of a patient takes the service long. */
const PATIENCE = 60_000;

/** Deletes the account on the service, then the user's data on this device. */
export async function endAccount(services: AccountServices): Promise<void> {
  const { app, dialogs, requests, site, user, webNotifications } = services;
  // Stops the event stream first, because the stream of a deleted account would fail and reconnect for ever.
  webNotifications.stop(true);
  app.showLoading();
  const account = { amazonIdentityId: user.getUserPrivateData()?.id, userEmail: stored.userEmail.read() };
  try {
    await requests.postJSON('removePersonalData', account, { addPrivateKey: true, reply: 'text', timeout: PATIENCE });
  } catch (error) {
    if (isRefused(error) || !(await hasSessionEnded(user))) {
      app.hideLoading();
      webNotifications.start(true);
      return void dialogs.showMessage(refusalOf(error));
    }
  }
  await forgetUser(services);
  app.hideLoading();
  site.redirectToLogin(true);
}

/** Resolves with whether the session has ended. If the reply to the deletion request is lost, an ended session shows
 *  that the account has been deleted. */
async function hasSessionEnded(user: AccountServices['user']): Promise<boolean> {
  try {
    await user.getRefreshPromise();
    return false;
  } catch (error) {
    return isSignedOut(error);
  }
}

function refusalOf(error: unknown): unknown {
  const { status, replyText } = error instanceof RequestError ? error : { status: undefined, replyText: '' };
  if (status === 400 && replyText) return replyText;
  return status === 0 || isSignedOut(error) ? asOffline(error) : texts.generalError;
}

async function forgetUser({ page, user, webNotifications }: AccountServices): Promise<void> {
  // If the browser stayed registered for this account's notifications, it couldn't be registered for the next user.
  if (!page.isNativeShell) await webNotifications.signOut();
  webNotifications.setBadge(0);
  user.clearUserPrivateData();
  stored.userEmail.remove();
  await forgetLastUser(user.id);
}
