import type { AppLink } from '../../platform/native-shell';
import type { EmailLookUp } from '../server/accounts';
import type { Arrival, SignInData } from '../user-data';
import type { LoginViewId } from '../views/login-views';

/** Functions that can differ between clinics. A clinic's script can replace the whole object. */
export interface LoginSpecificService {
  /** Runs before the first view is shown. The view waits for this function, but only for some seconds. */
  init(): Promise<unknown>;
  getCustomInitialView(): LoginViewId | undefined;
  /** Runs before the start overlay disappears. The overlay waits for this function, but only for some seconds. */
  beforeLoginStart(): Promise<unknown>;
  onUniversalLink(link: AppLink): void;
  navigateToMain(userData: Arrival, extra?: object): void | Promise<void>;
  onEmailFound(email: string, reply: EmailLookUp): Promise<EmailLookUp>;
  onResetPassword(): Promise<unknown>;
  onBeforeRedirectToHome(userData: SignInData): Promise<unknown>;
}
