import { texts } from '../../localization';
import type { Refusals } from '../parts/account-form';
import type { SignInServices } from '../services';
import { EmailVerificationViewModel } from './email-verification-view-model';

/** An account exists, but the identity service lets nobody in before the e-mail address is proved. */
export class UnconfirmedAccountViewModel extends EmailVerificationViewModel {
  protected override readonly refusals: Refusals = {
    CodeMismatchException: { field: 'code', text: () => texts.clientIncorrectVerificationCode },
    ExpiredCodeException: { field: 'code', text: () => texts.resetCodeExpired },
  };

  constructor(services: SignInServices) {
    super(services, true, texts.clientEmailNotConfirmed);
  }

  override async sendCode(): Promise<unknown> {
    const { identity, visitor } = this.services;
    return (await identity.load()).sendConfirmationCode(visitor.email);
  }

  protected override async verify(code: string): Promise<void> {
    const { identity, visitor } = this.services;
    await (await identity.load()).confirmAccount(visitor.email, code);
  }
}
