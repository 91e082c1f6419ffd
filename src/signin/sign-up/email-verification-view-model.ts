import { texts } from '../../localization';
import { parseJson } from '../../shell/storage/stored-value';
import type { Done } from '../parts/account-form';
import { CodeForm } from '../parts/code-form';
import type { SignInServices } from '../services';
import { ReplyError, SignInError } from '../sign-in-error';
import { storedHere } from '../stored-keys';

const CODE_LENGTH = 6;

/** Checks whether the e-mail address belongs to the person who creates the account. For this, the person has to enter a
 *  code that the service has sent to the address. */
export class EmailVerificationViewModel extends CodeForm<{ done: Done; back: object }> {
  /** E-mail address with a space before it, because the screen shows it directly after a sentence. */
  readonly email: string;
  emailVerified = false;

  constructor(
    services: SignInServices,
    /** if false, the view for choosing a password opens after the code */
    readonly skipPassword = false,
    /** explanation why a code is needed */
    readonly notice = '',
  ) {
    super(services);
    this.email = ` ${services.visitor.email}`;
  }

  next(): Promise<void> {
    return this.submit(async () => {
      if (this.emailVerified) return () => this.#goOn();
      const code = this.code.trim();
      if (code.length < CODE_LENGTH) return this.refuse('code', texts.clientEmptyVerificationCode);
      try {
        await this.verify(code);
      } catch (error) {
        const reason = reasonOf(error);
        if (!reason) throw error;
        return this.refuse('code', reason);
      }
      this.clearEmailVerificationWaiting();
      this.emailVerified = true;
      this.services.visitor.updateCode(code);
      return () => this.#goOn();
    });
  }

  async gotoSetPassword(): Promise<void> {
    const { accountViews, navigation } = this.services;
    navigation.navigate(await accountViews.getNewEmailAccountView());
  }

  clearEmailVerificationWaiting(): void {
    storedHere.emailVerificationWaiting.remove();
  }

  override onNavigateBack(): void {
    super.onNavigateBack();
    this.clearEmailVerificationWaiting();
    this.trigger('back', {});
  }

  protected verify(code: string): Promise<unknown> {
    return this.services.accounts.verifyEmail(code);
  }

  async sendCode(): Promise<unknown> {
    const { accounts, visitor } = this.services;
    // The person may have created the account on another device, by the link in the e-mail. Then no new code is sent.
    const { found } = await accounts.checkAmazonAccount(visitor.email);
    if (found) throw new SignInError('UsernameExistsException');
    return accounts.emailCodeVerification(true);
  }

  async #goOn(): Promise<unknown> {
    if (!this.skipPassword) await this.gotoSetPassword();
    const done: Done = {};
    this.trigger('done', done);
    return done.until;
  }
}

function reasonOf(error: unknown): string | undefined {
  if (!(error instanceof ReplyError)) return undefined;
  const { code } = parseJson<{ code?: string }>(error.xhr.responseText) ?? {};
  if (code === 'CodeMismatchException') return texts.clientIncorrectVerificationCode;
  return code === 'MaxRetriesException' ? texts.clientFortgotPasswordLimitExceeded : undefined;
}
