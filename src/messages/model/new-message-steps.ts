import type { ViewEntry } from '../../shell/navigation/view-service';
import type { StepViewModel } from '../../shell/steps/wizard-step';

/** Steps of a new message that other features can open. The messages module offers them in its property `factory`. */
export interface NewMessageSteps {
  getNewMessageViews(): { selectPatient: ViewEntry };
  /** Creates the step that asks which family member the message is about. The result of the step contains that person's
   *  id as `childId`. */
  createSelectPatientViewModel(): Promise<StepViewModel>;
}
