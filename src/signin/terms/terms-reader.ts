import { ObservableObject } from '../../toolkit';
import type { TermsDocument } from '../page-values';
import type { SignInServices } from '../services';
import { termsDocumentView } from './views';

/** Shows a document to somebody who is asked to accept it: on a phone as a view, elsewhere in a window over the form.
 *  The form's screen has a `TermsPopup` for that. */
export class TermsReader extends ObservableObject {
  header = '';
  termsMarkup = '';
  isOpen = false;

  constructor(private readonly services: Pick<SignInServices, 'navigation'>) {
    super();
  }

  open({ title, text = '' }: TermsDocument): void {
    if (matchMedia('(min-width: 768px)').matches)
      Object.assign(this, { header: title, termsMarkup: text, isOpen: true });
    else {
      const viewModel = { termsTitle: title, termsMarkup: text };
      this.services.navigation.navigate({ view: termsDocumentView, viewModel });
    }
  }

  closeModal(): void {
    this.isOpen = false;
  }
}
