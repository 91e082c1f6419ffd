import { getNames, texts } from '../../localization';
import { type ConsentText, pageValues, type TermsDocument } from '../page-values';
import { AccountForm } from '../parts/account-form';
import { TermsReader } from '../terms/terms-reader';
import { isFilled, type Problems, type RequiredField, requiredFieldMessage } from './fields';

interface Consent {
  text: string;
  isAccepted: boolean;
  original: ConsentText;
}

/** What the person agreed to. */
export interface TermsData {
  acceptedTermsList: Pick<TermsDocument, 'name' | 'language'>[];
  consents?: ConsentText[];
}

/** What every form of a new account has: terms, consents and fields that can't be left out. */
export abstract class EssentialsBaseViewModel extends AccountForm {
  /** of a person who has an account already */
  existingUserName = '';
  /** Their documents give none. */
  hasNoMiddleName = false;
  requiredFields: RequiredField[] = [];
  isTermsAccepted = false;
  /** They stand in the place of the one question about the terms. */
  consents: Consent[] = [];
  /** what the consents are about */
  readonly reader = new TermsReader(this.services);
  /** of the last attempt, each with the entry that was refused */
  problems: { field: string; text: string; entry: unknown }[] = [];

  /** empty for somebody without a name */
  get initials(): string {
    return this.existingUserName === texts.clientAnonymous ? '' : getNames(this.existingUserName).initials;
  }

  get hasAgreed(): boolean {
    return this.consents.length ? this.consents.every(({ isAccepted }) => isAccepted) : this.isTermsAccepted;
  }

  switchAccount(): void {
    this.abandon();
    this.services.navigation.navigateToLoginMain();
  }

  openTermsAndConditions(): void {
    this.services.outsidePages.openTermsAndConditions();
  }

  openPrivacyPolicy(): void {
    this.services.outsidePages.openPrivacyPolicy();
  }

  get documents(): TermsDocument[] {
    return pageValues.termsData ?? [];
  }

  setConsentsList(): void {
    this.consents = (pageValues.termsConsents ?? []).map((original) => ({
      text: typeof original === 'string' ? original : original.text,
      isAccepted: false,
      original,
    }));
  }

  override problemWith(field: keyof Problems): string {
    const problem = this.problems.find((entry) => entry.field === field);
    return problem && problem.entry === this.get(field) ? problem.text : '';
  }

  /** Says everything that is wrong at once, each beside its entry. */
  protected refuseAll(problems: Problems): void {
    this.problems = Object.entries(problems).map(([field, text]) => ({ field, text, entry: this.get(field) }));
  }

  protected findMissing(): Problems {
    const missing = this.requiredFields.filter(
      ({ id, customValidation = isFilled }) => !customValidation(this.get(id)),
    );
    return {
      ...Object.fromEntries(missing.map(({ id }) => [id, requiredFieldMessage(id)])),
      ...(!this.hasAgreed && { hasAgreed: texts.clientAlertAgreeTerms }),
    };
  }

  getTermsData(): TermsData {
    const acceptedTermsList = this.documents.map(({ name, language }) => ({ name, language }));
    const consents = this.consents.map(({ original }) => original);
    return { acceptedTermsList, ...(consents.length && { consents }) };
  }
}
