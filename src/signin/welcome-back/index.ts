/*
 * Chooses the greeting for a returning user by the provider kept from the last sign-in.
 * `firstView` maps that provider to a view id, while `views` couples the view that has this id
 * with the view model class for its login. A provider therefore needs an entry in both places.
 */
import { stored } from '../../shell/storage/keys';
import type { SignInFeature } from '../feature';
import { withOwnModel } from '../views/define-view';
import { type LoginViewId, LoginViews } from '../views/login-views';
import { AmazonSignOutViewModel } from './amazon-view-model';
import { NobrixSignOutViewModel, nobrixAddress } from './nobrix-view-model';
import { AppleSignOutViewModel, FacebookSignOutViewModel, GoogleSignOutViewModel } from './provider-view-models';
import { amazonView, appleView, facebookView, googleView, nobrixView } from './views';

/** Views by the provider of the last sign-in. */
const viewByProvider: Record<string, LoginViewId | undefined> = {
  google: LoginViews.google,
  facebook: LoginViews.facebook,
  apple: LoginViews.apple,
  amazon: LoginViews.amazon,
  nobrix: LoginViews.nobrix,
};

export const welcomeBack: SignInFeature = {
  views: [
    withOwnModel(googleView, 'googleSignOutViewModel', GoogleSignOutViewModel),
    withOwnModel(facebookView, 'facebookSignOutViewModel', FacebookSignOutViewModel),
    withOwnModel(appleView, 'appleSignOutViewModel', AppleSignOutViewModel),
    withOwnModel(amazonView, 'amazonSignOutViewModel', AmazonSignOutViewModel),
    withOwnModel(nobrixView, 'nobrixSignOutViewModel', NobrixSignOutViewModel),
  ],
  firstView() {
    // The provider is read at each call, not when the module loads. A provider without an entry in
    // the map gives undefined, while "google" gives `LoginViews.google`.
    const view = viewByProvider[stored.provider.read() ?? ''];
    // Without the partner's address, the only button of this view would lead nowhere. So the page begins with another
    // view.
    return view === LoginViews.nobrix && !nobrixAddress() ? undefined : view;
  },
};
