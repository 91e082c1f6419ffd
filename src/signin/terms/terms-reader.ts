import { ObservableObject } from '../../toolkit';
import type { TermsDocument } from '../page-values';
import type { SignInServices } from '../services';
import { termsDocumentView } from './views';

/** Shows a document that the person is asked to accept. */
export class TermsReader extends ObservableObject {
  header = '';
  termsMarkup = '';
  /** opens the `TermsPopup`, which the form's screen must contain */
  isOpen = false;

  constructor(private readonly services: Pick<SignInServices, 'links' | 'navigation' | 'server'>) {
    super();
  }

  open({ title, name, language, text }: TermsDocument): void {
    const { links, navigation, server } = this.services;
    // Some documents have no text of their own, but a page on the site.
    if (!text) links.openLink(`${server.url}/terms/${name}/${language}`);
    else if (matchMedia('(min-width: 768px)').matches)
      Object.assign(this, { header: title, termsMarkup: text, isOpen: true });
    else {
      const viewModel = { termsTitle: title, termsMarkup: text };
      navigation.navigate({ view: termsDocumentView, viewModel });
    }
  }

  closeModal(): void {
    this.isOpen = false;
  }
}
