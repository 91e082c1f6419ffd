import { texts } from '../../../localization';
import { WhiteLabelEventEmitter } from '../../../shell/hooks/white-label-events';
import type { Services } from '../../../shell/services';
import { plainCopy } from '../../../toolkit';
import type { CompletedMedicalForm } from '../../model/completed-form';
import type { FormAnswer, MedicalFormDefinition } from '../../model/medical-form';
import { MedicalFormResultViewModel } from './medical-form-result-view-model';
import { medicalFormResultView } from './view';

type Needs = Pick<
  Services,
  'app' | 'dialogs' | 'links' | 'moduleService' | 'reports' | 'requests' | 'utilService' | 'viewService'
>;

const forPatient = (answers?: FormAnswer[]) =>
  answers?.filter(({ hiddenForPatient, hiddenInPrint }) => !hiddenForPatient && !hiddenInPrint);

/** Shows, emails and downloads completed forms, always without the answers that are
 *  hidden from patients or in print. */
export class MedicalFormResultService {
  constructor(private readonly services: Needs) {}

  /** Returns the template name of the card that shows the completed form in a conversation. */
  static GetTemplateCompletedCard({ formOptions }: Pick<MedicalFormDefinition, 'formOptions'>): string {
    return formOptions?.formTempl ? `${formOptions.formTempl}-completed` : 'medical-form-completed-card';
  }

  showFilledForm(record: CompletedMedicalForm): void {
    const { dialogs, reports, viewService } = this.services;
    try {
      // Makes a copy, because the record belongs to a message or to a care protocol and must not change.
      const form = plainCopy(record);
      form.formAnswers = forPatient(form.formAnswers);
      form.patientAnswers = forPatient(form.patientAnswers);
      WhiteLabelEventEmitter.Get().trigger('medicalForms.beforeShowMedicalForm', { form });
      viewService.navigateToView(medicalFormResultView, new MedicalFormResultViewModel(this.services, this, form));
    } catch (error) {
      reports.trackError(error);
      void dialogs.showMessage(texts.generalError);
    }
  }

  async emailMedicalForm(formData: CompletedMedicalForm, email: string): Promise<void> {
    const { app, dialogs, requests } = this.services;
    app.showLoading();
    try {
      await requests.postJSON('emailMedicalForm', { formData, email, language: texts._language });
      app.hideLoading();
      void dialogs.showMessage(texts.medicalFormSentToEmail, undefined, { title: texts.medicalFormDefaultName });
    } catch (error) {
      app.hideLoading();
      void dialogs.showMessage(error);
    }
  }

  downloadMedicalForm(form: CompletedMedicalForm): Promise<void> {
    return this.services.utilService.customDownloadFile(form, 'download-form');
  }
}
