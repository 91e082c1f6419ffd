import type { AppLink } from '../../platform/native-shell';
import type { EmailLookUp } from '../server/accounts';
import type { Arrival, SignInData } from '../user-data';
import type { LoginViewId } from '../views/login-views';

/** All that differs between editions of the page. An edition replaces it whole. */
export interface LoginSpecificService {
  /** The first view waits for it, some seconds at most. */
  init(): Promise<unknown>;
  getCustomInitialView(): LoginViewId | undefined;
  /** The start overlay stays until it settles, some seconds at most. */
  beforeLoginStart(): Promise<unknown>;
  onUniversalLink(link: AppLink): void;
  navigateToMain(userData: Arrival, extra?: object): void | Promise<void>;
  onEmailFound(email: string, reply: EmailLookUp): Promise<EmailLookUp>;
  onResetPassword(): Promise<unknown>;
  onBeforeRedirectToHome(userData: SignInData): Promise<unknown>;
}
