import { texts } from '../../../localization';
import type { Refusals } from '../../parts/account-form';
import type { SignInServices } from '../../services';
import { MfaCodeViewModel } from './mfa-code-view-model';

/** Milliseconds before another text message can be sent: it needs a moment to arrive, and each one costs money. */
const REST = 10_000;

/** Asks for the code in a text message. */
export class MfaSmsCodeViewModel extends MfaCodeViewModel {
  lastSmsTime = Date.now();
  protected override readonly refusals: Refusals = {
    vemora_login_error: { field: 'code' },
    ExpiredCodeException: { field: 'code', text: () => texts.resetCodeExpired },
    // The user pool no longer waits for this code.
    NotAuthorizedException: { field: 'code', text: () => texts.resetCodeExpired },
  };

  constructor(
    services: SignInServices,
    /** number to which the code was sent; at a sign-in, the identity service has already masked it */
    readonly phoneNumber: string,
  ) {
    super(services);
  }

  /** Only the last three digits are readable, because others may see the screen. */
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

  /** Called if no message could be sent. The user may try again at once. */
  #askAgain(error: unknown): void {
    this.lastSmsTime = 0;
    this.services.messages.showError(error);
  }

  protected override textForNoCode(): string {
    return texts.clientMfaEmptyCode;
  }
}
