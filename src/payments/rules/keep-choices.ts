import type { StepViewModel, WizardContext } from '../../shell/steps/wizard-step';
import { plainCopy } from '../../toolkit';

/** Restores the patient's choices when they go back to an earlier step and return. The choices are kept in `context`,
 *  because each visit of a step creates a new view model. */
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
