import type { SignInServices } from '../services';
import type { LoginViewId } from './login-views';

/** Definition of one view. The type of `screen` determines which view model the view needs. */
export interface SignInView<Model extends object = object> {
  id: LoginViewId;
  screen: () => Promise<{ default: new () => { $props: { vm: Model } } }>;
  /** Creates the view model of a view that can be opened by its id alone. It is created once and lasts as long as the
   *  page. */
  createModel?: (services: SignInServices) => Model;
  /** Loads the code that `createModel` needs, if it is loaded lazily. */
  load?: () => Promise<unknown>;
  /** name of this view model as a global, for scripts of clinics */
  modelName?: string;
}

export const defineView = <Model extends object>(view: SignInView<Model>): SignInView<Model> => view;

/** Defines a view that creates its own view model, so that it can be opened by its id alone. */
export const withOwnModel = <Model extends object>(
  view: SignInView<Model>,
  modelName: string,
  ViewModel: new (services: SignInServices) => Model,
): SignInView<Model> => ({ ...view, modelName, createModel: (services) => new ViewModel(services) });

/** Optional functions of a view model, which the page calls. */
export interface ViewCallbacks {
  /** Called when the user leaves the view by "Back", so that code that waits for a result can stop waiting. */
  onNavigateBack?(): void;
  /** Handles Android's back button, if the view's own "Back" isn't a plain step back. Returns false if the page should
   *  go back. */
  onBackButton?(): boolean;
}

/** View, together with the view model for this opening. */
export interface ViewEntry<Model extends object = object> {
  /** scripts of clinics know views only by their ids */
  view: SignInView<Model> | LoginViewId;
  viewModel: NoInfer<Model>;
  /** On phones views slide in, unless this is "none". */
  transition?: 'slide' | 'none';
}

/** Returns an entry with the view's id, which scripts of clinics understand. The compiler still checks that the view
 *  model fits. */
export const entryOf = <Model extends object>(
  view: SignInView<Model>,
  viewModel: NoInfer<Model>,
): ViewEntry<Model> => ({
  view: view.id,
  viewModel,
});
