import type { SignInFeature } from '../feature';
import { withOwnModel } from '../views/define-view';
import { LoginViews } from '../views/login-views';
import { AccountActivationViewModel } from './account-activation-view-model';
import { isActivationPage, readActivationProfile } from './activation-profile';
import { activateAccountView } from './views';

export const activation: SignInFeature = {
  views: [withOwnModel(activateAccountView, 'accountActivationViewModel', AccountActivationViewModel)],
  // The account that signs in takes over the prepared profile that the page's address names.
  start: ({ visitor }) => visitor.setResetAccountId(readActivationProfile().userId),
  firstView: () => (isActivationPage() ? LoginViews.activateAccount : undefined),
};
