/*
 * Takes the e-mail address for a prepared profile and leads on to the next step of the activation.
 * The profile comes from the page's address and fills in the name and the e-mail, which the user
 * may change. `next` checks the address, asks whether an account already has it, and then opens
 * the step for the code or the one for the password.
 */
import { getLanguageText, texts } from '../../localization';
import { SignInForm } from '../main/sign-in-form';
import type { SignInServices } from '../services';
import { sendCodeIfWanted } from '../sign-up/email-code-sender';
import { readActivationProfile } from './activation-profile';
import { createCodeStep, createPasswordStep } from './activation-steps';

/** Form that creates an account for a profile that somebody else has prepared. */
export class AccountActivationViewModel extends SignInForm {
  readonly profile = readActivationProfile();
  readonly name: string;
  newEmail: string;

  constructor(services: SignInServices) {
    super(services);
    this.name = getLanguageText(this.profile.name);
    this.newEmail = this.profile.email;
  }

  next(): Promise<void> {
    return this.submit(async () => {
      const { accounts, checks, signUp, visitor } = this.services;
      // Comes first, so that a refused address changes neither the sign-up nor the visitor's
      // e-mail.
      const problem = checks.emailProblem(this.newEmail);
      if (problem) return this.refuse('newEmail', problem);
      signUp.reset();
      visitor.updateEmail(this.newEmail);
      const reply = await accounts.checkAmazonAccount(this.newEmail, { isActivating: true });
      if (reply.found) return this.refuse('newEmail', texts.clientEmailTaken);
      // If a code was sent, the code step comes next and opens the password step when it is done.
      // Otherwise the password step follows directly.
      const isCodeSent = await this.checkShouldGoToEmailVerification(reply.requiresEmailVerification);
      const step = await (isCodeSent ? createCodeStep : createPasswordStep)(this.services);
      return () => this.services.navigation.navigate(step);
    });
  }

  checkShouldGoToEmailVerification(isRequired = false): Promise<boolean> {
    return sendCodeIfWanted(this.services, isRequired);
  }

  override onNavigateBack(): void {
    super.onNavigateBack();
    // The start of the feature passed the prepared profile's user id to this method. Going back
    // calls it without one.
    this.services.visitor.setResetAccountId();
  }
}
