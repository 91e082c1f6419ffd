import { ViewModel } from './view-model';

interface Problem {
  field: string;
  /** value that the field had when the problem was found */
  entry: unknown;
  text: string;
}

/** Part of a submission. Returns the next step as a function. Any other result ends the submission. */
export type Step = () => unknown;

/** Base of forms that send one request at a time, and show a problem beside the field it is about. */
export abstract class FormViewModel<Events extends object = object> extends ViewModel<Events> {
  /** True while a submission runs. Further presses of the form's buttons are ignored meanwhile. */
  loading = false;
  problem?: Problem;
  #attempt = 0;
  #kept?: string;

  /** All values that the user can enter. A form that overrides this getter asks the user before leaving unsaved
   *  changes. */
  protected get formEntries(): unknown {
    return undefined;
  }

  hasUnsavedChanges(): boolean {
    return JSON.stringify(this.formEntries) !== this.#kept;
  }

  /** Remembers the present values as saved. Called once the form is filled with the stored values, and after each
   *  save. */
  protected keepEntries(): void {
    this.#kept = JSON.stringify(this.formEntries);
  }

  /** Shows the user why the submission has failed. */
  protected abstract fail(error: unknown): void;

  /** Returns the error text for a field. Returns an empty text if the field has no problem, or if its value has changed
   *  since. */
  problemWith(field: string): string {
    const { problem } = this;
    return problem?.field === field && problem.entry === this.get(field) ? problem.text : '';
  }

  onNavigateBack(): void {
    this.abandon();
  }

  /** Runs `first`, then the step that `first` returns, and so on. */
  async submit(first: Step): Promise<void> {
    if (this.loading) return;
    this.loading = true;
    this.problem = undefined;
    this.#attempt++;
    const attempt = this.#attempt;
    const isWanted = () => attempt === this.#attempt;
    try {
      let step: unknown = first;
      while (typeof step === 'function' && isWanted()) step = await step();
    } catch (error) {
      if (isWanted()) this.fail(error);
    }
    if (isWanted()) this.loading = false;
  }

  /** Gives up the running submission when the user leaves: no further step runs, and its errors aren't shown. */
  protected abandon(): void {
    this.#attempt++;
    this.loading = false;
  }

  protected refuse(field: string, text: string): void {
    this.problem = { field, text, entry: this.get(field) };
  }
}
