import { config } from '../../../config';
import { texts } from '../../../localization';
import { ViewModel } from '../../../toolkit';
import { siteLink } from '../../links/site-link';
import type { AccountRow, AccountServices } from '../account-actions';
import { optionsView } from '../views';
import { type DocumentLink, type TermsRecord, termsLinks } from './documents';
import { signInLine } from './sign-in-kind';

export class OptionsViewModel extends ViewModel {
  readonly language = texts._language;
  readonly languages = config.supportedLanguages;
  readonly signInLine: string;
  readonly isAnonymous: boolean;
  documents: DocumentLink[] = [];
  isLoading = false;

  constructor(private readonly services: AccountServices) {
    super();
    this.isAnonymous = services.user.isAnonymous;
    this.signInLine = signInLine(services.user);
  }

  /** Returns the visible rows of one group, including those that features have added. */
  rows(group: AccountRow['group']): AccountRow[] {
    return this.services.accountActions.accountRows.filter((row) => row.group === group && (row.isShown?.() ?? true));
  }

  /** Reads the service's list of terms of use. If that list is empty, the company's own terms are shown instead. */
  async loadDocuments(): Promise<void> {
    const { dialogs, requests, site, viewService } = this.services;
    this.isLoading = true;
    try {
      const terms = await requests.getJSON<TermsRecord[] | null>(`getAllTerms/${texts._language}`);
      this.documents = terms?.length ? termsLinks(terms, site.root) : companyLinks();
    } catch (error) {
      // The error is shown only if the settings are still open.
      if (viewService.isBound(optionsView)) void dialogs.showMessage(error);
    } finally {
      this.isLoading = false;
    }
  }

  openDocument({ address }: DocumentLink): void {
    this.services.links.openLink(address);
  }

  changeLanguage(select: { value: string }): void {
    void this.services.accountActions.changeLanguage(select);
  }

  signOut(): void {
    void this.services.accountActions.logout();
  }

  createAccount(): void {
    this.services.accountActions.login();
  }
}

const companyLinks = (): DocumentLink[] => [
  { id: 'default-term', title: texts.termsAndConditions, address: siteLink('termsLink') },
  { id: 'default-privacy', title: texts.privacyPolicy, address: siteLink('privacyPolicyLink') },
];
