import { ObservableObject } from '../../toolkit';
import type { StepWizard } from './step-wizard';
import type { StepEvents, StepViewModel, WizardContext } from './wizard-step';

/** Adapter that makes a whole wizard one step of an outer wizard. */
export class WizardHost extends ObservableObject<StepEvents> implements StepViewModel {
  constructor(readonly wizard: StepWizard) {
    super();
    wizard.bind('done', ({ result }) => this.trigger('done', { result }));
  }

  /** Removes the listeners that the outer wizard has added when it last used this step. */
  forget(): void {
    for (const event of ['done', 'exit', 'view_closed'] as const) this.unbind(event);
  }

  load(_view: undefined, context: WizardContext): void {
    this.wizard.start({ ...context, parentContext: context, resultData: {} });
  }
}
