/*
 * Takes an e-mail address, looks it up and leads to the view that fits the reply. `next` cleans
 * and checks the address, then passes the reply to `onLookedUp`, which a subclass can override to
 * treat existing accounts differently. Addresses without an account end in `#beginAccount`. Steps
 * hand over by returning a function that carries on, so navigation comes after the work before it.
 */
import { stored } from '../../shell/storage/keys';
import { forgetEndedAccount } from '../flows/forget-ended-account';
import { askForForm } from '../forms';
import { openLanguages } from '../language/language-view-model';
import { pageValues } from '../page-values';
import type { Refusals } from '../parts/account-form';
import { type EmailLookUp, isTaken } from '../server/accounts';
import type { SignInServices } from '../services';
import { SignInError } from '../sign-in-error';
import { sendCodeIfWanted } from '../sign-up/email-code-sender';
import { passwordView } from '../sign-up/views';
import { SignInForm } from './sign-in-form';
import { emailFoundView } from './views';

/** Base of forms that begin with an e-mail address. The service's answer about that address determines the next
 *  view. */
export class EmailForm extends SignInForm {
  email = '';
  /** name of the user's language, for the button that changes it */
  language: string;
  /** message for somebody whose address has no account yet */
  protected readonly newcomerNotice: string = '';
  /**
   * Shows the error that `onLookedUp` throws for a taken address at the e-mail field.
   */
  protected override readonly refusals: Refusals = { UsernameExistsException: { field: 'email' } };

  constructor(services: SignInServices) {
    super(services);
    this.language = services.languageService.userLanguageName;
  }

  /** Prefetches the next screens while the address is typed. A screen that fails to load is loaded again when it is
   *  shown. */
  override prepare(): void {
    super.prepare();
    for (const { screen } of [emailFoundView, passwordView]) screen().catch(() => undefined);
  }

  next(): Promise<void> {
    return this.submit(async () => {
      const { accounts, checks, signUp, visitor } = this.services;
      this.email = this.email.trim().toLowerCase();
      const problem = checks.emailProblem(this.email);
      // Returns before the sign-up is reset or the visitor's address changes, so an unusable
      // address leaves both as they were and causes no request.
      if (problem) return this.refuse('email', problem);
      signUp.reset();
      visitor.updateEmail(this.email);
      const reply = await accounts.checkAmazonAccount(this.email);
      // Awaited before the next step, and done only when the reply shows that the address isn't
      // taken.
      if (!isTaken(reply)) await forgetEndedAccount(this.email, this.services);
      return () => this.onLookedUp(reply);
    });
  }

  changeLanguage(): void {
    this.abandon();
    openLanguages(this.services);
  }

  refreshLanguage(): void {
    this.language = this.services.languageService.userLanguageName;
  }

  openOtherApp(): void {
    this.services.outsidePages.openOtherApp();
  }

  checkShouldGoToEmailVerification(isRequired = false): Promise<boolean> {
    return sendCodeIfWanted(this.services, isRequired);
  }

  /**
   * Refuses a taken address, and otherwise begins a new account. An override has to handle the
   * existing accounts that it accepts before it calls this method.
   */
  protected onLookedUp(reply: EmailLookUp): unknown {
    if (isTaken(reply)) throw new SignInError('UsernameExistsException');
    return () => this.#beginAccount(reply);
  }

  async #beginAccount({ requiresEmailVerification }: EmailLookUp): Promise<unknown> {
    const { accountViews, navigation } = this.services;
    // Only a required form holds the visitor up, and one kept answer to any form is enough to
    // pass. After the form, `goOn` merely navigates back; the account isn't begun until `next`
    // runs again.
    if (pageValues.beforeLoginForm?.isRequired && !pageValues.loginForms?.length)
      return () => askForForm(this.services, () => navigation.navigateBack());
    stored.provider.remove();
    const isCodeSent = await this.checkShouldGoToEmailVerification(requiresEmailVerification);
    return async () => {
      // Without a code, whether it wasn't wanted or couldn't be sent, the visitor goes straight to
      // the view for a new account.
      if (isCodeSent) navigation.navigate(await accountViews.getEmailVerificationView(false, this.newcomerNotice));
      else navigation.navigate(await accountViews.getNewEmailAccountView(this.newcomerNotice));
    };
  }
}
