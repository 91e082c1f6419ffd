import type { SignInServices } from '../services';

type Needs = Pick<SignInServices, 'accountViews' | 'messages' | 'navigation' | 'server'>;

/** Asks the person to accept the terms, and remembers whether they did so on this page. */
export class TermsAcceptance {
  userAccepted = false;

  constructor(private readonly services: Needs) {}

  markTermsAccepted(flag: boolean): void {
    this.userAccepted = flag;
  }

  /** Opens the view for accepting the terms. If the terms were already accepted, calls `onAccepted` immediately
   *  instead. */
  async navigateToAcceptTerms(
    onAccepted: () => void,
    onDeclined?: () => void,
    options?: { labelForLoggedUser?: boolean },
  ): Promise<void> {
    const { accountViews, messages, navigation, server } = this.services;
    if (this.userAccepted) return onAccepted();
    const entry = await accountViews.getTermsView(options);
    const { viewModel } = entry;
    viewModel.bind('terms_accepted', async () => {
      if (viewModel.loading) return;
      viewModel.loading = true;
      try {
        await server.sendRequest('updateTermsAccepted', 'POST', {});
        this.userAccepted = true;
        onAccepted();
      } catch (error) {
        messages.showError(error);
      } finally {
        viewModel.loading = false;
      }
    });
    viewModel.bind('terms_declined', () => onDeclined?.());
    navigation.navigate({ ...entry, transition: 'none' });
  }
}
