import { texts } from '../../localization';
import { codeOf } from '../../platform/identity/identity-error';
import type { CodeRequired } from '../../platform/identity/password-sign-in';
import type { Step } from '../../toolkit';
import type { SignInServices } from '../services';
import { type EnteredCode, loadCodeSteps } from './code-step';
import { resumable } from './resumable';

/** Request of the identity service for the code of a second factor, with the functions that handle the answer. */
interface CodeQuestion {
  required: CodeRequired;
  answer(code: string): Promise<unknown>;
  /** Sends the password again, so that the identity service begins a new request for a code. If codes come by text
   *  message, the user then gets another one. */
  askAgain(): Promise<unknown>;
  rememberDevice(): Promise<unknown>;
  /** step that follows when the code was accepted */
  next: Step;
  /** called when the user leaves the view by "Back" */
  onBack?(): void;
}

/** Opens the view in which the user enters the code of the second factor. */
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

async function answerInTime({ required, answer, askAgain }: CodeQuestion, code: string): Promise<void> {
  try {
    await answer(code);
  } catch (error) {
    // For text messages, `askAgain` would send a new code, and the entered code would no longer work.
    if (codeOf(error) !== 'NotAuthorizedException' || required.mfaType === 'SMS_MFA') throw error;
    // Some minutes after the password was sent, the identity service no longer accepts a code for it. So `askAgain`
    // sends the password again, and then the code is sent once more.
    await askAgain();
    await answer(code);
  }
}
