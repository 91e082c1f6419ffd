/*
 * Lets scripts start the steps of the second factor with plain calls. Each function written out
 * here hands its first step to `follow`, which runs the chain to its end and shows an error
 * instead of passing it on. The returned promise therefore resolves without a value, whether the
 * steps succeed or fail.
 */
import type { CodeRequired, MfaType } from '../../platform/identity/password-sign-in';
import type { SignInServices } from '../../signin';
import type { Credentials } from '../../signin/second-factor/mfa-controller';
import { shareMembers } from './share-members';

/** Adapter that lets scripts change the second factor of the sign-in. */
export function publicMfaController(services: SignInServices, loginService: object): object {
  const { mfaController, messages } = services;
  // Read once, when the object is built. A value assigned to `setup` later doesn't appear in
  // `members`.
  const { mfaMethod, shouldRevokeDevices } = mfaController.setup;
  // Runs all steps. Each function of `mfaController` runs only one step, and may return the next one as a function.
  const follow = async (step: unknown) => {
    try {
      let next = step;
      // If `signIn` returns a function, that function runs next, and the loop ends at the first
      // result that is no function.
      while (typeof next === 'function') next = await next();
    } catch (error) {
      messages.showError(error);
    }
  };
  const members = {
    service: loginService,
    mfaType: mfaMethod?.mfaType,
    shouldEnableMfa: mfaMethod?.isChecked,
    shouldRevokeDevices,
    onLogin: (email: string, password: string) => follow(() => mfaController.signIn({ email, password })),
    gotToAuthenticateWithCode: (
      mfaType: MfaType,
      codeDeliveryDetails: CodeRequired['codeDeliveryDetails'],
      credentials: Credentials,
    ) => {
      // Puts the script's separate arguments back into the single answer that `askForCode` takes.
      const required: CodeRequired = { success: false, mfaCodeRequired: true, mfaType, codeDeliveryDetails };
      return follow(() => mfaController.askForCode(required, credentials));
    },
    continueMfaSetup: () => follow(() => mfaController.continueMfaSetup()),
    revokeDevices: () => follow(() => mfaController.revokeDevices()),
  };
  shareMembers(members, mfaController, 'mfaHelper', 'getMfaLoginViewModel', 'prepareLocalStorage', 'updateProfile');
  return members;
}
