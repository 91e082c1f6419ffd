import type { ViewModel } from '../../toolkit';
import type { ProfileData } from '../user-data';
import type { ViewEntry } from '../views/define-view';

export interface PasswordStep extends Pick<ViewModel<{ done: object }>, 'bind'> {
  /** false: whoever opened the view goes on after "done" */
  setShouldGoToMain(flag: boolean): void;
}

export interface EssentialsStep {
  loadPatientGenders(): Promise<void>;
  loadProfileData(profileData: ProfileData, isNewUser?: boolean): void;
}

/** Screens of a new account that several flows open. Editions replace `createEssentialsView`. */
export interface AccountViews {
  getNewEmailAccountView(): Promise<ViewEntry<PasswordStep>>;
  getEmailVerificationView(skipPassword?: boolean): Promise<ViewEntry<Pick<ViewModel<{ done: object }>, 'bind'>>>;
  createEssentialsView(): Promise<EssentialsStep> | EssentialsStep;
}
