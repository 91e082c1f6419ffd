/*
 * Registers the views for conclusions and pharmacies, and opens their screens through a controller
 * whose code is loaded on demand. The public methods that show or send something differ only in
 * the controller method they pass to `#open`, which loads the code and creates a new controller
 * with the options of that call. `prepare` imports the same controller in advance, so that a later
 * `#open` doesn't have to wait for it.
 */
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

/** Opens the screens for diagnoses, treatment plans and prescriptions. */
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

  /** Prefetches the screens while the device is online, because the patient may open them in a pharmacy without a
   *  connection. */
  async prepare(): Promise<void> {
    const { diagnosisPreview, prescription, treatmentPlanPreview } = DiagnosisViews;
    const screens = [diagnosisPreview, prescription, treatmentPlanPreview].map(({ screen }) => screen());
    // One failed import rejects the whole promise, so the caller has to handle the rejection.
    await Promise.all([import('./thread-diagnosis-controller'), ...screens]);
  }

  async #open(options: ConclusionOptions, show: (controller: ThreadDiagnosisController) => void): Promise<void> {
    const { dialogs, navigation, site } = this.services;
    const loading = import('./thread-diagnosis-controller');
    try {
      await navigation.guardSlowPromise(loading);
    } catch {
      // A rejected load ends in this message and not in a rejection, because callers may drop the
      // promise. Without a connection `isTimeout` is false, so the text can tell the two cases
      // apart.
      void dialogs.showMessage(failureText({ status: 0, isTimeout: site.isOnLine() }));
      return;
    }
    // The guard's own result isn't used; the module comes from `loading`.
    show(new (await loading).ThreadDiagnosisController(this.services, options));
  }
}
