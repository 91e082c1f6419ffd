import { readStep } from '../second-factor/kept-step';
import type { SignInServices } from '../services';

/** Goes on where the page was closed while the user looked for a code or a key. */
export async function continueWithSecondFactor(services: SignInServices): Promise<void> {
  const { loginService, mfaController, visitor } = services;
  const step = readStep();
  if (!step) return;
  visitor.updateEmail(step.email);
  if (step.setup) await mfaController.resume(step);
  else if (step.required) await loginService.resumeSignIn({ user: step.user, required: step.required });
}
