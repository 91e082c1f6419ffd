import { texts } from '../../localization';
import { codeOf } from '../../platform/identity/identity-error';
import type { CodeRequired } from '../../platform/identity/password-sign-in';
import type { Step } from '../../toolkit';
import type { SignInServices } from '../services';
import { type EnteredCode, loadCodeSteps } from './code-step';
import { resumable } from './resumable';

/** Second factor of one sign-in: the request for a code, and the functions that handle the code. */
interface CodeQuestion {
  required: CodeRequired;
  answer(code: string): Promise<unknown>;
  /** Sends the password again, so that the user pool begins a new request for a code. If codes come by text message,
   *  the user then gets another one. */
  askAgain(): Promise<unknown>;
  rememberDevice(): Promise<unknown>;
  /** step that follows when the code was accepted */
  next: Step;
  /** called when the user leaves the view by "Back" */
  onBack?(): void;
}

/** Opens the view in which the user enters the code of the second factor. If a step after that fails, the next press of
 *  the view's button repeats only the steps that haven't succeeded yet. */
export async function askForCode(question: CodeQuestion, services: SignInServices): Promise<void> {
  const { messages, navigation } = services;
  const { required, askAgain, next } = question;
  const entry = (await loadCodeSteps())[required.mfaType](required, services);
  const { viewModel } = entry;
  const proof = () =>
    resumable<EnteredCode>(
      [
        ({ key }) => answerInTime(question, key),
        ({ shouldRememberDevice }) => shouldRememberDevice && question.rememberDevice(),
      ],
      next,
    );
  let prove = proof();
  const sendAgain = async () => {
    await askAgain();
    prove = proof();
    messages.showMessage(texts.clientMfaCodeSent, texts.mfaSmsConfirmTitle);
  };
  viewModel.bind('next', (code) => viewModel.submit(() => prove(code)));
  viewModel.bind('resendCodeEvent', ({ failed }) => sendAgain().catch(failed));
  viewModel.bind('back', () => question.onBack?.());
  navigation.navigate(entry);
}

/** Sends the code. The user pool accepts codes only for some minutes, and then needs a new request. For the new
 *  request, a code from an authenticator app is still valid, but one from an earlier text message isn't. */
async function answerInTime({ required, answer, askAgain }: CodeQuestion, code: string): Promise<void> {
  try {
    await answer(code);
  } catch (error) {
    if (codeOf(error) !== 'NotAuthorizedException' || required.mfaType === 'SMS_MFA') throw error;
    await askAgain();
    await answer(code);
  }
}
