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
    // Each code works once. After a change in the settings people sign in again while the app still shows the same one.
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
