import type { CodeRequired, MfaType } from '../../platform/identity/password-sign-in';
import type { SignInServices } from '../services';
import type { ViewEntry } from '../views/define-view';
import type { StepViewModel } from './step-view-model';

export interface EnteredCode {
  /** code as it was typed */
  key: string;
  shouldRememberDevice: boolean;
}

/** Creates the view that asks for the code of a second factor during a sign-in. */
type CreateCodeStep = (required: CodeRequired, services: SignInServices) => ViewEntry<StepViewModel<EnteredCode>>;

export type CodeSteps = Record<MfaType, CreateCodeStep>;

/** Loads the views for codes lazily, because few sign-ins need one. */
export const loadCodeSteps = async (): Promise<CodeSteps> => (await import('./code/code-steps')).codeSteps;
