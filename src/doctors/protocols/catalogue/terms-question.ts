import { format, getLanguageText, texts } from '../../../localization';
import type { Services } from '../../../shell/services';
import { ObservableObject } from '../../../toolkit';
import type { ProtocolCatalogEntry } from '../model/installed-protocol';

/** What the patient agrees to before an app comes into the profile. */
export class TermsQuestion extends ObservableObject {
  isOpen = false;
  entry?: ProtocolCatalogEntry;
  #answer?: (isAgreed: boolean) => void;

  constructor(private readonly services: Pick<Services, 'links'>) {
    super();
  }

  get getBeforeInstallText(): string {
    return format(texts.beforeInstallingProtocol, getLanguageText(this.entry?.name ?? ''));
  }

  get hasPrivacy(): boolean {
    return Boolean(this.entry?.privacyLink);
  }

  /** True when the patient agrees, or when there is nothing to agree to. */
  async ask(entry: ProtocolCatalogEntry): Promise<boolean> {
    if (!entry.termsLink) return true;
    this.entry = entry;
    this.isOpen = true;
    return new Promise((resolve) => {
      this.#answer = resolve;
    });
  }

  openTerms(): void {
    this.#open(this.entry?.termsLink);
  }

  openPrivacy(): void {
    this.#open(this.entry?.privacyLink);
  }

  onDone(): void {
    this.#close(true);
  }

  onCancel(): void {
    this.#close(false);
  }

  #open(link?: string): void {
    if (link) this.services.links.openWrittenLink(getLanguageText(link));
  }

  #close(isAgreed: boolean): void {
    this.isOpen = false;
    this.#answer?.(isAgreed);
  }
}
