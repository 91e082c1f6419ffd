import type { StepViewModel, WizardContext } from '../../shell/steps/wizard-step';
import { plainCopy } from '../../toolkit';

/** Keeps the properties `names` of a step for the patient's next visit, which creates a new view model. */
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
