import type { SignInServices } from './services';
import type { SignInView } from './views/define-view';
import type { LoginViewId } from './views/login-views';

/** Group of screens on the sign-in page. */
export interface SignInFeature {
  views: SignInView[];
  /** Reads what other pages and the address have left. Runs synchronously, at the page's start. */
  start?(services: SignInServices): void;
  /** Returns a view if the page was opened for this feature. The first feature in the list that returns one wins. */
  firstView?(services: SignInServices): LoginViewId | undefined;
}
