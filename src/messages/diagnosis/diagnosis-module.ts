import { failureText } from '../../shell/requests/request-error';
import type { Services } from '../../shell/services';
import type { Conclusion, ConclusionOptions, Prescription } from '../model/conclusion';
import type { ThreadDiagnosisController } from './thread-diagnosis-controller';
import { DiagnosisViews, PharmacyViews } from './views';

declare module '../../shell/navigation/module-registry' {
  interface SectionModules {
    diagnosis: DiagnosisModule;
  }
}

/** What stands behind the cards of diagnoses, treatment plans and prescriptions. It has no section of its own. */
export class DiagnosisModule {
  constructor(private readonly services: Services) {
    services.viewService.registerViews([...Object.values(DiagnosisViews), ...Object.values(PharmacyViews)]);
  }

  showDiagnosis(diagnosis: Conclusion, options: ConclusionOptions): Promise<void> {
    return this.#open(options, (controller) => controller.showDiagnosis(diagnosis));
  }

  showTreatmentPlan(treatmentPlan: Conclusion, options: ConclusionOptions): Promise<void> {
    return this.#open(options, (controller) => controller.showTreatmentPlan(treatmentPlan));
  }

  showPrescription(prescription: Prescription, options: ConclusionOptions): Promise<void> {
    return this.#open(options, (controller) => controller.showPrescription(prescription));
  }

  sendPrescriptionToPharmacy(prescription: Prescription, options: ConclusionOptions): Promise<void> {
    return this.#open(options, (controller) => controller.sendPrescriptionToPharmacy(prescription));
  }

  /** A patient who stands in a pharmacy may have no connection: the conversation that shows a conclusion fetches what
   *  stands behind it while it has one. */
  async prepare(): Promise<void> {
    const { diagnosisPreview, prescription, treatmentPlanPreview } = DiagnosisViews;
    const screens = [diagnosisPreview, prescription, treatmentPlanPreview].map(({ screen }) => screen());
    await Promise.all([import('./thread-diagnosis-controller'), ...screens]);
  }

  async #open(options: ConclusionOptions, show: (controller: ThreadDiagnosisController) => void): Promise<void> {
    const { dialogs, navigation, site } = this.services;
    const loading = import('./thread-diagnosis-controller');
    try {
      await navigation.guardSlowPromise(loading);
    } catch {
      void dialogs.showMessage(failureText({ status: 0, isTimeout: site.isOnLine() }));
      return;
    }
    show(new (await loading).ThreadDiagnosisController(this.services, options));
  }
}
