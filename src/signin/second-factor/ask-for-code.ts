import { texts } from '../../localization';
import { codeOf } from '../../platform/identity/identity-error';
import type { CodeRequired } from '../../platform/identity/password-sign-in';
import type { Step } from '../../toolkit';
import type { SignInServices } from '../services';
import { type EnteredCode, loadCodeSteps } from './code-step';
import { resumable } from './resumable';

/** How one sign-in deals with the code that the user pool asks for. */
interface CodeQuestion {
  required: CodeRequired;
  answer(code: string): Promise<unknown>;
  /** Proves the password once more. The pool asks anew, and a text message is sent again. */
  askAgain(): Promise<unknown>;
  rememberDevice(): Promise<unknown>;
  /** what follows the right code */
  next: Step;
  /** The user has left the view backwards. */
  onBack?(): void;
}

/** Shows the view for the code of a second factor. Each step that succeeded stays done: after a failure its button
 *  repeats only the rest. */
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

/** The pool waits some minutes for a code. An app's code also answers when it has been asked anew; a text message
 *  belongs to its question. */
async function answerInTime({ required, answer, askAgain }: CodeQuestion, code: string): Promise<void> {
  try {
    await answer(code);
  } catch (error) {
    if (codeOf(error) !== 'NotAuthorizedException' || required.mfaType === 'SMS_MFA') throw error;
    await askAgain();
    await answer(code);
  }
}
