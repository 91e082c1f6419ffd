/*
 * Asks a yes-or-no question in a window and reports the reply through a callback. The window holds
 * the latest question, and the question closes the window when it is answered.
 */
import { format, getLanguageText, texts } from '../../../localization';
import type { Services } from '../../../shell/services';
import { ObservableObject } from '../../../toolkit';
import type { ProtocolCatalogEntry } from '../model/installed-protocol';

/** Question whether the patient agrees to the terms before a protocol is installed. */
export class TermsQuestion extends ObservableObject {
  constructor(
    private readonly services: Pick<Services, 'links'>,
    private readonly entry: ProtocolCatalogEntry,
    private readonly window: Pick<TermsWindow, 'close'>,
    private readonly answer: (isAgreed: boolean) => void,
  ) {
    super();
  }

  get getBeforeInstallText(): string {
    return format(texts.beforeInstallingProtocol, getLanguageText(this.entry.name));
  }

  get hasPrivacy(): boolean {
    return Boolean(this.entry.privacyLink);
  }

  openTerms(): void {
    this.#open(this.entry.termsLink);
  }

  openPrivacy(): void {
    this.#open(this.entry.privacyLink);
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
    // Closes before answering, so that a callback that opens another question at once finds
    // `isOpen` false. In the reverse order, `open` would cancel this question, calling `answer`
    // twice, and `close` would then hide the new one.
    this.window.close();
    this.answer(isAgreed);
  }
}

/** Window that shows a `TermsQuestion` over the current view. */
export class TermsWindow extends ObservableObject {
  isOpen = false;
  question?: TermsQuestion;

  open(question: TermsQuestion): void {
    // Answers a replaced question with false. `question` stays set after closing, so `isOpen`
    // tells whether it is still unanswered.
    if (this.isOpen) this.question?.onCancel();
    Object.assign(this, { isOpen: true, question });
  }

  close(): void {
    this.isOpen = false;
  }
}
