import type { SignInServices } from '../services';
import type { LoginViewId } from './login-views';

/** Definition of one view. The type of `screen` determines which view model the view needs. */
export interface SignInView<Model extends object = object> {
  id: LoginViewId;
  screen: () => Promise<{ default: new () => { $props: { vm: Model } } }>;
  /** Creates the view model, for views that can be opened by their id alone. It is called once, and the view model is
   *  kept until the page is closed. */
  createModel?: (services: SignInServices) => Model;
  /** Loads the code that `createModel` needs, if it is loaded lazily. */
  load?: () => Promise<unknown>;
  /** name of the global variable with this view model, for scripts of clinics */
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
  /** Called when the user leaves the view by "Back". Code that waits for a result of the view can then stop waiting. */
  onNavigateBack?(): void;
  /** Handles Android's back button, if "Back" in this view does more than open the previous view. Returns false if the
   *  page should open the previous view. */
  onBackButton?(): boolean;
}

/** View to open, together with its view model. */
export interface ViewEntry<Model extends object = object> {
  /** definition of the view, or its id, which scripts of clinics use */
  view: SignInView<Model> | LoginViewId;
  viewModel: NoInfer<Model>;
  /** Animation on phones. By default, views slide in. */
  transition?: 'slide' | 'none';
}

/** Returns a view and its view model, ready to be opened by `navigate`. The view is given by its id and not by its
 *  definition, because scripts of clinics also use the returned object, and they know views only by their ids. */
export const entryOf = <Model extends object>(
  view: SignInView<Model>,
  viewModel: NoInfer<Model>,
): ViewEntry<Model> => ({
  view: view.id,
  viewModel,
});
