import type { SignInServices } from './services';
import type { SignInView } from './views/define-view';
import type { LoginViewId } from './views/login-views';

/** One group of screens. */
export interface SignInFeature {
  views: SignInView[];
  /** Reads what other pages and the address left. Runs at once, before anything is awaited. */
  start?(services: SignInServices): void;
  /** Answers a view when the page was opened for this feature. The first answer of the list counts. */
  firstView?(services: SignInServices): LoginViewId | undefined;
}
