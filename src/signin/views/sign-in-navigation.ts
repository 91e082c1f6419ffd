import type { ViewEntry } from './define-view';
import type { LoginViewId } from './login-views';

/** Ways from view to view. */
export interface SignInNavigation {
  /** Shows a view with its model. */
  navigate<Model extends object>(entry: ViewEntry<Model>): void;
  /** Shows a view that makes its own model. */
  open(view: LoginViewId): void;
  navigateBack(): void;
  navigateToLoginMain(): void;
  navigateToSignUp(): void;
}
