import { ObservableObject } from '../../toolkit';
import type { StepWizard } from './step-wizard';
import type { StepEvents, StepViewModel, WizardContext } from './wizard-step';

/** Adapter that runs a whole wizard as one step of another. */
export class WizardHost extends ObservableObject<StepEvents> implements StepViewModel {
  constructor(readonly wizard: StepWizard) {
    super();
    wizard.bind('done', ({ result }) => this.trigger('done', { result }));
  }

  /** Removes the listeners of the previous run. */
  forget(): void {
    for (const event of ['done', 'exit', 'view_closed'] as const) this.unbind(event);
  }

  load(_view: undefined, context: WizardContext): void {
    this.wizard.start({ ...context, parentContext: context, resultData: {} });
  }
}
