import type { SignInServices } from './services';
import type { SignInView } from './views/define-view';
import type { LoginViewId } from './views/login-views';

/** Group of screens on the sign-in page. */
export interface SignInFeature {
  views: SignInView[];
  /** Reads data from the page's address, and data that other pages have stored. Runs synchronously at the page's
   *  start. */
  start?(services: SignInServices): void;
  /** Returns the first view if the page was opened for this feature. If several features return one, the first of them
   *  in `features` decides. */
  firstView?(services: SignInServices): LoginViewId | undefined;
}
