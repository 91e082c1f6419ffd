import type { SignInFeature } from '../feature';
import { withOwnModel } from '../views/define-view';
import { LoginViews } from '../views/login-views';
import { AccountActivationViewModel } from './account-activation-view-model';
import { isActivationPage, readActivationProfile } from './activation-profile';
import { activateAccountView } from './views';

export const activation: SignInFeature = {
  views: [withOwnModel(activateAccountView, 'accountActivationViewModel', AccountActivationViewModel)],
  // Lets the patient's new account take over a profile that a clinic has prepared, if the link names one.
  start: ({ visitor }) => visitor.setResetAccountId(readActivationProfile().userId),
  firstView: () => (isActivationPage() ? LoginViews.activateAccount : undefined),
};
