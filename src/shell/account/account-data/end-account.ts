import { texts } from '../../../localization';
import { asOffline, isRefused, isSignedOut, RequestError } from '../../requests/request-error';
import { forgetLastUser } from '../../storage/forget-user';
import { stored } from '../../storage/keys';
import type { AccountServices } from '../account-actions';

/** The service has all records of the patient to delete. */
const PATIENCE = 60_000;

/** Deletes the account at the service and then all that the device keeps of the user, and of nobody else. While the account
 *  is still there, nothing is lost and the page goes on. */
export async function endAccount(services: AccountServices): Promise<void> {
  const { app, dialogs, requests, site, user, webNotifications } = services;
  // The stream of an account that no longer exists would fail and try again for ever.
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

/** The account takes its sessions along, also when the answer to its deletion gets lost. */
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
  // A browser that stays registered for this account would never be for the next one.
  if (!page.isNativeShell) await webNotifications.signOut();
  webNotifications.setBadge(0);
  user.clearUserPrivateData();
  stored.userEmail.remove();
  await forgetLastUser(user.id);
}
