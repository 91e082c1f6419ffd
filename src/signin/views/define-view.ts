import type { SignInServices } from '../services';
import type { LoginViewId } from './login-views';

/** One screen. `screen` tells which view model it takes. */
export interface SignInView<Model extends object = object> {
  id: LoginViewId;
  screen: () => Promise<{ default: new () => { $props: { vm: Model } } }>;
  /** Makes the model of a view that opens by its id alone. There is one, and it lasts as long as the page. */
  createModel?: (services: SignInServices) => Model;
  /** Brings what `createModel` needs, where that isn't there from the start. */
  load?: () => Promise<unknown>;
  /** name of that model on the page, for scripts of editions */
  modelName?: string;
}

export const defineView = <Model extends object>(view: SignInView<Model>): SignInView<Model> => view;

/** The view opens by its id alone. */
export const withOwnModel = <Model extends object>(
  view: SignInView<Model>,
  modelName: string,
  ViewModel: new (services: SignInServices) => Model,
): SignInView<Model> => ({ ...view, modelName, createModel: (services) => new ViewModel(services) });

/** What a view model may offer to the page. */
export interface ViewCallbacks {
  /** The view is left backwards: whoever waits for its answer is told. */
  onNavigateBack?(): void;
  /** Android's back button, where the view's own "Back" isn't a step back. Answers false while it is. */
  onBackButton?(): boolean;
}

/** A view with the model that it opens with. */
export interface ViewEntry<Model extends object = object> {
  /** Scripts of editions know views by their ids. */
  view: SignInView<Model> | LoginViewId;
  viewModel: NoInfer<Model>;
  /** Views slide in on phones unless it says "none". */
  transition?: 'slide' | 'none';
}

/** For scripts too: names the view by its id. The compiler still knows which model belongs to it. */
export const entryOf = <Model extends object>(
  view: SignInView<Model>,
  viewModel: NoInfer<Model>,
): ViewEntry<Model> => ({
  view: view.id,
  viewModel,
});
