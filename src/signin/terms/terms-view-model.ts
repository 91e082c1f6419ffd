import { ViewModel } from '../../toolkit';
import type { SignInServices } from '../services';

interface TermsOptions {
  /** True if the user already has an account, false during a registration. The view's heading depends on this. */
  labelForLoggedUser?: boolean;
}

/** Asks the user to accept the terms. Going back declines them. */
export class TermsViewModel extends ViewModel<{ terms_accepted: object; terms_declined: object }> {
  afterSignUp = true;
  /** true while the user's decision is being stored */
  loading = false;

  constructor(private readonly services: SignInServices) {
    super();
  }

  setOptions({ labelForLoggedUser = false }: TermsOptions = {}): void {
    this.afterSignUp = !labelForLoggedUser;
  }

  openTermsAndConditions(): void {
    this.services.outsidePages.openTermsAndConditions();
  }

  openPrivacyPolicy(): void {
    this.services.outsidePages.openPrivacyPolicy();
  }

  onAccept(): void {
    if (!this.loading) this.trigger('terms_accepted', {});
  }

  onNavigateBack(): void {
    this.trigger('terms_declined', {});
  }
}
