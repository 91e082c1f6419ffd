import { config } from '../../config';
import { loadTimeZones, type TimeZone, texts } from '../../localization';
import { isTestUserMode } from '../../shell/helpers/test-user-mode';
import { stored } from '../../shell/storage/keys';
import type { ViewModel } from '../../toolkit';
import type { DateControlValue } from '../../widgets/dates/chosen-day';
import { codeOf } from '../../widgets/inputs/telephone-code';
import { withLoader } from '../page/with-loader';
import { useEssentialsConfig } from '../page-address';
import { pageValues, type TermsDocument } from '../page-values';
import type { Done } from '../parts/account-form';
import type { SignInServices } from '../services';
import type { SignUpService } from '../sign-up/sign-up-service';
import { storedHere } from '../stored-keys';
import { AcceptTermsViewModel } from '../terms/accept-terms-view-model';
import { acceptTermsView } from '../terms/views';
import type { ProfileData } from '../user-data';
import { LoginViews } from '../views/login-views';
import { showConfiguredFields } from './configured-fields';
import { EssentialsBaseViewModel } from './essentials-base-view-model';
import { type FieldId, fieldIds, requiredFieldMessage, ruleOf } from './fields';
import { collectFormData, type EssentialsData, findWrongEntries } from './form-data';
import { type Entry, type GenderOption, isSame, type PatientSource } from './lists';
import { checkEssentials, updateEssentials } from './requests';

/** View model of a further step between this form and the home page. */
type LastStep = Pick<ViewModel<{ done: Done }>, 'bind'>;

/** Form for personal data of new users, and of others whose profile lacks required data. */
export class EssentialsViewModel extends EssentialsBaseViewModel {
  firstName = '';
  middleName = '';
  lastName = '';
  personalEmail = '';
  /** chosen country with its code, such as "Bulgaria +359", or a code alone, such as "+359" */
  selectedCodeOption = '';
  phoneNumberText = '';
  birthDate: DateControlValue | null = null;
  sex: string | number = '';
  sexAtBirthValue: Entry | null = null;
  region: Entry | null = null;
  state: Entry | null = null;
  patientTimezone = '';
  address = '';
  address2 = '';
  city = '';
  zipCode = '';
  selectedSource?: PatientSource;
  /** name of `selectedSource`; null if no source is chosen */
  patientSource: string | null = null;
  patientSourceExtra = '';
  /** additional data for the service, set by scripts of clinics */
  customEssentials = {};

  namesVisible = true;
  emailVisible = false;
  phoneVisible = false;
  birthDateVisible = true;
  sexVisible = true;
  sexAtBirthVisible = false;
  regionsVisible = false;
  statesVisible = false;
  timezoneVisible = config.featuresConfig.timezoneSupport;
  coreAddressFieldsVisible = false;
  sourcesVisible = false;
  showExtraSourceField = false;

  genders: GenderOption[] = [];
  sexAtBirthOptions: Entry[] | null = null;
  regions: Entry[] | null = null;
  states: Entry[] | null = null;
  allTimezones: TimeZone[] = [];
  patientSources: PatientSource[] = [];

  /** true if the form completes the profile of a known user; false for a new user */
  updateExistingUser = false;
  #hasAccount = false;
  /** document that the person has to sign before anything is saved */
  termsWithSignature?: TermsDocument;
  readonly #signUpService: SignUpService;
  /** data with which the form was last submitted */
  #data?: EssentialsData;

  constructor(services: SignInServices) {
    super(services);
    this.#signUpService = services.signUp.current;
    if (this.timezoneVisible) void this.#setTimezones();
  }

  override dispose(): void {
    this.#data = undefined;
    super.dispose();
  }

  async loadPatientGenders(): Promise<void> {
    const options = (await pageValues.patientGendersLoader) ?? [];
    this.genders = options.map((option) => ({ ...option, v: option.value }));
  }

  loadProfileData(knownBefore: ProfileData, isNewUser = false, hasAccount = !isNewUser): void {
    // A new person may have gone back to correct the password. The form then shows again what they have entered before.
    const { personalEmail, ...entered } = isNewUser ? this.#signUpService.getEssentials() : {};
    const profileData = { ...knownBefore, ...entered };
    this.updateExistingUser = !isNewUser;
    this.#hasAccount = hasAccount;
    this.termsWithSignature = pageValues.termsData?.find(({ withSignature }) => withSignature);
    this.#fillPerson({ ...profileData, ...(isNewUser && this.#nameAtApple()) });
    if (!isNewUser) this.existingUserName = this.#fullName() || texts.clientAnonymous;
    if (!useEssentialsConfig()) return;
    showConfiguredFields(this, profileData, this.services);
    if (pageValues.termsData?.length) this.setConsentsList();
  }

  onBackButton(): boolean {
    if (this.updateExistingUser) this.switchAccount();
    return this.updateExistingUser;
  }

  /** Returns the telephone code in the chosen item of the country list: "+359" for "Bulgaria +359". */
  selectedCode(): string {
    return codeOf(this.selectedCodeOption);
  }

  onSourceChange(): void {
    const isChosen = this.selectedSource !== this.patientSources[0];
    this.patientSource = isChosen ? this.selectedSource!.name : null;
    this.showExtraSourceField = Boolean(this.selectedSource?.showExtraField);
  }

  isFieldRequired(path = ''): boolean {
    return useEssentialsConfig() && Boolean(pageValues.patientEssentialsConfig?.[path]?.required);
  }

