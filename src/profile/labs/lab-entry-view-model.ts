import { texts } from '../../localization';
import type { BackReplacement } from '../../shell/navigation/section-history';
import type { Services } from '../../shell/services';
import { FormViewModel } from '../../toolkit';

export type EntryServices = Pick<
  Services,
  'dialogs' | 'labCatalogue' | 'loadingTool' | 'navigation' | 'user' | 'viewService'
>;

/** Lab values that are being written. What is already stored is saved when its screen is left, all else by "Add". A save
 *  that fails keeps the screen with all that was typed. */
export abstract class LabEntryViewModel extends FormViewModel {
  /** views to go back when it is left, and after "Add" */
  protected steps = { back: 1, added: 1 };
  #kept = '';
  #isLeaving = false;
  #hasFailed = false;

  constructor(protected readonly services: EntryServices) {
    super();
  }

  /** Nothing is stored before "Add" was pressed. */
  abstract get addVisible(): boolean;

  /** all that can be changed */
  protected abstract get entry(): unknown;
  protected abstract save(): Promise<unknown>;

  get canChange(): boolean {
    const { user } = this.services;
    return !user.isShare && user.customData.isReadOnly !== true;
  }

  async add(): Promise<void> {
    if (!this.hasProblem()) await this.#saveAndLeave(this.steps.added);
  }

  /** Enter in a field. */
  finish(): Promise<void> {
    return this.addVisible ? this.add() : this.#saveAndLeave(this.steps.back);
  }

  replaceBackView(): BackReplacement {
    if (this.#isLeaving || (!this.#isChanged && this.steps.back === 1)) return;
    if (this.addVisible && this.#isChanged) void this.#askToLeave();
    else void this.#saveAndLeave(this.steps.back);
    return { keepOldView: true };
  }

  onBeforeUnload(event: BeforeUnloadEvent): void {
    if (this.#isChanged) event.preventDefault();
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
    // Nobody is held on a screen that can't be saved.
    if (this.#hasFailed && !this.addVisible) void this.#askToLeave();
    else void this.services.dialogs.showMessage(error);
    this.#hasFailed = true;
  }

  get #isChanged(): boolean {
    return this.canChange && JSON.stringify(this.entry) !== this.#kept;
  }

  #saveAndLeave(steps: number): Promise<void> {
    return this.submit(async () => {
      if (this.#isChanged) {
        await this.services.loadingTool.guardSlowSave(this.save());
        this.keep();
      }
      return () => this.#leave(steps);
    });
  }

  async #askToLeave(): Promise<void> {
    const isSure = await this.services.dialogs.showConfirmWithOptions({
      message: texts.cancelNote_confirmMessage,
      confirmButtons: texts.cancelNote_confirmButtons,
    });
    if (isSure) this.#leave(this.steps.back);
  }

  /** The user may be in another section by now, and stays there. */
  #leave(steps: number): void {
    const { navigation, viewService } = this.services;
    if (viewService.getCurrentViewModel() !== this) return;
    this.#isLeaving = true;
    navigation.goBack(steps);
  }
}
