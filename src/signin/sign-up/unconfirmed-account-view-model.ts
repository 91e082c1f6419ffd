import { texts } from '../../localization';
import { codeOf, OFFLINE } from '../../platform/identity/identity-error';
import type { SecurityKeyService } from '../../platform/identity/security-key-service';
import type { Refusals } from '../parts/account-form';
import type { SignInServices } from '../services';
import { EmailVerificationViewModel } from './email-verification-view-model';

/** An account exists, but the identity service lets nobody in before the e-mail address is proved. */
export class UnconfirmedAccountViewModel extends EmailVerificationViewModel {
  protected override readonly refusals: Refusals = {
    CodeMismatchException: { field: 'code', text: () => texts.clientIncorrectVerificationCode },
    ExpiredCodeException: { field: 'code', text: () => texts.resetCodeExpired },
  };

  /** Nobody knows whether the last code has arrived. */
  #isUncertain = false;

  constructor(services: SignInServices) {
    super(services, true, texts.clientEmailNotConfirmed);
  }

  override async sendCode(): Promise<unknown> {
    const { identity, visitor } = this.services;
    return (await identity.load()).sendConfirmationCode(visitor.email);
  }

  protected override async verify(code: string): Promise<void> {
    const { identity, visitor } = this.services;
    const keys = await identity.load();
    try {
      await keys.confirmAccount(visitor.email, code);
    } catch (error) {
      const isLost = codeOf(error) === OFFLINE;
      // When only the answer to an earlier try was lost, the code is used up and the account lets the visitor in.
      const isDone = !isLost && this.#isUncertain && (await this.#canSignIn(keys));
      this.#isUncertain ||= isLost;
      if (!isDone) throw error;
    }
  }

  #canSignIn(keys: SecurityKeyService): Promise<boolean> {
    const { email, password } = this.services.visitor;
    return keys.loginCognitoUser(email, password).then(
      () => true,
      () => false,
    );
  }
}
