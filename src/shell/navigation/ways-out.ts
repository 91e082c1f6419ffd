import { toRaw } from 'vue';
import type { ShellServices } from '../services';
import { UnsavedChangesService } from './unsaved-changes-service';
import type { ViewCallbacks } from './view-entry';

type Needs = Pick<ShellServices, 'accountActions' | 'dialogs' | 'moduleService' | 'sectionService'>;

/** Handles every way of leaving a view, and asks the user before unsaved entries are lost. */
export class WaysOut {
  readonly #forms = new WeakMap<ViewCallbacks, UnsavedChangesService>();

  constructor(
    private readonly services: Needs,
    /** Returns the view models of the current section's open views, or of all views if `everywhere` is true. */
    readonly openModels: (everywhere: boolean) => ViewCallbacks[],
  ) {
    const { moduleService, sectionService } = services;
    sectionService.bind('beforeSectionChange', (change) => {
      const leave = () => sectionService.goToSection(change.section);
      if (!change.shouldSkipNavigation) change.shouldSkipNavigation = this.hold(openModels(false), leave);
    });
    moduleService.bind('beforeLogout', (record) => {
      const leave = () => void services.accountActions.logout();
      if (!record.cancelLogout) record.cancelLogout = this.holdEnd(leave);
    });
  }

  /** Makes the browser ask the user before the page closes with unsaved entries. The browser chooses the text of that
   *  question itself. */
  onBeforeUnload(event: BeforeUnloadEvent): void {
    if (this.#changed(this.openModels(true)).length) event.preventDefault();
  }

  /** Like `hold`, but for closing the application and for signing out. */
  holdEnd(leave: () => void): boolean {
    const models = this.openModels(true);
    return models.some((model) => model.holdEnd?.(leave)) || this.hold(models, leave);
  }

  /** Returns true if the views have to stay for now. `leave` is then called later, once they can be left. */
  hold(models: ViewCallbacks[], leave: () => void): boolean {
    const isHeld = (model: ViewCallbacks) => !this.formOf(model).changesDiscarded && model.holdLeaving?.(leave);
    if (models.some(isHeld)) return true;
    const changed = this.#changed(models);
    changed[0]?.showUnsavedChangesDialog(() => {
      for (const form of changed) form.discardChanges();
      leave();
    });
    return changed.length > 0;
  }

  holdsEntries(): boolean {
    const models = this.openModels(false);
    return models.some(({ hasDraft }) => hasDraft) || this.#changed(models).length > 0;
  }

  /** Returns the service that asks about the unsaved entries of this view model, and creates it at the first call. */
  formOf(viewModel: ViewCallbacks): UnsavedChangesService {
    const key = toRaw(viewModel);
    const form = this.#forms.get(key) ?? new UnsavedChangesService(this.services, viewModel);
    this.#forms.set(key, form);
    return form;
  }

  #changed(models: ViewCallbacks[]): UnsavedChangesService[] {
    const forms = models.filter((model) => model.hasUnsavedChanges).map((model) => this.formOf(model));
    return forms.filter((form) => form.shouldInterrupt());
  }
}
