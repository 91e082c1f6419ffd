import type { BackReplacement } from '../../shell/navigation/section-history';
import type { SectionChange } from '../../shell/navigation/section-service';
import { UnsavedChangesService } from '../../shell/navigation/unsaved-changes-service';
import type { Services } from '../../shell/services';
import { FormViewModel } from '../../toolkit';

export type EntryServices = Pick<
  Services,
  | 'accountActions'
  | 'dialogs'
  | 'labCatalogue'
  | 'loadingTool'
  | 'navigation'
  | 'sectionService'
  | 'user'
  | 'viewService'
>;

/** Lab values that are being written. What is already stored is saved when its screen is left, all else by "Add". A save
 *  that fails keeps the screen with all that was typed. */
export abstract class LabEntryViewModel extends FormViewModel {
  /** views to go back when it is left, and after "Add" */
  protected steps = { back: 1, added: 1 };
  readonly #unsaved: UnsavedChangesService;
  #kept = '';
  #hasFailed = false;
  /** where the user goes as soon as all is saved */
  #leave = () => {};

  constructor(protected readonly services: EntryServices) {
    super();
    this.#unsaved = new UnsavedChangesService(services, this);
  }

  /** Nothing is stored before "Add" was pressed. */
  abstract get addVisible(): boolean;

  /** all that can be changed */
  protected abstract get entry(): unknown;
  protected abstract save(): Promise<unknown>;

  get canChange(): boolean {
    return this.services.user.canWrite;
  }

  hasProfileChanges(): boolean {
    return this.canChange && JSON.stringify(this.entry) !== this.#kept;
  }

  async add(): Promise<void> {
    if (!this.hasProblem()) await this.#saveAndLeave(() => this.services.navigation.goBack(this.steps.added));
  }

  /** Enter in a field. */
  finish(): Promise<void> {
    return this.addVisible ? this.add() : this.#saveAndLeave(this.#goBack);
  }

  replaceBackView(): BackReplacement {
    if (!this.#unsaved.shouldInterrupt() && this.steps.back === 1) return;
    this.#end(this.#goBack);
    return { keepOldView: true };
  }

  /** Browsers close the view with its section. */
  onBeforeSectionChange(change: SectionChange): void {
    if (change.shouldSkipNavigation || !this.#unsaved.shouldInterrupt()) return;
    change.shouldSkipNavigation = true;
    this.#end(() => this.services.sectionService.goToSection(change.section));
  }

  onBeforeLogout(record: { cancelLogout: boolean }): void {
    this.#unsaved.onBeforeLogout(record);
  }

  onBeforeUnload(event: BeforeUnloadEvent): void {
    this.#unsaved.onBeforeUnload(event);
  }

  /** Says beside the field what is missing. */
  protected hasProblem(): boolean {
    return false;
  }

  /** The entry is stored as it stands. */
  protected keep(): void {
    this.#kept = JSON.stringify(this.entry);
  }

  protected override fail(error: unknown): void {
    this.loading = false;
    // Nobody is held on a screen that can't be saved.
    if (this.#hasFailed && !this.addVisible) this.#unsaved.showUnsavedChangesDialog(this.#leave);
    else void this.services.dialogs.showMessage(error);
    this.#hasFailed = true;
  }

  #goBack = (): void => this.services.navigation.goBack(this.steps.back);

  #end(leave: () => void): void {
    if (this.addVisible && this.hasProfileChanges()) this.#unsaved.showUnsavedChangesDialog(leave);
    else void this.#saveAndLeave(leave);
  }

  #saveAndLeave(leave: () => void): Promise<void> {
    this.#leave = leave;
    return this.submit(async () => {
      if (this.hasProfileChanges()) {
        await this.services.loadingTool.guardSlowSave(this.save());
        this.keep();
        this.#hasFailed = false;
      }
      // The user may be elsewhere by now, and stays there.
      return () => this.services.viewService.getCurrentViewModel() === this && leave();
    });
  }
}
