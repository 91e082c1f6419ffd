import type { ViewEntry } from '../../shell/navigation/view-service';
import type { StepViewModel } from '../../shell/steps/wizard-step';

/** `factory` of the messages module. */
export interface NewMessageSteps {
  getNewMessageViews(): { selectPatient: ViewEntry };
  /** Answers in `childId` who was chosen, the account holder included. */
  createSelectPatientViewModel(): Promise<StepViewModel>;
}
