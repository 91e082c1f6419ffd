import type { CodeRequired, MfaType } from '../../platform/identity/password-sign-in';
import type { SignInServices } from '../services';
import type { ViewEntry } from '../views/define-view';
import type { StepViewModel } from './step-view-model';

export interface EnteredCode {
  /** as it was typed */
  key: string;
  shouldRememberDevice: boolean;
}

/** Makes the view that asks for a code of this kind while somebody signs in. */
type CreateCodeStep = (required: CodeRequired, services: SignInServices) => ViewEntry<StepViewModel<EnteredCode>>;

export type CodeSteps = Record<MfaType, CreateCodeStep>;

/** They come when somebody needs one. */
export const loadCodeSteps = async (): Promise<CodeSteps> => (await import('./code/code-steps')).codeSteps;
