/*
 * Registers the views of the second factor and creates the `MfaController` that other sign-in code
 * reaches through the services.
 */
import type { SignInFeature } from '../feature';
import { LoginViews } from '../views/login-views';
import { MfaController } from './mfa-controller';
import { confirmSmsView, doneView, enterKeyView, enterPhoneView, keyView, mfaLoginView, smsDoneView } from './views';

declare module '../services' {
  interface SignInServices {
    mfaController: MfaController;
  }
}

export const secondFactor: SignInFeature = {
  views: [mfaLoginView, keyView, enterKeyView, doneView, enterPhoneView, confirmSmsView, smsDoneView],
  start(services) {
    services.mfaController = new MfaController(services);
  },
  // Needs `start` to have run, because it reads the controller stored there. A requested change
  // opens the password form first.
  firstView({ mfaController: { setup } }) {
    return setup.mfaMethod || setup.shouldRevokeDevices ? LoginViews.mfaLoginView : undefined;
  },
};
