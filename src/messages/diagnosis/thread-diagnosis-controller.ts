/*
 * Connects the screens of a conclusion with each other and with the requests behind them. The
 * preview of a diagnosis leads to the list for the pharmacy or to the prescription, and the
 * prescription leads to the email form or to the steps of `SendToPharmacyFlow`. Where a screen
 * triggers events, they are bound before the view service navigates to it. The data travels in the
 * arguments and events, so the controller itself keeps only its services and options.
 */
import { format, texts } from '../../localization';
import { MessageTextFormatter } from '../../shell/helpers/message-text-formatter';
import type { Services } from '../../shell/services';
import type { Conclusion, ConclusionOptions, Prescription } from '../model/conclusion';
import { DiagnosisPreviewViewModel } from './diagnosis-preview-view-model';
import { splitIngredients } from './medicine-lines';
import { SendToPharmacyFlow } from './pharmacy/send-to-pharmacy-flow';
import { GetPrescriptionViewModel, type PrescriptionMail } from './prescription/get-prescription-view-model';
import { PrescriptionViewModel } from './prescription/prescription-view-model';
import { DiagnosisViews } from './views';

/** Opens the screens for the conclusion in one message, such as a diagnosis. */
export class ThreadDiagnosisController {
  constructor(
    private readonly services: Services,
    private readonly options: ConclusionOptions,
  ) {}

  showDiagnosis(diagnosis: Conclusion): void {
    const preview = new DiagnosisPreviewViewModel(diagnosis);
    preview.bind('openAtPharmacy', () => this.#showAtPharmacy(diagnosis));
    // A diagnosis can lack a prescription, and then this event has no effect.
    preview.bind('viewPrescription', () => diagnosis.prescription && this.showPrescription(diagnosis.prescription));
    this.services.viewService.navigateToView(DiagnosisViews.diagnosisPreview, preview);
  }

  /**
   * A missing name or description becomes an empty text, so the formatter gets a string in that
   * case too.
   */
  showTreatmentPlan({ name = '', description = '' }: Conclusion): void {
    this.services.viewService.navigateToView(DiagnosisViews.treatmentPlanPreview, {
      treatmentPlan: { name, description: new MessageTextFormatter(description).plainText().replaceLinks().result() },
    });
  }

  showPrescription(prescription: Prescription): void {
    const view = new PrescriptionViewModel(prescription, this.options.allowSendToPharmacy);
    view.bind('sendToMail', (event) => this.#askAddress(event.prescription));
    view.bind('sendToPharmacy', (event) => this.sendPrescriptionToPharmacy(event.prescription));
    this.services.viewService.navigateToView(DiagnosisViews.prescription, view);
  }

  /**
   * Nothing is sent yet: the flow starts with a help screen and sends the order once the patient
   * has submitted the details. The message's id goes along with the order.
   */
  sendPrescriptionToPharmacy(prescription: Prescription): void {
    new SendToPharmacyFlow(this.services, prescription, this.options.messageId).start();
  }

  /**
   * Without a treatment or medicines, the screen opens with an empty list. Ingredients such as
   * "Digitoxin 0,07 mg, Talc" become two entries, because the comma inside the number doesn't
   * split.
   */
  #showAtPharmacy({ treatment }: Conclusion): void {
    const medicines = (treatment?.medicines ?? []).map(({ name, ingredients }) => ({
      name,
      ingredients: splitIngredients(ingredients),
    }));
    this.services.viewService.navigateToView(DiagnosisViews.atPharmacy, { medicines });
  }

  #askAddress(prescription: Prescription): void {
    const form = new GetPrescriptionViewModel(this.services, prescription);
    form.bind('send', (mail) =>
      form.submit(async () => {
        // If this rejects, the line below isn't reached, so no email is confirmed that wasn't
        // accepted. The confirmation is returned as a function and not called here, which leaves
        // the moment to `form.submit`.
        await this.services.loadingTool.guardSlowSave(this.#sendMail(prescription, mail), texts.sending);
        return () => this.#confirm(form, mail.emailAddress);
      }),
    );
    this.services.viewService.navigateToView(DiagnosisViews.getPrescriptionView, form);
  }

  /**
   * Sends only the number of the prescription, not its content, together with the details entered
   * in the form.
   */
  #sendMail({ prescriptionNo }: Prescription, mail: PrescriptionMail): Promise<unknown> {
    const { emailAddress: email, language, patientDetails } = mail;
    // The offset is in minutes and positive west of UTC, for example 300 in New York in winter and
    // -60 in Berlin.
    const userTimezoneOffset = new Date().getTimezoneOffset();
    const body = { patientDetails, prescriptionNo, email, language, userTimezoneOffset };
    return this.services.requests.postJSON('emailPrescription', body);
  }

  /**
   * Waits for the message before leaving, so the form stays underneath until then. `leave` gets
   * the form itself, which tells it which screen is meant.
   */
  async #confirm(form: object, emailAddress: string): Promise<void> {
    const { dialogs, viewService } = this.services;
    await dialogs.showMessage(format(texts.prescriptionSent, emailAddress), undefined, { title: texts.prescription });
    viewService.leave(form);
  }
}
