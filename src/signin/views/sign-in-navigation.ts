import { type AddressChange, answerBackButton, BACK, ViewModel } from '../../toolkit';
import type { View } from '../../toolkit/view';
import type { SignInServices } from '../services';
import { SignInError } from '../sign-in-error';
import type { SignInView, ViewCallbacks, ViewEntry } from './define-view';
import { type LoginViewId, LoginViews } from './login-views';

interface ViewRecord {
  definition: SignInView;
  view: View;
  /** view model of a view that creates its own; it lasts as long as the page */
  ownModel?: object;
  /** true if the code for the view model is loaded */
  isLoaded: boolean;
  /** true while `view` is connected with a view model */
  isBound: boolean;
}

/** Navigates between views, and connects each view with its view model. */
export class SignInNavigation {
  /** view model and transition with which each view was opened last */
  readonly viewsById: Partial<Record<LoginViewId, ViewEntry>> = {};
  readonly #records = new Map<string, ViewRecord>();

  constructor(private readonly services: SignInServices) {}

  registerViews(definitions: SignInView[]): void {
    for (const definition of definitions) {
      const view = this.services.app.viewEngine.define({ id: definition.id.slice(1), screen: definition.screen });
      this.#records.set(definition.id, { definition, view, isLoaded: !definition.load, isBound: false });
    }
  }

  /** Shows a view with its view model. */
  navigate<Model extends object>(entry: ViewEntry<Model>): void {
    const { app, nativeShell, reports } = this.services;
    // Hides the loading indicator of the previous step, because the user has to enter something now.
    app.hideLoading();
    const id = typeof entry.view === 'string' ? entry.view : entry.view.id;
    const record = this.#records.get(id)!;
    const { view } = record;
    if (!record.isBound || view.viewModel !== entry.viewModel) {
      dispose(view.viewModel);
      view.bindModel(entry.viewModel);
      record.isBound = true;
    }
    this.viewsById[id] = { ...entry, view: id };
    reports.trackLoginEvent('', id, 'VIEW');
    const slides = nativeShell.device.system && entry.transition !== 'none';
    app.navigate(id, slides ? 'slide:left' : undefined);
  }

  /** Returns the view model of a view, or undefined if the code of the view model isn't loaded yet. */
  getModel(id: LoginViewId): object | undefined {
    const record = this.#records.get(id);
    return record?.isLoaded ? this.#ownModel(record) : undefined;
  }

  /** Replaces the view model of a view. Only scripts of clinics call this. */
  setModel(id: LoginViewId, viewModel: object): void {
    this.#records.get(id)!.ownModel = viewModel;
  }

  /** Loads the code for the view models of all views, because scripts may ask for any of them. */
  async loadAll(): Promise<void> {
    await Promise.all([...this.#records.values()].map((record) => this.#load(record)));
  }

  /** Creates the view model of a view, unless it exists already, and then opens the view. The view's definition must
   *  have `createModel`. Resolves with the view model, or with undefined if the view wasn't opened. */
  async open(id: LoginViewId, transition?: ViewEntry['transition']): Promise<object | undefined> {
    const { app, messages } = this.services;
    const record = this.#records.get(id)!;
    const before = app.view();
    app.showLoading();
    try {
      const viewModel = await this.#loadModel(record).finally(() => app.hideLoading());
      if (app.view() !== before) return undefined;
      this.navigate({ view: record.definition, viewModel, transition });
      return viewModel;
    } catch (error) {
      messages.showError(error);
      return undefined;
    }
  }

  /** Opens the page's first view, and resolves when it is visible. Rejects if the view can't be loaded. The start
   *  overlay then shows the error. */
  async openFirst(id: LoginViewId): Promise<void> {
    const { viewEngine } = this.services.app;
    const record = this.#records.get(id)!;
    const viewModel = await this.#loadModel(record);
    const isShown = new Promise<void>((resolve, reject) => {
      record.view.bind('afterShow', () => resolve());
      viewEngine.bind('loadFailed', () => reject(new SignInError('NetworkingError')));
    });
    this.navigate({ view: record.definition, viewModel, transition: 'none' });
    await isShown;
  }

  navigateBack(): void {
    this.services.app.navigate(BACK);
  }

  navigateToLoginMain(): void {
    void this.open(LoginViews.loginMain);
  }

  navigateToSignUp(): void {
    void this.open(LoginViews.signUp);
  }

  /** Connects the views with the browser's buttons. Called once, when the application has begun. */
  followSteps(): void {
    const { app, messages, nativeShell } = this.services;
    // The browser's history still contains views that were closed. Their view models no longer exist, so these history
    // entries are skipped.
    const passClosed = (change: AddressChange) => {
      if (change.steps !== 0 && !this.#records.get(`#${change.url}`)?.isBound) change.passOver();
    };
    app.router.bind('back', (change) => {
      passClosed(change);
      if (!change.defaultPrevented) this.#leave(app.view());
    });
    app.router.bind('change', passClosed);
    answerBackButton(() => {
      const viewModel = app.view()?.viewModel as ViewCallbacks | undefined;
      if (viewModel?.onBackButton?.()) return;
      if (app.history.position > 0) this.navigateBack();
      else nativeShell.leave();
    });
    app.viewEngine.bind('loadFailed', () => {
      if (!app.viewEngine.shown) return;
      messages.showError(new SignInError('NetworkingError'));
      this.navigateBack();
    });
  }

  async #loadModel(record: ViewRecord): Promise<object> {
    await this.#load(record);
    return this.#ownModel(record);
  }

  async #load(record: ViewRecord): Promise<void> {
    if (!record.isLoaded) await record.definition.load!();
    record.isLoaded = true;
  }

  #ownModel(record: ViewRecord): object {
    const { createModel, id } = record.definition;
    if (!record.ownModel && !createModel) throw new Error(`${id} opens with a model of its caller`);
    record.ownModel ??= createModel!(this.services);
    return record.ownModel;
  }

  #leave(view: View | undefined): void {
    const record = view && this.#records.get(`#${view.id}`);
    if (!record) return;
    (record.view.viewModel as ViewCallbacks | undefined)?.onNavigateBack?.();
    if (record.ownModel) return;
    record.isBound = false;
    dispose(record.view.viewModel);
    record.view.releaseModel(this.services.app.viewEngine.isVisible(record.view));
  }
}

const dispose = (viewModel?: object) => {
  if (viewModel instanceof ViewModel) viewModel.dispose();
};
