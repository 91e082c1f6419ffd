import type { ObservableObject } from '../../toolkit';
import type { ViewEntry } from '../navigation/view-service';

/** Data that a wizard collects between its start and its end. The result of each step is copied into it. */
export interface WizardContext {
  name?: string;
  /** Number of views that the wizard has opened in the navigation history. `stepElementIds` has the ids of their
   *  elements. The wizard updates both. */
  goBackSteps?: number;
  stepElementIds?: string[];
  /** context of the outer wizard, if this wizard is one of its steps */
  parentContext?: WizardContext;
  /** data that the outer wizard gets when this wizard ends */
  resultData?: Record<string, unknown>;
  [field: string]: unknown;
}

export interface StepEvents {
  /** raised by a step when it is finished; the wizard then goes on to the next step */
  done: { result?: object };
  /** raised by a step to close the whole wizard */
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
      /** Returns the view model of the step, or undefined to skip the step. */
      create(context: Context): StepViewModel<Context> | undefined;
      view?: ViewEntry;
    }
  | {
      worker_step: true;
      /** Does the work. If it fails, the wizard shows the error and stays at the previous step. */
      work(context: Context): Promise<void>;
    }
);
