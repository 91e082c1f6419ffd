import { ViewModel } from './view-model';

interface Problem {
  field: string;
  /** what the field held when it was refused */
  entry: unknown;
  text: string;
}

/** Answers the next step, if there is one. */
export type Step = () => unknown;

/** A form that sends one thing at a time, and says what is wrong beside the field that it is about. */
export abstract class FormViewModel<Events extends object = object> extends ViewModel<Events> {
  /** Something is on its way: buttons wait. */
  loading = false;
  problem?: Problem;
  #attempt = 0;
  #kept?: string;

  /** All that can be entered. A form that names it isn't left without a question while it holds something new. */
  protected get formEntries(): unknown {
    return undefined;
  }

  hasUnsavedChanges(): boolean {
    return JSON.stringify(this.formEntries) !== this.#kept;
  }

  /** What the form holds now is stored, or is what it began with. */
  protected keepEntries(): void {
    this.#kept = JSON.stringify(this.formEntries);
  }

  /** A step has failed, and the user still waits for it. */
  protected abstract fail(error: unknown): void;

  /** Empty as soon as the entry is another one. */
  problemWith(field: string): string {
    const { problem } = this;
    return problem?.field === field && problem.entry === this.get(field) ? problem.text : '';
  }

  onNavigateBack(): void {
    this.abandon();
  }

  /** Takes one step after the other. A press meanwhile does nothing, and no step follows once the view was left. */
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

  /** The user goes elsewhere: what is still on its way leads nowhere any more. */
  protected abandon(): void {
    this.#attempt++;
    this.loading = false;
  }

  protected refuse(field: string, text: string): void {
    this.problem = { field, text, entry: this.get(field) };
  }
}
