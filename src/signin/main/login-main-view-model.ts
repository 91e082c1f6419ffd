import { texts } from '../../localization';
import type { EmailLookUp } from '../server/accounts';
import { EmailForm } from './email-form';
import { EmailFoundViewModel } from './email-found-view-model';
import { emailFoundView } from './views';

/** Main view of the page, where the visitor signs in, continues without an account, or begins to create one. */
export class LoginMainViewModel extends EmailForm {
  protected override readonly newcomerNotice = texts.clientAssociatedAccountNotFound;

  /** True if the visitor already uses the application without an account. They can return to it without signing in. */
  get isAnonymous(): boolean {
    return this.services.visitor.isLinkingAccount;
  }

  navigateToSignUp(): void {
    this.abandon();
    this.services.navigation.navigateToSignUp();
  }

  onBackButton(): boolean {
    if (this.isAnonymous) void this.continueAnonymous();
    return this.isAnonymous;
  }

  async continueAnonymous(): Promise<void> {
    const { loginService, messages } = this.services;
    this.abandon();
    await loginService.loginAnonymously().catch((error) => messages.showError(error));
  }

  protected override onLookedUp(reply: EmailLookUp): unknown {
    const { accountViews, navigation } = this.services;
    const { found, foundExistingAccount } = reply;
    if (found)
      return () => navigation.navigate({ view: emailFoundView, viewModel: new EmailFoundViewModel(this.services) });
    if (foundExistingAccount)
      return async () => navigation.navigate(await accountViews.getExistingAccountView(foundExistingAccount));
    return super.onLookedUp(reply);
  }
}
