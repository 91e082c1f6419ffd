import type { AppLink } from '../../platform/native-shell';
import type { EmailLookUp } from '../server/accounts';
import type { Arrival, SignInData } from '../user-data';
import type { LoginViewId } from '../views/login-views';

/** Functions in which editions of the page differ. A clinic's script can replace the whole object. */
export interface LoginSpecificService {
  /** Runs before the first view, which waits some seconds for it at most. */
  init(): Promise<unknown>;
  getCustomInitialView(): LoginViewId | undefined;
  /** The start overlay stays until this settles, but some seconds at most. */
  beforeLoginStart(): Promise<unknown>;
  onUniversalLink(link: AppLink): void;
  navigateToMain(userData: Arrival, extra?: object): void | Promise<void>;
  onEmailFound(email: string, reply: EmailLookUp): Promise<EmailLookUp>;
  onResetPassword(): Promise<unknown>;
  onBeforeRedirectToHome(userData: SignInData): Promise<unknown>;
}
