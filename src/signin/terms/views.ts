import { defineView } from '../views/define-view';
import { LoginViews } from '../views/login-views';

export const termsView = defineView({
  id: LoginViews.termsAndConditions,
  screen: () => import('./TermsScreen.vue'),
});

export const acceptTermsView = defineView({
  id: LoginViews.acceptTermsAndConditions,
  screen: () => import('./AcceptTermsScreen.vue'),
});

/** View with a document, for phones only. On larger screens, the document opens in a window over the form. */
export const termsDocumentView = defineView({
  id: LoginViews.termsAndConditionsPopupMobile,
  screen: () => import('./TermsDocumentScreen.vue'),
});
