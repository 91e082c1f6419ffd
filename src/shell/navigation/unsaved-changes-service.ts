import { watch } from 'vue';
import { texts } from '../../localization';
import { RawService } from '../../toolkit';
import type { ShellServices } from '../services';
import type { ViewCallbacks } from './view-entry';

/** Asks before what somebody typed in one view is lost. `WaysOut` tells when; each form with `hasUnsavedChanges` has one. */
export class UnsavedChangesService extends RawService {
  changesDiscarded = false;
  /** stands until it is answered, or until its form is gone */
  #question?: AbortController;
  #answer?: Promise<void>;
  /** where the user wants to go as soon as the save that runs has ended */
  #next?: () => void;

  constructor(
    private readonly services: Pick<ShellServices, 'dialogs'>,
    private readonly viewModel: ViewCallbacks,
  ) {
    super();
  }

  /** Saved or given up: from now on the way is free. */
  discardChanges(): void {
    this.changesDiscarded = true;
  }

  /** Its form is gone, and with it what was asked. */
  endQuestion(): void {
    this.#question?.abort();
  }

  /** Before something begins that can't be taken back: whoever is being asked answers first. False for those who leave. */
  async isStaying(): Promise<boolean> {
    await this.#answer;
    return !this.changesDiscarded;
  }

  shouldInterrupt(): boolean {
    return !this.changesDiscarded && Boolean(this.viewModel.hasUnsavedChanges?.());
  }

  /** A second way out, tried while the question is open, is answered with it. While a save runs nobody is asked: its
   *  outcome decides, and then the way goes on. */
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
      // The phone's own question stays, and nobody is there to leave any more.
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
