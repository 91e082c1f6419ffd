import type { ViewModel } from '../../toolkit';
import type { SignInServices } from '../services';
import type { ExistingAccount } from '../sign-in-error';
import type { ProfileData } from '../user-data';
import type { ViewEntry } from '../views/define-view';

type Raises<Events extends object> = Pick<ViewModel<Events>, 'bind'>;

export interface PasswordStep extends Raises<{ done: object }> {
  /** false: whoever opened the view goes on after "done" */
  setShouldGoToMain(flag: boolean): void;
}

export interface EssentialsStep {
  loadPatientGenders(): Promise<void>;
  loadProfileData(profileData: ProfileData, isNewUser?: boolean): void;
}

export interface TermsStep extends Raises<{ terms_accepted: object; terms_declined: object }> {
  /** blocks the button while the answer is stored */
  loading: boolean;
}

const missing = (): never => {
  throw new Error('This view is not there yet');
};

/** Views that flows open, each with a new model. They are loaded when they are needed. */
export class AccountViews {
  constructor(readonly services: SignInServices) {}

  async getNewEmailAccountView(): Promise<ViewEntry<PasswordStep>> {
    return missing();
  }

  async getEmailVerificationView(_skipPassword = false): Promise<ViewEntry<Raises<{ done: object }>>> {
    return missing();
  }

  /** of "#essentials" */
  async createEssentialsView(): Promise<ViewEntry<EssentialsStep>> {
    return missing();
  }

  async getExistingAccountView(_account: ExistingAccount): Promise<ViewEntry> {
    return missing();
  }

  async getTermsView(_options?: { labelForLoggedUser?: boolean }): Promise<ViewEntry<TermsStep>> {
    return missing();
  }
}
