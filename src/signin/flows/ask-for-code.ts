import { texts } from '../../localization';
import type { LoginResult } from '../../platform/identity/security-key-service';
import { type EnteredCode, loadCodeSteps } from '../second-factor/code-step';
import type { SignInServices } from '../services';
import { SignInError } from '../sign-in-error';
import type { SignInData } from '../user-data';

/** Completes the sign-in with an identity token; tells whether the device was remembered. */
type Finish = (token: string, isDeviceRemembered: boolean) => Promise<SignInData>;

/** Shows the view for the code of the second factor until the sign-in is complete or the user goes back. Each step that
 *  succeeded stays done: after a failure the button repeats only the rest. */
export async function askForCode(
  required: Exclude<LoginResult, { success: true }>,
  services: SignInServices,
  finish: Finish,
): Promise<SignInData> {
  const { identity, messages, navigation, visitor } = services;
  const [keys, steps] = await Promise.all([identity.load(), loadCodeSteps()]);
  const entry = steps[required.mfaType](required, services);
  const { viewModel } = entry;
  const { email, password } = visitor;
  let { cognitoUser } = required;
  let token: string | undefined;
  let isRemembered = false;
  let isCancelled = false;

  const signIn = async ({ key, shouldRememberDevice }: EnteredCode): Promise<SignInData | undefined> => {
    token ??= await keys.checkLoginCode(cognitoUser, key, required.mfaType);
    if (shouldRememberDevice && !isRemembered) {
      await keys.rememberDevice(cognitoUser);
      isRemembered = true;
    }
    return isCancelled ? undefined : finish(token, isRemembered);
  };

  const sendAgain = async () => {
    const answer = await keys.loginCognitoUser(email, password);
    if (!answer.success) cognitoUser = answer.cognitoUser;
    messages.showMessage(texts.clientMfaCodeSent);
  };

  return new Promise((resolve, reject) => {
    viewModel.bind('next', (code) =>
      viewModel.submit(async () => {
        const data = await signIn(code);
        if (data) resolve(data);
      }),
    );
    viewModel.bind('resendCodeEvent', () => void sendAgain().catch((error) => messages.showError(error)));
    viewModel.bind('back', () => {
      isCancelled = true;
      reject(new SignInError('mfa_login_cancel'));
    });
    navigation.navigate(entry);
  });
}
