/*
 * Leads a patient through one case: the specialty, additional questions, photos if the specialty
 * concerns the skin, the message and the payment. The steps work on one `NewMessageContext`, which
 * `start` names and hands to the base class, so a later `create` can read what an earlier step put
 * there. The questions and the photos are wizards of their own, each wrapped in a `WizardHost` and
 * placed in the list as a single step.
 */
import { askPaymentView } from '../../payments';
import type { Services } from '../../shell/services';
import { StepWizard } from '../../shell/steps/step-wizard';
import { WizardHost } from '../../shell/steps/wizard-host';
import { PatientNewMessageViewModel } from '../new-message/message/new-message-view-model';
import type { NewMessageContext } from '../new-message/new-message-context';
import { DermaImagesWizard } from './photos/derma-images-wizard';
import { AdditionalQuestionsWizard } from './questions/additional-questions-wizard';
import { SelectSpecialtyViewModel } from './specialty/select-specialty-view-model';
import { caseViews } from './views';

const SKIN = ['skinHealth', 'dermatology', 'venereology'];

/** Wizard for asking the service's own doctors, from the choice of a specialty to the payment. */
export class NewCaseWizard extends StepWizard<NewMessageContext> {
  constructor(services: Services) {
    super(services);
    const questions = new WizardHost(new AdditionalQuestionsWizard(services));
    const photos = new WizardHost(new DermaImagesWizard(services));
    // The two hosts live as long as this wizard, so each must forget its last run before it serves
    // as a step again.
    const again = (host: WizardHost) => {
      host.forget();
      return host;
    };
    this.steps = [
      { id: 'selectSpecialty', view: caseViews.selectSpecialty, create: () => new SelectSpecialtyViewModel(services) },
      { id: 'additionalQuestions', create: () => again(questions) },
      {
        id: 'selectDermaImages',
        // With `dermatology` the photo wizard runs. With `cardiology` the result is undefined, and
        // the message follows directly.
        create: ({ patientSpecialty = '' }) => (SKIN.includes(patientSpecialty) ? again(photos) : undefined),
      },
      { id: 'newMessage', view: caseViews.newMessage, create: () => new PatientNewMessageViewModel(services) },
      { id: 'askPayment', view: askPaymentView, create: () => services.casePayments.createStep() },
    ];
  }

  override start(context: NewMessageContext): void {
    context.name = 'NewCaseWizard';
    super.start(context);
  }
}
