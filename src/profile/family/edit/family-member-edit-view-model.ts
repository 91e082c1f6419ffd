/*
 * Holds the entries of the family member form and sends them on one of two paths. `load` must
 * finish first: it fills in the telephone code and the measures, and for a stored member it then
 * records `opened`, the state that the form started from. `onDone` checks the entries and,
 * depending on `isSubAccount`, saves the member through `saveOwnChanges` or sends an invitation.
 * For a member, `readStored` and `saveChanges` supply the reading and writing of the record. The
 * view is left only after a successful save.
 */
import { config } from '../../../config';
import { nomenclature, texts } from '../../../localization';
import { type RecordForm, saveOwnChanges } from '../../../shell/forms/record-form';
import type { FormServices } from '../../../shell/forms/screen-form';
import { validateEmail } from '../../../shell/helpers/email';
import { plainCopy } from '../../../toolkit';
import { birthDateProblem, type DateControlValue } from '../../../widgets/dates/chosen-day';
import { plainCodeOf } from '../../../widgets/inputs/telephone-code';
import type { FamilyMember, Relationship } from '../../model/family';
import { nameRules } from '../../rules/names';
import { phoneText } from '../../rules/phone-text';
import { WeightHeightForm } from '../../weight-height/weight-height-form';

type Used = 'familyService' | 'profileService' | 'reports' | 'user' | 'weightHeightService';

/**
 * Relationship that the form starts with if the member has none.
 */
const CHILD = 1;

/** Form for a family member: adds one to the patient's account, changes one, or invites a relative with an account of
 *  their own. */
export class FamilyMemberEditViewModel extends WeightHeightForm<Used> implements RecordForm<Partial<FamilyMember>> {
  readonly _id: string | null;
  readonly isAddView: boolean;
  /** true if the user can choose between adding a member to the account and inviting a relative; always false for a
   *  stored member */
  showTypeOfAccount = false;
  /**
   * Decides which checks `onDone` runs and whether it saves a member or sends an invitation.
   */
  isSubAccount = true;
  firstName: string;
  lastName: string;
  sex: FamilyMember['sex'];
  relationship: Relationship;
  birthDate: DateControlValue;
  personalEmail: string;
  relatedProfileEmail = '';
  /** telephone code such as "+359", or an item of the country list such as "Bulgaria +359" */
  phoneCode = '';
  phoneNumber: string;
  readonly showFamilyMemberContacts = config.featuresConfig.enableFamilyAccountsContacts;
  readonly genders = [
    { value: '', text: texts.notSet },
    ...nomenclature.sex.map(({ value }) => ({ value, text: nomenclature.getText('sex', value) })),
  ] as { value: FamilyMember['sex']; text: string }[];
  /**
   * Copied before sorting, because `sort` reorders an array in place and the nomenclature is
   * shared.
   */
  readonly relationshipOptions = [...nomenclature.relationship]
    .sort((one, other) => one.order - other.order)
    .map(({ value }) => ({ value: value as Relationship, text: nomenclature.getText('relationship', value) }));
  /** id of the field that gets the focus when the screen opens. The fields have the same ids as in the form for the
   *  patient's own profile. */
  focusElementId = '';
  /** stored values; empty for a new member */
  opened: Partial<FamilyMember> = {};
  readonly words = { patientPhone: phoneText } as const;

  constructor(
    services: FormServices<Used>,
    private readonly member: FamilyMember,
    private readonly onSaved?: (member: FamilyMember) => void,
  ) {
    super(services);
    this._id = member._id;
    this.isAddView = !member._id;
    this.firstName = member.firstName;
    this.lastName = member.lastName;
    this.sex = member.sex;
    this.relationship = member.relationship ?? CHILD;
    // `validationError` is false for a stored date and null while there is no date yet;
    // `birthDateProblem` gets the whole object later.
    this.birthDate = { dateObj: member.birthDate, validationError: member.birthDate ? false : null };
    this.personalEmail = member.personalEmail ?? '';
    this.phoneNumber = member.patientPhone?.phoneNumber ?? '';
  }

  get title(): string {
    return this.showTypeOfAccount ? texts.addFamilyMember : texts.familyMember;
  }

  /**
   * Tests only for an empty address; whether it is a valid one is checked in `onDone`.
   */
  get inviteIsDisabled(): boolean {
    return !this.isSubAccount && !this.relatedProfileEmail;
  }

