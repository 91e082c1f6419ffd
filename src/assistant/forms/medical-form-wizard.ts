/*
 * Decides which steps a form goes through, and in which order. Each step's `create` looks at the
 * shared context and returns a view model, or undefined if the step doesn't apply to this form.
 * `start` completes the context before the base class runs the steps. The view models share one
 * `progress`, so what the patient enters is stored in a single place.
 */
import type { Services } from '../../shell/services';
import { StepWizard } from '../../shell/steps/step-wizard';
import type { MedicalFormContext } from './form-context';
import type { MedicalFormSavingService } from './medical-form-saving-service';
import { FillPersonDetailsViewModel } from './person/fill-person-details-view-model';
import { FillQuestionsViewModel } from './questions/fill-questions-view-model';
import { TypeformViewModel } from './typeform/typeform-view-model';
import { MedicalFormViews } from './views';

const isTypeform = ({ medicalFormData }: MedicalFormContext) => medicalFormData.formType === 'typeform';
/** Returns whether the form is shown before the search for a doctor. Only such forms define `canSkip`. */
const isBeforeSearch = ({ medicalFormData }: MedicalFormContext) => medicalFormData.formOptions?.canSkip !== undefined;

/** Steps of a form: the details of the person, then the questions. There are three views for the questions, and each
 *  form uses only one of them. */
export class MedicalFormWizard extends StepWizard<MedicalFormContext> {
  constructor(services: Services, progress: MedicalFormSavingService) {
    super(services);
    const { fillPersonDetailsView, fillQuestionsView, searchTypeformView, typeformView } = MedicalFormViews;
    // Both typeform views use the same kind of view model. It is made by a function, so that
    // nothing is created for a form that needs neither.
    const createPages = () => new TypeformViewModel(services, progress);
    this.steps = [
      {
        id: 'fillPersonDetailsView',
        view: fillPersonDetailsView,
        // When the details are skipped, the context still gets `patientData` with an empty list,
        // because `completedForm` later reads it without a check.
        create(context) {
          if (!context.medicalFormData.patientDetails.skip) return new FillPersonDetailsViewModel(services, progress);
          context.patientData = { patientProps: [] };
          return undefined;
        },
      },
      {
        id: 'fillQuestionsView',
        view: fillQuestionsView,
        // The conditions of this step and the next two exclude each other. A form of type
        // "typeform" with `canSkip: false` goes to `searchTypeform`, because `isBeforeSearch` asks
        // whether the value is defined, not whether it is true. A form of another type stays here,
        // whatever `canSkip` says.
        create: (context) => (isTypeform(context) ? undefined : new FillQuestionsViewModel(services, progress)),
      },
      {
        id: 'typeformView',
        view: typeformView,
        create: (context) => (isTypeform(context) && !isBeforeSearch(context) ? createPages() : undefined),
      },
      {
        id: 'searchTypeform',
        view: searchTypeformView,
        create: (context) => (isTypeform(context) && isBeforeSearch(context) ? createPages() : undefined),
      },
    ];
  }

  /**
   * Writes into the caller's object, and does so before `super.start` receives it. A form without
   * a name gets an empty one.
   */
  override start(context: MedicalFormContext): void {
    context.name = 'MedicalFormWizard';
    context.formName = context.medicalFormData.formName || '';
    super.start(context);
  }
}
