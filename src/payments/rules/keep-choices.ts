import type { StepViewModel, WizardContext } from '../../shell/steps/wizard-step';
import { plainCopy } from '../../toolkit';

/** Keeps the properties `names` of `step` when the patient leaves the step, and restores them when the patient returns
 *  to it. The values are stored in `context`, because each visit of a step creates a new view model. */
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
