import type { ObservableObject } from '../../toolkit';
import type { ViewEntry } from '../navigation/view-service';

/** Data of one run of a wizard. The result of each step is copied into it. */
export interface WizardContext {
  name?: string;
  /** number of the run's views in the navigation history, and the ids of their elements; both are updated by the
   *  wizard */
  goBackSteps?: number;
  stepElementIds?: string[];
  /** outer run, if this run is one of its steps */
  parentContext?: WizardContext;
  /** results of this run, if it is a step of another one */
  resultData?: Record<string, unknown>;
  [field: string]: unknown;
}

export interface StepEvents {
  /** goes on to the next step */
  done: { result?: object };
  /** leaves the whole run */
  exit: object;
  /** raised when the user has gone back from the step's view */
  view_closed: { onClose?: (wizard: object, context: WizardContext) => void };
}

/** Functions of a step's view model that the wizard calls. */
export interface StepViewModel<Context extends WizardContext = WizardContext>
  extends Pick<ObservableObject<StepEvents>, 'bind' | 'unbind'> {
  /** Shows the step. `view` is undefined for a step that runs another wizard. */
  load(view: ViewEntry | undefined, context: Context): void;
}

/** Step of a wizard. It shows a view, or does some work without one. */
export type WizardStep<Context extends WizardContext = WizardContext> = {
  id: string;
  /** returns the `id` of the next step, if that isn't the next in the list */
  goTo?(context: Context): string;
} & (
  | {
      /** Returns undefined to skip the step. */
      create(context: Context): StepViewModel<Context> | undefined;
      view?: ViewEntry;
    }
  | {
      worker_step: true;
      /** Does the work. If it fails, the wizard shows the error and stays at the previous step. */
      work(context: Context): Promise<void>;
    }
);
