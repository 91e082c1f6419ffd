/*
 * Sets up an explanation followed by the confirmation of an earlier visit. Each step's `create`
 * decides from the context whether the step is needed, and returns undefined to skip it.
 */
import type { Services } from '../../../shell/services';
import { StepWizard } from '../../../shell/steps/step-wizard';
import { NewMessageViews } from '../../views';
import { isOwnDoctors, type NewMessageContext } from '../new-message-context';
import { confirmVisitedStep } from './confirm-visited';
import { HelpStepViewModel } from './help-step-view-model';

const HELP_KEY = 'askDoctorHelpShown';

/** Steps before the first message to a doctor who needn't be paid in advance. */
export class AskDoctorWizard extends StepWizard<NewMessageContext> {
  constructor(services: Services) {
    super(services);
    this.steps = [
      {
        id: 'askDoctorHelp',
        view: NewMessageViews.askDoctorHelp,
        create({ otherRecipient, showHelpStep }) {
          if (isOwnDoctors(otherRecipient)) return;
          // A missing recipient counts as new, like one without a `shareId`. `showHelpStep` also
          // brings up the explanation for a recipient with a `shareId`, but not once 'true' is
          // stored under `HELP_KEY`.
          const isNew = !otherRecipient?.shareId || showHelpStep;
          return isNew && !HelpStepViewModel.isHelpShown(services, HELP_KEY)
            ? new HelpStepViewModel(services, HELP_KEY)
            : undefined;
        },
      },
      confirmVisitedStep(services),
    ];
  }
}
