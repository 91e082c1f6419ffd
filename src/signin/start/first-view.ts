import { askScript } from '../../toolkit';
import { features } from '../features';
import { getCurrentParams } from '../page-address';
import { pageValues } from '../page-values';
import type { SignInServices } from '../services';
import { type LoginViewId, LoginViews } from '../views/login-views';

/** Returns the first of these views that applies: the form to fill in before the sign-in (unless it is skipped), the
 *  main view if the link contains data for a new account, the view that a clinic's script chooses, the `firstView`
 *  of one of the `features`, the main view. */
export function getInitialView(services: SignInServices, skipForm = false): LoginViewId {
  const { appRequests, specificService } = services;
  const { creationDataId, familyInvitationCode, precreationData } = getCurrentParams();
  const isOnItsWay = skipForm || appRequests.getAppRequest('open-unread-messages', true);
  if (pageValues.beforeLoginForm && !isOnItsWay) return LoginViews.beforeLoginForm;
  if (creationDataId || (familyInvitationCode && precreationData)) return LoginViews.loginMain;
  const custom = askScript(() => specificService.getCustomInitialView());
  if (custom) return custom;
  for (const { firstView } of features) {
    const view = firstView?.(services);
    if (view) return view;
  }
  return LoginViews.loginMain;
}
