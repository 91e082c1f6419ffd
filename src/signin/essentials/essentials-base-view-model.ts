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

/** Terms and consents that the person has accepted. */
export interface TermsData {
  acceptedTermsList: Pick<TermsDocument, 'name' | 'language'>[];
  consents?: ConsentText[];
}

/** Base of the form that asks for the terms, the consents and the required fields. The form is for new users, and for
 *  existing users whose profile still lacks some of this. */
export abstract class EssentialsBaseViewModel extends AccountForm {
  /** name of the user whose profile the form completes; empty for a new user */
  existingUserName = '';
  /** true if the person has confirmed that they have no middle name */
  hasNoMiddleName = false;
  requiredFields: RequiredField[] = [];
  isTermsAccepted = false;
  /** consents to accept; if there are any, they replace the single question about the terms */
  consents: Consent[] = [];
  /** shows the documents to which the consents refer */
  readonly reader = new TermsReader(this.services);
  /** error messages from the last attempt to submit the form, each with the refused value */
  problems: { field: string; text: string; entry: unknown }[] = [];

  /** initials of `existingUserName`; empty for a user without a name */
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

  /** Shows the error messages of all fields together, each beside its field. */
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
