import { type FormServices, ScreenForm } from '../../shell/forms/screen-form';
import { takeEarlierTry } from '../../shell/requests/earlier-try';

type Used = 'labCatalogue' | 'profileService' | 'user';
export type LabFormServices = FormServices<Used>;

export async function addResult(services: LabFormServices, adding: Promise<unknown>) {
  const { loadingTool } = services;
  await takeEarlierTry(loadingTool.guardSlowSave(adding), services);
  loadingTool.tellSaved();
  return true;
}

/** Form with lab values. Changes of stored values are saved when the user leaves the screen. */
export abstract class LabEntryViewModel extends ScreenForm<Used> {
  /** number of views that are closed: `back` when the user goes back, `added` after the user has pressed "Add" */
  protected steps = { back: 1, added: 1 };
  #hasFailed = false;
  /** function that leaves the screen, after a successful save or when the user gives up the unsaved values */
  #leave = () => {};

  /** true if the values are new; they are then stored only when the user presses "Add" */
  abstract get addVisible(): boolean;

  protected abstract override get formEntries(): unknown;
  /** Saves the values. Resolves with false if the user chooses to stay on this screen. */
  protected abstract save(): Promise<boolean>;

  get canChange(): boolean {
    return this.services.user.canWrite;
  }

  get stepsBack(): number {
    return this.steps.back;
  }

  /** Returns whether there is something to save. This is true after a failed save, because it is unknown what the
   *  service has stored. */
  override hasUnsavedChanges(): boolean {
    return this.canChange && (this.#hasFailed || super.hasUnsavedChanges());
  }

  async add(): Promise<void> {
    if (!this.hasProblem()) await this.#saveAndLeave(() => this.services.viewService.leave(this, this.steps.added));
  }

  /** Saves the values and leaves the screen. Called when the user presses Enter in a field. */
  finish(): Promise<void> {
    return this.addVisible ? this.add() : this.#saveAndLeave(this.#goBack);
  }

  holdLeaving(leave: () => void): boolean {
    if (this.addVisible || !this.hasUnsavedChanges()) return false;
    void this.#saveAndLeave(leave);
    return true;
  }

  /** Returns whether a required value is missing. Subclasses with required values override this, and mark the empty
   *  field. */
  protected hasProblem(): boolean {
    return false;
  }

  protected override fail(error: unknown): void {
    this.loading = false;
    const { dialogs, viewService } = this.services;
    // Leaving the screen saves the values first. If that keeps failing, the user may leave without saving.
    if (this.#hasFailed && !this.addVisible) viewService.unsavedChangesOf(this).showUnsavedChangesDialog(this.#leave);
    else void dialogs.showMessage(error);
    this.#hasFailed = true;
  }

  #goBack = (): unknown => this.services.viewService.leave(this, this.steps.back);

  #saveAndLeave(leave: () => void): Promise<void> {
    const { viewService } = this.services;
    const view = viewService.getCurrentViewModel();
    this.#leave = leave;
    return this.submit(async () => {
      if (this.hasUnsavedChanges()) {
        if (!(await this.save())) return undefined;
        this.keepEntries();
        this.#hasFailed = false;
      }
      // The user may have opened another view during the save, and must stay there.
      return () => viewService.getCurrentViewModel() === view && leave();
    });
  }
}
