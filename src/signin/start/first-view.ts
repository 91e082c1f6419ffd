/*
 * Chooses the view with which the sign-in page opens; the first rule that matches wins, and the
 * main view is the fallback.
 */
import { askScript } from '../../toolkit';
import { features } from '../features';
import { getCurrentParams } from '../page-address';
import { pageValues } from '../page-values';
import type { SignInServices } from '../services';
import { type LoginViewId, LoginViews } from '../views/login-views';

export function getInitialView(services: SignInServices, skipForm = false): LoginViewId {
  const { appRequests, specificService } = services;
  const { creationDataId, familyInvitationCode, precreationData } = getCurrentParams();
  // Either reason passes over the form only. The invitation, the custom view and the features are
  // still asked.
  const isOnItsWay = skipForm || appRequests.getAppRequest('open-unread-messages', true);
  if (pageValues.beforeLoginForm && !isOnItsWay) return LoginViews.beforeLoginForm;
  // The link contains data for a new account.
  if (creationDataId || (familyInvitationCode && precreationData)) return LoginViews.loginMain;
  const custom = askScript(() => specificService.getCustomInitialView());
  if (custom) return custom;
  // The order of `features` matters, because the first one that returns a view ends the search.
  for (const { firstView } of features) {
    const view = firstView?.(services);
    if (view) return view;
  }
  return LoginViews.loginMain;
}
