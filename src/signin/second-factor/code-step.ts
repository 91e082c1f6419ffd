import type { CodeRequired, MfaType } from '../../platform/identity/password-sign-in';
import type { ViewModel } from '../../toolkit';
import type { SignInServices } from '../services';
import type { ViewEntry } from '../views/define-view';

/** What a view that asks for a login code raises. */
export interface CodeEvents {
  next: { key: string; shouldRememberDevice: boolean };
  /** only for codes that are sent */
  resendCodeEvent: object;
  back: object;
}

export interface CodeViewModel extends Pick<ViewModel<CodeEvents>, 'bind'> {
  /** blocks the button while the code is checked */
  loading: boolean;
}

/** Makes the view that asks for a code of this kind while somebody signs in. */
export type CreateCodeStep = (required: CodeRequired, services: SignInServices) => ViewEntry<CodeViewModel>;

export type CodeSteps = Record<MfaType, CreateCodeStep>;
