import { toRaw } from 'vue';
import type { ShellServices } from '../services';
import { UnsavedChangesService } from './unsaved-changes-service';
import type { ViewCallbacks } from './view-entry';

type Needs = Pick<ShellServices, 'accountActions' | 'dialogs' | 'moduleService' | 'sectionService'>;

/** Every way out of a view: whoever would lose something there is asked, once, and then led where they wanted to go. */
export class WaysOut {
  readonly #forms = new WeakMap<ViewCallbacks, UnsavedChangesService>();

  constructor(
    private readonly services: Needs,
    /** models of the views that lie open in the current section, or of all there are; the uppermost first */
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

  /** The browser has words of its own for it. */
  onBeforeUnload(event: BeforeUnloadEvent): void {
    if (this.#changed(this.openModels(true)).length) event.preventDefault();
  }

  /** Before the application ends, and with it what goes on beside the open view. */
  holdEnd(leave: () => void): boolean {
    const models = this.openModels(true);
    return models.some((model) => model.holdEnd?.(leave)) || this.hold(models, leave);
  }

  /** True while the views stay; `leave` follows when the way is free. */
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

  /** Also for forms that end their changes themselves. */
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
