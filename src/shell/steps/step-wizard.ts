import { RawService } from '../../toolkit';
import type { Services } from '../services';
import type { StepViewModel, WizardContext, WizardStep } from './wizard-step';

type Needs = Pick<Services, 'dialogs' | 'navigation' | 'viewService'>;

/** unfinished work of steps, by the context of the wizard */
const working = new WeakMap<WizardContext, Promise<void>>();

/** Leads the user through a list of steps, and collects their results in a context. */
export class StepWizard<Context extends WizardContext = WizardContext> extends RawService<{
  done: { result: WizardContext };
}> {
  steps: WizardStep<Context>[] = [];

  constructor(protected readonly services: Needs) {
    super();
  }

  start(context: Context): void {
    const { parentContext } = context;
    // If this wizard is a step of another wizard, the outer one has already added 1 to `goBackSteps`, its number of
    // opened views, as for any step. But this wizard opens no view of its own, only its steps do. So the 1 is
    // subtracted here.
    if (parentContext) uncount(parentContext);
    context.goBackSteps = 0;
    context.stepElementIds = [];
    this.#goOn(context, this.steps[0]);
  }

  /** Goes back over all views that were opened with this context. */
  close({ goBackSteps = 0 }: Context): void {
    if (goBackSteps) this.services.navigation.goBack(goBackSteps);
  }

  /** Called after the last step. */
  protected _done(context: Context): void {
    // A wizard that runs as a step of another wizard reports only `resultData`, and the outer wizard copies that into
    // its own context. The whole `context` mustn't be copied: it also counts the views that the inner wizard has
    // opened, and this number would replace that of the outer wizard. A wizard that runs alone has no `resultData`, and
    // reports its whole context.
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
    // A view that a step opens is added to the numbers of both wizards, this one and the outer one.
    const counted = [context, context.parentContext].filter((one) => one !== undefined);
    viewModel.bind('done', ({ result = {} }) => {
      // Prevents that a second press of the button starts the same work again.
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
  // The button that started the work may belong to an outer wizard, which must ignore a second press as well.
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
