import { watch } from 'vue';
import { texts } from '../../localization';
import { RawService } from '../../toolkit';
import type { ShellServices } from '../services';
import type { ViewCallbacks } from './view-entry';

/** Asks the user before unsaved entries of a view are lost. `WaysOut` creates one instance for each view model, and
 *  calls it when a view with unsaved entries is about to be left. */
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

  /** Waits until the user has answered an open question. Then resolves with false if they leave the form, otherwise
   *  with true. Call this before an action that can't be undone. */
  async isStaying(): Promise<boolean> {
    await this.#answer;
    return !this.changesDiscarded;
  }

  shouldInterrupt(): boolean {
    return !this.changesDiscarded && Boolean(this.viewModel.hasUnsavedChanges?.());
  }

  /** Asks whether to leave the form, and calls `leave` if the user agrees. Further calls do nothing while the question
   *  is open. If a save is running, waits for its end first. If nothing is unsaved by then, calls `leave` without a
   *  question. */
  showUnsavedChangesDialog(leave: () => void): void {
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
