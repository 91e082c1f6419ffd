/*
 * Steers a patient's sign-in from the first load to the home page. `init` loads the forms,
 * `onUniversalLink` puts codes from links into `pageValues`, and `navigateToMain` picks the next
 * stop: a required form, the profile form or the home page. After a required form `navigateToMain`
 * runs again, so it must cope with repeated calls for the same person.
 */
import { config } from '../../config';
import type { AppLink } from '../../platform/native-shell';
import { stored } from '../../shell/storage/keys';
import { loadEssentials } from '../essentials';
import { askForForm } from '../forms';
import { loadLoginForms } from '../forms/load-login-forms';
import { withLoader } from '../page/with-loader';
import { decode, getCurrentParams, useEssentialsConfig } from '../page-address';
import { pageValues } from '../page-values';
import type { EmailLookUp } from '../server/accounts';
import type { SignInServices } from '../services';
import type { Arrival, ProfileData } from '../user-data';
import { LoginViews } from '../views/login-views';
import { lookUpCountry } from './country-look-up';
import { loadDoctorAssets } from './doctor-assets';
import type { LoginSpecificService } from './login-specific-service';
import { PageLists } from './page-lists';

const CONFIRMATION = '/confirm/';
const DOCTOR = '/viewdoctor/';

/** Default behaviour of the sign-in page for patients. */
export class PatientLoginSpecificService implements LoginSpecificService {
  readonly #lists: PageLists;
  /** new account that analytics have already counted */
  #countedSignUp?: object;

  constructor(private readonly services: SignInServices) {
    this.#lists = new PageLists(services);
  }

  /** Waits only for the forms, because the choice of the first view depends on them. */
  async init(): Promise<void> {
    const { reports } = this.services;
    if (!config.isWhiteLabel) void lookUpCountry(this.services);
    // A failure is only reported, because the first view doesn't need the lists.
    // `#navigateToEssentials` calls `load` again and waits for it before the profile form opens.
    this.#lists.load().catch((error) => reports.trackError(error));
    await loadLoginForms(this.services);
  }

  getCustomInitialView(): undefined {}

  async beforeLoginStart(): Promise<void> {}

  onUniversalLink({ path }: AppLink): void {
    if (path.startsWith(CONFIRMATION)) {
      // '/confirm/ab/123' leaves 'ab/123', whose second part, '123', is the code. '/confirm/123'
      // has no second part, so `pageValues` stays as it was.
      const [, code] = path.trim().slice(CONFIRMATION.length).split('/');
      if (code) pageValues.loginConfirmationCode = code;
    } else if (path.startsWith(DOCTOR)) {
      // Takes the last part and ignores one closing slash: '/viewdoctor/17/' gives '17'.
      // `pageValues` keeps the code as it stood in the link, and only `loadDoctorAssets` gets it
      // decoded.
      const code = path.replace(/\/$/, '').split('/').at(-1)!;
      pageValues.loginDoctorCode = code;
      loadDoctorAssets(decode(code) ?? '', this.services.server.url);
    }
  }

  async navigateToMain(userData: Arrival): Promise<void> {
    const { handOver } = this.services;
    const { customData } = userData;
    const isNewUser = userData.isNewUser || !hasAccount(userData);
    this.#noteInAnalytics(isNewUser);
    const profileData = this.#profileData(userData);
    // True only while `loginForms` is empty. `askForForm` gets this method as its callback, so
    // once an answer is stored there, the next call goes on to the profile form or the home page.
    const isFormFirst = isNewUser && pageValues.beforeLoginForm?.isRequired && !pageValues.loginForms?.length;
    if (!isFormFirst && needsEssentials(userData, profileData))
      return this.#navigateToEssentials(profileData, isNewUser, hasAccount(userData));
    if (customData?.profileName) stored.profileName.write(customData.profileName);
    if (!isFormFirst) return handOver.redirectToHome();
    await askForForm(this.services, () => this.navigateToMain(userData));
  }

  async onEmailFound(_email: string, reply: EmailLookUp): Promise<EmailLookUp> {
    return reply;
  }

  async onResetPassword(): Promise<void> {}

  async onBeforeRedirectToHome(): Promise<void> {}

  /** Reports the sign-in or the new account to analytics. A new person may reach this point several times, for example
   *  after going back, but is counted only once. */
  #noteInAnalytics(isNewUser: boolean): void {
    const { nativeShell, signUp } = this.services;
    // Compares the object itself, not its content, so a further registration with a new
    // `signUp.current` is counted again.
    if (nativeShell.isPresent || (isNewUser && signUp.current === this.#countedSignUp)) return;
    if (isNewUser) this.#countedSignUp = signUp.current;
    const page = globalThis as { dataLayer?: object[] };
    page.dataLayer ??= [];
    page.dataLayer.push(
      isNewUser ? { event: 'registration_success', user_type: 'Patient' } : { event: 'login_success' },
    );
  }

  /**
   * Data of a family invitation wins over data of the sign-in. The empty object lets
   * `needsEssentials` read its field when there is neither.
   */
  #profileData({ loginInfo }: Arrival): ProfileData {
    const invitation = this.services.visitor.getFamilyInvitationData();
    return invitation?.precreationData ?? loginInfo?.profileData ?? {};
  }

  async #navigateToEssentials(profileData: ProfileData, isNewUser: boolean, hasAccount: boolean): Promise<void> {
    const { accountViews, app, navigation } = this.services;
    const viewModel = await withLoader(app, async () => {
      await Promise.all([loadEssentials(), this.#lists.load()]);
      const form = accountViews.createEssentialsView();
      await form.loadPatientGenders();
      return form;
    });
    viewModel.loadProfileData(profileData, isNewUser, hasAccount);
    navigation.navigate({ view: LoginViews.essentials, viewModel });
  }
}

/** Returns whether the person has an account. If not, the profile form creates it. */
const hasAccount = ({ id }: Arrival) => id !== undefined;

/**
 * Without an account the answer is yes, whatever the address says. A new account skips the profile
 * form only with `skipEssentials=true`, not with `skipEssentials=1`. An older account is asked
 * only if the configuration wants it and `isOrdavioCompatible` is exactly false, so a missing
 * value asks nothing.
 */
function needsEssentials(userData: Arrival, { isOrdavioCompatible }: ProfileData): boolean {
  if (!hasAccount(userData)) return true;
  if (userData.isNewUser) return getCurrentParams().skipEssentials !== 'true';
  return useEssentialsConfig() && isOrdavioCompatible === false;
}
