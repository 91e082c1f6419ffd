import { texts } from '../../../localization';
import type { Refusals } from '../../parts/account-form';
import type { SignInServices } from '../../services';
import { MfaCodeViewModel } from './mfa-code-view-model';

/** A text message needs a moment, and each one costs. */
const REST = 10_000;

/** Asks for the code of a text message. */
export class MfaSmsCodeViewModel extends MfaCodeViewModel {
  lastSmsTime = Date.now();
  protected override readonly refusals: Refusals = {
    vemora_login_error: { field: 'code' },
    ExpiredCodeException: { field: 'code', text: () => texts.resetCodeExpired },
    // The user pool has waited for it long enough.
    NotAuthorizedException: { field: 'code', text: () => texts.resetCodeExpired },
  };

  constructor(
    services: SignInServices,
    /** where the code went; the identity service masks it already */
    readonly phoneNumber: string,
  ) {
    super(services);
  }

  /** Only its end can be read: others may look at the screen. */
  get censoredPhoneNumber(): string {
    return this.phoneNumber.replace(/.(?=.{3})/g, '*');
  }

  sendAgain(): void {
    const now = Date.now();
    if (this.lastSmsTime < now - REST) {
      this.lastSmsTime = now;
      this.trigger('resendCodeEvent', { failed: (error) => this.#askAgain(error) });
    } else this.services.messages.showMessage(texts.clientMfaQuickSmsResend, texts.mfaSmsConfirmTitle);
  }

  /** Nothing was sent, so nothing has to be waited for. */
  #askAgain(error: unknown): void {
    this.lastSmsTime = 0;
    this.services.messages.showError(error);
  }

  protected override textForNoCode(): string {
    return texts.clientMfaEmptyCode;
  }
}
