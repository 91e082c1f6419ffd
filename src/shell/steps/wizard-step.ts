import type { ObservableObject } from '../../toolkit';
import type { ViewEntry } from '../navigation/view-service';

/** One run of a wizard. Each step's result is copied into it, so a flow keeps its data here. */
export interface WizardContext {
  name?: string;
  /** views of this run on the navigation history, and their elements; the wizard counts them */
  goBackSteps?: number;
  stepElementIds?: string[];
  /** the run that this one is a step of */
  parentContext?: WizardContext;
  /** collects the results of a run inside another */
  resultData?: Record<string, unknown>;
  [field: string]: unknown;
}

export interface StepEvents {
  /** goes on to the next step */
  done: { result?: object };
  /** leaves the whole run */
  exit: object;
  /** the step's view was left backwards */
  view_closed: { onClose?: (wizard: object, context: WizardContext) => void };
}

/** What the view model of a step offers to the wizard. */
export interface StepViewModel<Context extends WizardContext = WizardContext>
  extends Pick<ObservableObject<StepEvents>, 'bind' | 'unbind'> {
  /** Shows the step. One that runs a wizard of its own has no view. */
  load(view: ViewEntry | undefined, context: Context): void;
}

/** A step shows a view or does some work without one. */
export type WizardStep<Context extends WizardContext = WizardContext> = {
  id: string;
  /** answers the `id` of the step that follows, if not the next one */
  goTo?(context: Context): string;
} & (
  | {
      /** Answers nothing to pass the step over. */
      create(context: Context): StepViewModel<Context> | undefined;
      view?: ViewEntry;
    }
  | {
      worker_step: true;
      /** When it fails, the wizard says why and stays at the step before. */
      work(context: Context): Promise<void>;
    }
);
