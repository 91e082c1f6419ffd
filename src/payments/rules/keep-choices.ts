import type { StepViewModel, WizardContext } from '../../shell/steps/wizard-step';
import { plainCopy } from '../../toolkit';

/** Whoever goes back to an earlier step and comes again finds what they had chosen: the run keeps it, since each visit of a
 *  step has a view model of its own. */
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