  async load(): Promise<void> {
    const { user } = this.services;
    const [hasInvitations, defaultCode] = await Promise.all([
      user.getFeatureFlag('enableRelatedAccounts'),
      user.getFeatureFlag('defaultPhoneCode'),
    ]);
    this.showTypeOfAccount = Boolean(hasInvitations) && this.isAddView;
    const [code, familyCode] = [this.member, this.services.profileService.current].map(
      (one) => one?.patientPhone?.code,
    );
    // The member's own code comes first, then the default from the feature flag, then the code of
    // the current profile. With no member code and no flag, a profile code of 44 gives "+44"; if
    // all three are missing, the text is empty.
    this.phoneCode = (code && `+${code}`) || String(defaultCode || '') || (familyCode ? `+${familyCode}` : '');
    this.weightHeightService.initWeight(this.member);
    this.weightHeightService.initHeight(this.member);
    // Has to follow the lines above, because `entered` reads the telephone code and the prepared
    // measures. Taken earlier, `opened` would lack them, and values that the form filled in itself
    // would look like the user's changes.
    if (this._id) this.opened = this.entered;
    this.keepEntries();
  }

  async onDone(): Promise<void> {
    if (this.isSubAccount ? !this.#checkMember() : !this.#checkInvitation()) return;
    await this.submit(async () => {
      const isSaved = await (this.isSubAccount ? saveOwnChanges(this, this.services) : this.#invite());
      // Hands `submit` the step that leaves the view, or a false value if nothing was saved.
      return isSaved && (() => this.services.viewService.leave(this));
    });
  }

  /** Resolves with the stored member, or with `opened` if the service has none, as for a new member. */
  async readStored(): Promise<Partial<FamilyMember>> {
    return (this._id && (await this.services.familyService.readMember(this._id))) || this.opened;
  }

  async saveChanges(changes: Partial<FamilyMember>, stored: Partial<FamilyMember>): Promise<void> {
    // Changes win over stored values, and fields that the user left alone keep what is stored now.
    // `_id` comes last, so it is always the form's own, and null for a new member.
    const member = { ...stored, ...changes, _id: this._id } as FamilyMember;
    await this.services.familyService._saveFamilyMember(member, this);
    // Runs only once the service has saved, and passes on the merged member, not just the changes.
    this.onSaved?.(member);
  }

  protected override get formEntries(): unknown {
    // `entered` has only the date itself and the prepared measures, so the date control's state
    // and the measures as typed are listed too, as is the invitation address, which isn't part of
    // a member.
    const { birthDate, entered, height, heightInches, relatedProfileEmail, weight } = this;
    return [entered, birthDate, weight, height, heightInches, relatedProfileEmail];
  }

  protected override fail(error: unknown): void {
    this.services.reports.trackError(error);
    super.fail(error);
  }

  /**
   * Stops at the first problem, so the user is told about one field at a time.
   */
  #checkMember(): boolean {
    const [firstName, lastName] = [this.firstName.trim(), this.lastName.trim()];
    if (!nameRules.validateNames(firstName, lastName))
      this.refuse(firstName && !lastName ? 'lastName' : 'firstName', texts.invalidNameMessage);
    else if (!this.#checkBirthDate() || !this.validateMeasures()) return false;
    else if (this.showFamilyMemberContacts && this.personalEmail.trim() && !validateEmail(this.personalEmail.trim()))
      this.refuse('personalEmail', texts.invalidEmail);
    else return true;
    return false;
  }

  #checkInvitation(): boolean {
    const isValid = validateEmail(this.relatedProfileEmail.trim());
    if (!isValid) this.refuse('relatedProfileEmail', texts.enteredEmailInvalid);
    // The birth date is checked only after the address has passed, which avoids a second message.
    return isValid && this.#checkBirthDate();
  }

  #checkBirthDate(): boolean {
    const problem = birthDateProblem(this.birthDate);
    if (problem) this.refuse('birthDate', problem);
    return !problem;
  }

  /**
   * Texts are trimmed, so added spaces alone don't make a difference from `opened`. `plainCodeOf`
   * undoes the display form of the telephone code.
   */
  get entered(): FamilyMember {
    const { relationship, sex, weightHeightService, weightUnit, heightUnit } = this;
    return {
      _id: this._id,
      firstName: this.firstName.trim(),
      lastName: this.lastName.trim(),
      birthDate: plainCopy(this.birthDate.dateObj),
      sex,
      relationship,
      weight: weightHeightService.preparedWeight(),
      weightUnit,
      height: weightHeightService.preparedHeight(),
      heightUnit,
      personalEmail: this.personalEmail.trim(),
      patientPhone: { code: plainCodeOf(this.phoneCode), phoneNumber: this.phoneNumber },
    };
  }

  async #invite(): Promise<boolean> {
    await this.services.familyService._saveRelatedProfile({
      relationship: this.relationship,
      birthDate: plainCopy(this.birthDate.dateObj),
      relatedProfileEmail: this.relatedProfileEmail.trim(),
    });
    this.services.loadingTool.tellSaved();
    // Reached only if the request succeeded; a rejection passes to `submit` instead.
    return true;
  }
}
