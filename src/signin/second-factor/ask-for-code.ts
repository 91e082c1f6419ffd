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
  /** Sends the password once more, so that the user pool makes a new request. A text message is then sent again. */
  askAgain(): Promise<unknown>;
  rememberDevice(): Promise<unknown>;
  /** step that follows the right code */
  next: Step;
  /** called when the user leaves the view by "Back" */
  onBack?(): void;
}

/** Opens the view for the code of a second factor. After a failure, its button repeats only the steps that haven't
 *  succeeded yet. */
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

/** Sends the code. The user pool waits only some minutes for it, and then has to be asked again. A code from an app is
 *  still valid for the new request, but one from a text message belongs to the old request. */
async function answerInTime({ required, answer, askAgain }: CodeQuestion, code: string): Promise<void> {
  try {
    await answer(code);
  } catch (error) {
    if (codeOf(error) !== 'NotAuthorizedException' || required.mfaType === 'SMS_MFA') throw error;
    await askAgain();
    await answer(code);
  }
}
