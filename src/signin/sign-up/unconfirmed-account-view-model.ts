import { texts } from '../../localization';
import { codeOf, OFFLINE } from '../../platform/identity/identity-error';
import type { SecurityKeyService } from '../../platform/identity/security-key-service';
import type { Refusals } from '../parts/account-form';
import type { SignInServices } from '../services';
import { EmailVerificationViewModel } from './email-verification-view-model';

/** Confirms the e-mail address of an existing account, because the identity service refuses sign-ins before that. */
export class UnconfirmedAccountViewModel extends EmailVerificationViewModel {
  protected override readonly refusals: Refusals = {
    CodeMismatchException: { field: 'code', text: () => texts.clientIncorrectVerificationCode },
    ExpiredCodeException: { field: 'code', text: () => texts.resetCodeExpired },
  };

  /** true if the response to an earlier attempt was lost, so that the code may already have been accepted */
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
      // If an earlier attempt was successful and only its response was lost, the service refuses the code now. In that
      // case, the visitor can already sign in.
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
