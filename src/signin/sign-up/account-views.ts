import { config } from '../../config';
import type { ViewModel } from '../../toolkit';
import { createEssentialsView } from '../essentials';
import { ExistingAccountViewModel } from '../main/existing-account-view-model';
import { accountExistsView } from '../main/views';
import type { Done } from '../parts/account-form';
import type { SignInServices } from '../services';
import type { ExistingAccount } from '../sign-in-error';
import { TermsViewModel } from '../terms/terms-view-model';
import { termsView } from '../terms/views';
import type { ProfileData } from '../user-data';
import { entryOf, type ViewEntry } from '../views/define-view';
import { EmailVerificationViewModel } from './email-verification-view-model';
import { PasswordViewModel } from './password-view-model';
import { UnconfirmedAccountViewModel } from './unconfirmed-account-view-model';
import { emailVerificationLinkOnlyView, emailVerificationView, passwordView } from './views';

type Raises<Events extends object> = Pick<ViewModel<Events>, 'bind'>;

export interface PasswordStep extends Raises<{ done: Done }> {
  /** If `flag` is false, the view doesn't open the next view after "done". The caller has to do that. */
  setShouldGoToMain(flag: boolean): void;
}

export interface EssentialsStep {
  loadPatientGenders(): Promise<void>;
  /** `hasAccount`: can be true for a new user, too, because some accounts are prepared by a clinic. */
  loadProfileData(profileData: ProfileData, isNewUser?: boolean, hasAccount?: boolean): void;
}

interface TermsStep extends Raises<{ terms_accepted: object; terms_declined: object }> {
  /** true while the user's decision about the terms is being stored; disables the button */
  loading: boolean;
}

/** Creates the views for a registration, each with a new view model. Scripts of clinics also call and replace these
 *  functions. */
export class AccountViews {
  constructor(private readonly services: SignInServices) {}

  /** `notice`: text above the form. */
  getNewEmailAccountView(notice = ''): ViewEntry<PasswordStep> {
    return entryOf(passwordView, new PasswordViewModel(this.services, notice));
  }

  async getEmailVerificationView(skipPassword = false, notice = ''): Promise<ViewEntry<Raises<{ done: Done }>>> {
    const isByLink = config.featuresConfig.emailVerificationLinkOnly;
    const view = isByLink ? emailVerificationLinkOnlyView : emailVerificationView;
    return entryOf(view, new EmailVerificationViewModel(this.services, skipPassword, notice));
  }

  /** Returns the view for an account that can't be used before its e-mail address is confirmed. */
  async getConfirmationView(): Promise<ViewEntry<EmailVerificationViewModel>> {
    return entryOf(emailVerificationView, new UnconfirmedAccountViewModel(this.services));
  }

  /** Creates the view model for "#essentials". */
  createEssentialsView(): EssentialsStep {
    return createEssentialsView(this.services);
  }

  async getExistingAccountView(account: ExistingAccount): Promise<ViewEntry> {
    return entryOf(accountExistsView, new ExistingAccountViewModel(this.services, account));
  }

  async getTermsView(options?: { labelForLoggedUser?: boolean }): Promise<ViewEntry<TermsStep>> {
    const viewModel = new TermsViewModel(this.services);
    viewModel.setOptions(options);
    return entryOf(termsView, viewModel);
  }
}
