import type { SignInFeature } from '../feature';
import { withOwnModel } from '../views/define-view';
import { LoginViews } from '../views/login-views';
import { AccountActivationViewModel } from './account-activation-view-model';
import { isActivationPage, readActivationProfile } from './activation-profile';
import { activateAccountView } from './views';

export const activation: SignInFeature = {
  views: [withOwnModel(activateAccountView, 'accountActivationViewModel', AccountActivationViewModel)],
  // The page's address can name a profile that a clinic has prepared for the patient. The account that signs in gets
  // this profile, no matter which view is shown first.
  start: ({ visitor }) => visitor.setResetAccountId(readActivationProfile().userId),
  firstView: () => (isActivationPage() ? LoginViews.activateAccount : undefined),
};
