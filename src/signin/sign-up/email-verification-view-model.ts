import { texts } from '../../localization';
import { parseJson } from '../../shell/storage/stored-value';
import { CodeForm } from '../parts/code-form';
import type { Done } from '../parts/form-view-model';
import type { SignInServices } from '../services';
import { ReplyError } from '../sign-in-error';
import { storedHere } from '../stored-keys';

const CODE_LENGTH = 6;

/** Proves that an e-mail address belongs to the person who makes the account. */
export class EmailVerificationViewModel extends CodeForm<{ done: Done }> {
  /** stands behind a sentence, hence the blank */
  readonly email: string;
  emailVerified = false;

  constructor(
    services: SignInServices,
    /** Whoever opened the view goes on after "done". */
    readonly skipPassword = false,
  ) {
    super(services);
    this.email = ` ${services.visitor.email}`;
  }

  next(): Promise<void> {
    return this.submit(async () => {
      if (this.emailVerified) return () => this.gotoSetPassword();
      const code = this.code.trim();
      if (code.length < CODE_LENGTH) return this.refuse('code', texts.clientEmptyVerificationCode);
      try {
        await this.services.accounts.verifyEmail(code);
      } catch (error) {
        const reason = reasonOf(error);
        if (!reason) throw error;
        return this.refuse('code', reason);
      } finally {
        this.clearEmailVerificationWaiting();
      }
      return () => this.#onVerified(code);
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
  }

  protected sendCode(): Promise<unknown> {
    return this.services.accounts.emailCodeVerification(true);
  }

  async #onVerified(code: string): Promise<void> {
    this.emailVerified = true;
    this.services.visitor.updateCode(code);
    if (!this.skipPassword) await this.gotoSetPassword();
    const done: Done = {};
    this.trigger('done', done);
    await done.until;
  }
}

function reasonOf(error: unknown): string | undefined {
  if (!(error instanceof ReplyError)) return undefined;
  const { code } = parseJson<{ code?: string }>(error.xhr.responseText) ?? {};
  if (code === 'CodeMismatchException') return texts.clientIncorrectVerificationCode;
  return code === 'MaxRetriesException' ? texts.clientFortgotPasswordLimitExceeded : undefined;
}
