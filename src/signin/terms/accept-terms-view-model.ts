/*
 * Compares a typed signature with the person's full name, adds the signed record to the current
 * sign-up, and then tells the opener through `done`. The checks run inside the inherited `submit`,
 * and a refused signature ends them before anything is stored.
 */
import { fill, formatDate, texts } from '../../localization';
import { comparableName } from '../../shell/helpers/copied-text';
import type { TermsDocument } from '../page-values';
import { AccountForm, type Done } from '../parts/account-form';
import type { SignInServices } from '../services';

interface ToSign {
  fullName: string;
  terms: TermsDocument;
}

/** Shows a document that the person signs by typing their name. */
export class AcceptTermsViewModel extends AccountForm<{ done: Done }> {
  readonly termsHeading: string;
  readonly termsParagraph: string;
  readonly termsMarkup: string;
  readonly currentDate = formatDate(new Date(), 'd MMMM yyyy');
  readonly fullName: string;
  signature = '';

  constructor(
    services: SignInServices,
    private readonly toSign: ToSign,
  ) {
    super(services);
    const { title, text = '' } = toSign.terms;
    this.fullName = toSign.fullName;
    this.termsHeading = fill(texts.clientSignTermsHeading, { termsTitle: title });
    this.termsParagraph = fill(texts.clientSignTermsParagraph, { termsLink: title });
    this.termsMarkup = text;
  }

  onAccept(): Promise<void> {
    return this.submit(async () => {
      const signature = this.signature.trim();
      if (!signature) return this.refuse('signature', texts.clientSignTermsEmptySignature);
      // Case, spacing and the encoding of accents don't count: "zoë müller-smith" passes for "Zoë
      // Müller-Smith", but "Zoë Müller" doesn't.
      if (comparableName(signature) !== comparableName(this.fullName))
        return this.refuse('signature', texts.clientSignTermsIncorrectSignature);
      const { name, language } = this.toSign.terms;
      const date = new Date().toISOString();
      const signed = { name, language, fullName: this.fullName, signature, date };
      this.services.signUp.current.updateSignatureData(signed);
      // A handler of `done` can set `until` on this object. The submission then lasts until that
      // work has finished, so the event must be triggered before the `await`.
      const done: Done = {};
      this.trigger('done', done);
      await done.until;
    });
  }

  onDeny(): void {
    this.services.navigation.navigateBack();
  }
}
