import { texts } from '../../../localization';
import type { Refusals } from '../../parts/account-form';
import type { EnteredCode } from '../code-step';
import { StepViewModel } from '../step-view-model';

/** Asks for the code that an authenticator app shows. */
export class MfaCodeViewModel extends StepViewModel<EnteredCode> {
  code = '';
  shouldRememberDevice = true;
  protected override readonly refusals: Refusals = {
    vemora_login_error: { field: 'code' },
    // Each code works only once. If the user signs in twice within a short time, the authenticator app may still show
    // the code that was used for the first sign-in.
    ExpiredCodeException: { field: 'code', text: () => texts.authenticatorCodeUsed },
  };

  next(): void {
    const { code: key, shouldRememberDevice } = this;
    if (!key.trim()) this.refuse('code', this.textForNoCode());
    else if (!/^\d+$/.test(key.trim())) this.refuse('code', texts.clientMfaInvalidCodeFormat);
    else this.trigger('next', { key, shouldRememberDevice });
  }

  protected textForNoCode(): string {
    return texts.clientMfaEmptyKey;
  }
}
