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

/** Lab values that are being written. What is already stored is saved when its screen is left, all else by "Add". A save
 *  that fails keeps the screen with all that was typed. */
export abstract class LabEntryViewModel extends ScreenForm<Used> {
  /** views to go back when it is left, and after "Add" */
  protected steps = { back: 1, added: 1 };
  #hasFailed = false;
  /** where the user goes as soon as all is saved */
  #leave = () => {};

  /** Nothing is stored before "Add" was pressed. */
  abstract get addVisible(): boolean;

  protected abstract override get formEntries(): unknown;
  /** Answers false when the user goes on here. */
  protected abstract save(): Promise<boolean>;

  get canChange(): boolean {
    return this.services.user.canWrite;
  }

  get stepsBack(): number {
    return this.steps.back;
  }

  /** After a save that failed nobody knows what is stored, whatever the entries say by now. */
  override hasUnsavedChanges(): boolean {
    return this.canChange && (this.#hasFailed || super.hasUnsavedChanges());
  }

  async add(): Promise<void> {
    if (!this.hasProblem()) await this.#saveAndLeave(() => this.services.viewService.leave(this, this.steps.added));
  }

  /** Enter in a field. */
  finish(): Promise<void> {
    return this.addVisible ? this.add() : this.#saveAndLeave(this.#goBack);
  }

  holdLeaving(leave: () => void): boolean {
    if (this.addVisible || !this.hasUnsavedChanges()) return false;
    void this.#saveAndLeave(leave);
    return true;
  }

  /** Says beside the field what is missing. */
  protected hasProblem(): boolean {
    return false;
  }

  protected override fail(error: unknown): void {
    this.loading = false;
    // Nobody is held on a screen that can't be saved.
    const { dialogs, viewService } = this.services;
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
      // The user may be elsewhere by now, and stays there.
      return () => viewService.getCurrentViewModel() === view && leave();
    });
  }
}
