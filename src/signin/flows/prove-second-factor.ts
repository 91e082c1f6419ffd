import type { LoginResult } from '../../platform/identity/security-key-service';
import { askForCode } from '../second-factor/ask-for-code';
import type { SignInServices } from '../services';
import { SignInError } from '../sign-in-error';
import type { SignInData } from '../user-data';

/** Completes the sign-in with an identity token. If `isDeviceRemembered` is true, later sign-ins on this device need
 *  no code. */
type Finish<Result> = (token: string, isDeviceRemembered: boolean) => Promise<Result>;

/** Asks for the code of the second factor, then completes the sign-in. */
export async function proveSecondFactor<Result = SignInData>(
  required: Exclude<LoginResult, { success: true }>,
  services: SignInServices,
  finish: Finish<Result>,
  /** Called with the result. If `goOn` is given, the promise of `proveSecondFactor` resolves with undefined instead of
   *  the result. */
  goOn?: (result: Result) => unknown,
): Promise<Result | undefined> {
  const { identity, visitor } = services;
  const keys = await identity.load();
  const { email, password } = visitor;
  let { cognitoUser } = required;
  let token = '';
  let isRemembered = false;

  return new Promise((resolve, reject) => {
    const question = {
      required,
      async answer(code: string) {
        token = await keys.checkLoginCode(cognitoUser, code, required.mfaType);
      },
      async askAgain() {
        const answer = await keys.loginCognitoUser(email, password);
        if (!answer.success) cognitoUser = answer.cognitoUser;
      },
      async rememberDevice() {
        await keys.rememberDevice(cognitoUser);
        isRemembered = true;
      },
      async next() {
        const result = await finish(token, isRemembered);
        resolve(goOn ? undefined : result);
        return () => goOn?.(result);
      },
      onBack: () => reject(new SignInError('mfa_login_cancel')),
    };
    askForCode(question, services).catch(reject);
  });
}