  /** Returns whether the field's label is marked as required. */
  isMarked(field: FieldId): boolean {
    return this.isFieldRequired(ruleOf(field)) || this.requiredFields.some(({ id }) => id === field);
  }

  get hasMarks(): boolean {
    return fieldIds.some((id) => this.isMarked(id));
  }

  withMiddleName(): boolean {
    return config.featuresConfig.profileMiddleNameEnabled && this.namesVisible;
  }

  /** Time zones to choose from. The chosen one is added if the page's list doesn't have it. */
  get timeZoneChoices(): TimeZone[] {
    const { allTimezones, patientTimezone: tz } = this;
    return !tz || allTimezones.some((zone) => zone.tz === tz) ? allTimezones : [{ tz, text: tz }, ...allTimezones];
  }

  async next(): Promise<void> {
    if (this.loading) return;
    // If the person has to sign a document, the name is required, because the signature must match it.
    const isNameless = this.termsWithSignature && !this.#fullName();
    this.refuseAll({
      ...(isNameless && { firstName: requiredFieldMessage('firstName') }),
      ...this.findMissing(),
      ...findWrongEntries(this),
    });
    // The e-mail address from the sign-in can be invalid. Its field is then shown, so that the person can correct it.
    if (this.problemWith('personalEmail')) this.emailVisible = true;
    if (this.problems.length) return;
    const data = collectFormData(this);
    await this.submit(() => this.#check(data));
  }

  async finishChanges(data: EssentialsData): Promise<void> {
    const { app, handOver, terms } = this.services;
    await withLoader(app, () => this.saveUser(data));
    terms.markTermsAccepted(true);
    if (this.namesVisible) stored.profileName.write(this.#fullName());
    await handOver.redirectToHome();
  }

  async saveUser(data: EssentialsData): Promise<void> {
    if (!this.#hasAccount) return void (await this.#signUpService.signUpUser());
    const signatureData = this.termsWithSignature && this.#signUpService.getSignatureData();
    await updateEssentials({ ...data, signatureData }, this.services);
  }

  /** Keeps the entered data, unless the service refuses it. Resolves with a function that starts the next step. */
  async #check(data: EssentialsData): Promise<() => unknown> {
    const { server, visitor } = this.services;
    if (data.shouldValidateEssentials) {
      data.isFromFamilyInvitation = Boolean(visitor.getFamilyInvitationData());
      await checkEssentials(data, server);
    }
    this.#signUpService.setEssentials(data);
    this.#signUpService.updateAcceptedTermsList(data.acceptedTermsList);
    storedHere.appleAccountData.remove();
    this.#data = data;
    return () => (this.termsWithSignature ? this.#askForSignature(data, this.termsWithSignature) : this.#finish(data));
  }

  #askForSignature(data: EssentialsData, terms: TermsDocument): void {
    const viewModel = new AcceptTermsViewModel(this.services, { fullName: this.#fullName(), terms });
    this.#goOnAfter(viewModel, data, () => this.#finish(data));
    this.services.navigation.navigate({ view: acceptTermsView, viewModel });
  }

  async #finish(data: EssentialsData): Promise<void> {
    const { navigation } = this.services;
    if (!pageValues.afterEssentialsForm) return this.finishChanges(data);
    const form = (await navigation.open(LoginViews.afterEssentialsForm)) as LastStep | undefined;
    if (form) this.#goOnAfter(form, data, () => this.finishChanges(data));
  }

  /** Calls `goOn` when the user has completed `step`. */
  #goOnAfter(step: LastStep, data: EssentialsData, goOn: () => unknown): void {
    step.bind('done', (done) => {
      // Earlier attempts may have left listeners on `step`. Only the latest attempt goes on.
      if (!this.loading && data === this.#data) done.until = this.submit(goOn);
    });
  }

  #fullName(): string {
    return `${this.firstName.trim()} ${this.lastName.trim()}`.trim();
  }

  #nameAtApple(): Pick<ProfileData, 'firstName' | 'lastName'> {
    // After another kind of sign-in, the stored name may be another person's.
    const isAtApple = [this.#signUpService.getProvider(), stored.provider.read()].includes('apple');
    const { givenName, familyName } = (isAtApple && storedHere.appleAccountData.read()) || {};
    return { ...(givenName && { firstName: givenName }), ...(familyName && { lastName: familyName }) };
  }

  #fillPerson({ birthDate, firstName = '', fullName, lastName = '', middleName, sex = '' }: ProfileData): void {
    this.firstName = firstName.trim();
    this.middleName = (fullName?.middleName ?? middleName ?? '').trim();
    this.lastName = lastName.trim();
    if (birthDate) this.birthDate = { dateObj: birthDate, validationError: false };
    this.sex = this.genders.find(({ value }) => isSame(value, sex))?.value ?? sex;
  }

  async #setTimezones(): Promise<void> {
    const { page, reports } = this.services;
    const ofDevice = Intl.DateTimeFormat().resolvedOptions().timeZone ?? '';
    this.patientTimezone = isTestUserMode(page.isNativeShell) ? 'America/New_York' : ofDevice;
    this.requiredFields = [{ id: 'patientTimezone' }];
    try {
      this.allTimezones = await loadTimeZones();
    } catch (error) {
      // The list of time zones is missing, but the user can still choose the time zone of the device.
      reports.trackError(error);
    }
  }
}
