import type { StepViewModel, WizardContext } from '../../shell/steps/wizard-step';
import { plainCopy } from '../../toolkit';

/** Restores the patient's choices when a step is opened again. */
export function keepChoices<Step extends Pick<StepViewModel, 'bind'>>(
  step: Step,
  context: WizardContext,
  names: (keyof Step)[],
): void {
  Object.assign(step, context.chosenBefore);
  step.bind('view_closed', () => {
    context.chosenBefore = plainCopy(Object.fromEntries(names.map((name) => [name, step[name]])));
  });
}
