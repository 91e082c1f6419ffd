/*
 * Defines the views of the second factor, each as an id with a screen that is imported only when
 * its function is called. Only the login view creates its own model here; `SmsMfaSetupController`,
 * for example, passes a view model when it navigates.
 */
import { defineView } from '../views/define-view';
import { LoginViews } from '../views/login-views';

export const mfaLoginView = defineView({
  id: LoginViews.mfaLoginView,
  screen: () => import('./login/MfaLoginScreen.vue'),
  modelName: 'mfaLoginViewModel',
  createModel: ({ mfaController }) => mfaController.getMfaLoginViewModel(),
});

export const keyView = defineView({
  id: LoginViews.mfaKeyView,
  screen: () => import('./authenticator/KeyScreen.vue'),
});

export const enterKeyView = defineView({
  id: LoginViews.mfaEnterKeyView,
  screen: () => import('./code/AuthenticatorCodeScreen.vue'),
});

export const doneView = defineView({
  id: LoginViews.mfaDoneView,
  screen: () => import('./done/DoneScreen.vue'),
});

export const enterPhoneView = defineView({
  id: LoginViews.mfaPhoneEnterView,
  screen: () => import('./text-message/PhoneScreen.vue'),
});

export const confirmSmsView = defineView({
  id: LoginViews.mfaConfirmSmsView,
  screen: () => import('./code/SmsCodeScreen.vue'),
});

/**
 * Shares its screen with `doneView`, but has its own id. A change to `DoneScreen.vue` therefore
 * affects both.
 */
export const smsDoneView = defineView({
  id: LoginViews.mfaSmsDoneView,
  screen: () => import('./done/DoneScreen.vue'),
});
