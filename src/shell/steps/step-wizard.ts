import { RawService } from '../../toolkit';
import type { Services } from '../services';
import type { StepViewModel, WizardContext, WizardStep } from './wizard-step';

type Needs = Pick<Services, 'dialogs' | 'navigation' | 'viewService'>;

/** Contexts of the wizards in which a step is still working, with the promise of that work. While the promise is
 *  pending, the wizard ignores further presses of the button that started the work. */
const working = new WeakMap<WizardContext, Promise<void>>();

/** Leads the user through an ordered list of steps. Each call of `start` gets its own context, which collects the
 *  results of the steps and counts the views that were opened. */
export class StepWizard<Context extends WizardContext = WizardContext> extends RawService<{
  done: { result: WizardContext };
}> {
  steps: WizardStep<Context>[] = [];

  constructor(protected readonly services: Needs) {
    super();
  }

  start(context: Context): void {
    const { parentContext } = context;
    // A whole wizard can be one step of an outer wizard. The outer wizard has counted that step as a view, but the step
    // has no view of its own. So it is subtracted again.
    if (parentContext) uncount(parentContext);
    context.goBackSteps = 0;
    context.stepElementIds = [];
    this.#goOn(context, this.steps[0]);
  }

  /** Goes back over all views that were opened with this context. */
  close({ goBackSteps = 0 }: Context): void {
    if (goBackSteps) this.services.navigation.goBack(goBackSteps);
  }

  /** Called after the last step. `resultData` exists only if this wizard is a step of an outer wizard. It contains the
   *  results of this wizard, without the data of the outer one. */
  protected _done(context: Context): void {
    this.trigger('done', { result: context.resultData ?? context });
  }

  #goOn(context: Context, step: WizardStep<Context> | undefined): void {
    if (!step) {
      this._done(context);
      return;
    }
    const goOn = () => this.#goOn(context, this.#after(step, context));
    if ('worker_step' in step) {
      const isHere = this.services.viewService.rememberView();
      whileWorking(context, step.work(context)).then(
        () => isHere() && goOn(),
        (error) => void this.services.dialogs.showMessage(error),
      );
      return;
    }
    const viewModel = step.create(context);
    if (viewModel) this.#show(step, viewModel, context, goOn);
    else goOn();
  }

  #after(step: WizardStep<Context>, context: Context): WizardStep<Context> | undefined {
    if (!step.goTo) return this.steps[this.steps.indexOf(step) + 1];
    const id = step.goTo(context);
    return this.steps.find((other) => other.id === id);
  }

  #show(
    step: Extract<WizardStep<Context>, { create: unknown }>,
    viewModel: StepViewModel<Context>,
    context: Context,
    goOn: () => void,
  ): void {
    const counted = [context, context.parentContext].filter((one) => one !== undefined);
    viewModel.bind('done', ({ result = {} }) => {
      if (working.has(context)) return;
      Object.assign(context, result);
      if (context.resultData) Object.assign(context.resultData, result);
      goOn();
    });
    viewModel.bind('exit', () => this.close(context));
    viewModel.bind('view_closed', ({ onClose }) => {
      working.delete(context);
      for (const one of counted) uncount(one);
      onClose?.(this, context);
    });
    for (const one of counted) count(one, step.view?.elementId ?? '');
    viewModel.load(step.view, context);
  }
}

async function whileWorking(context: WizardContext, work: Promise<void>): Promise<void> {
  // A wizard ignores presses while its context is in `working`. The button that started the work may belong to an outer
  // wizard, so the contexts of all outer wizards are added as well.
  const runs: WizardContext[] = [];
  for (let run: WizardContext | undefined = context; run; run = run.parentContext) runs.push(run);
  for (const run of runs) working.set(run, work);
  try {
    await work;
  } finally {
    for (const run of runs) if (working.get(run) === work) working.delete(run);
  }
}

function count(context: WizardContext, elementId: string): void {
  context.goBackSteps = (context.goBackSteps ?? 0) + 1;
  context.stepElementIds = [...(context.stepElementIds ?? []), elementId];
}

function uncount(context: WizardContext): void {
  context.goBackSteps = (context.goBackSteps ?? 0) - 1;
  context.stepElementIds = context.stepElementIds?.slice(0, -1);
}
