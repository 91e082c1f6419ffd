import { texts } from '../../../localization';
import type { Refusals } from '../../parts/account-form';
import type { SignInServices } from '../../services';
import { MfaCodeViewModel } from './mfa-code-view-model';

/** Shortest time in milliseconds between two text messages. A message needs a moment to arrive, and each one costs
 *  money. */
const REST = 10_000;

/** Asks the user for the code that was sent in a text message. */
export class MfaSmsCodeViewModel extends MfaCodeViewModel {
  lastSmsTime = Date.now();
  protected override readonly refusals: Refusals = {
    vemora_login_error: { field: 'code' },
    ExpiredCodeException: { field: 'code', text: () => texts.resetCodeExpired },
    // The user pool returns this error when it no longer waits for the code.
    NotAuthorizedException: { field: 'code', text: () => texts.resetCodeExpired },
  };

  constructor(
    services: SignInServices,
    /** telephone number to which the code was sent; at a sign-in, the identity service has already masked it */
    readonly phoneNumber: string,
  ) {
    super(services);
  }

  /** Telephone number of which only the last three digits are readable, because others may see the screen. */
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

  /** Shows why no text message could be sent, and lets the user request another one without waiting. */
  #askAgain(error: unknown): void {
    this.lastSmsTime = 0;
    this.services.messages.showError(error);
  }

  protected override textForNoCode(): string {
    return texts.clientMfaEmptyCode;
  }
}
