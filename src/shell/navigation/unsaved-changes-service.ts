import { watch } from 'vue';
import { texts } from '../../localization';
import { RawService } from '../../toolkit';
import type { ShellServices } from '../services';
import type { ViewCallbacks } from './view-entry';

/** Asks the user before unsaved entries of a view are lost. Each view model has its own instance. */
export class UnsavedChangesService extends RawService {
  changesDiscarded = false;
  /** Closes the open question when this controller is aborted. Undefined if no question is open. */
  #question?: AbortController;
  #answer?: Promise<void>;
  /** Leaves the form once the running save has ended. */
  #next?: () => void;

  constructor(
    private readonly services: Pick<ShellServices, 'dialogs'>,
    private readonly viewModel: ViewCallbacks,
  ) {
    super();
  }

  /** Called when the changes were saved or given up. From then on the view can be left without a question. */
  discardChanges(): void {
    this.changesDiscarded = true;
  }

  /** Closes an open question, because its form is gone. */
  endQuestion(): void {
    this.#question?.abort();
  }

  /** Waits until the user has answered an open question. Resolves with whether the user stays in the form. */
  async isStaying(): Promise<boolean> {
    await this.#answer;
    return !this.changesDiscarded;
  }

  shouldInterrupt(): boolean {
    return !this.changesDiscarded && Boolean(this.viewModel.hasUnsavedChanges?.());
  }

  /** Asks whether to leave the form, and calls `leave` if the user agrees. */
  showUnsavedChangesDialog(leave: () => void): void {
    // Waits for the end of a running save, because the user has to be asked only if the save fails.
    if (this.viewModel.loading) {
      const isSaving = () => this.viewModel.loading;
      if (!this.#next) watch(isSaving, this.#goOn, { once: true });
      this.#next = leave;
      return;
    }
    if (this.#question) return;
    this.#question = new AbortController();
    const { signal } = this.#question;
    const question = this.viewModel.leavingQuestion ?? {
      message: texts.unsavedChangesDialogContent,
      title: texts.unsavedChangesDialogTitle,
      confirmButtons: `${texts.leave},${texts.stay}`,
    };
    this.#answer = this.services.dialogs.showConfirmWithOptions({ ...question, signal }).then((isLeaving) => {
      this.#question = undefined;
      // On a phone, the native dialog stays open after the abort. The user's answer then has no effect, because the
      // form is gone.
      if (!isLeaving || signal.aborted) return;
      this.discardChanges();
      leave();
    });
  }

  readonly #goOn = (): void => {
    const leave = this.#next!;
    this.#next = undefined;
    if (this.shouldInterrupt()) this.showUnsavedChangesDialog(leave);
    else leave();
  };
}
