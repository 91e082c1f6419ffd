import { ViewModel } from '../../toolkit';
import type { Conclusion } from '../model/conclusion';
import { type MedicineLines, medicineLines } from './medicine-lines';

interface Events {
  openAtPharmacy: object;
  viewPrescription: object;
}

/** Maximum length, in characters, of a description that is shown in full at first. On a phone, the treatment is then
 *  still visible below it. */
const SHORT_TEXT = 240;

/** Diagnosis and treatment, as the patient reads them. */
export class DiagnosisPreviewViewModel extends ViewModel<Events> {
  readonly medicines: MedicineLines[];
  /** True if the description is so long that the patient can collapse and expand it. It is collapsed at first, so that
   *  the treatment below it is visible. */
  readonly canCollapse: boolean;
  collapsed: boolean;

  constructor(readonly diagnosis: Conclusion) {
    super();
    const { description = '', treatment } = diagnosis;
    this.medicines = (treatment?.medicines ?? []).map(medicineLines);
    this.canCollapse = description.length > SHORT_TEXT || description.split('\n').length > 5;
    this.collapsed = this.canCollapse;
  }

  /** Returns whether there is a treatment. A prescription counts as a treatment. */
  get isTreatmentNeeded(): boolean {
    return this.medicines.length > 0 || Boolean(this.diagnosis.treatment?.description) || this.hasPrescription;
  }

  get hasPrescription(): boolean {
    return Boolean(this.diagnosis.prescription);
  }

  toggle(): void {
    this.collapsed = !this.collapsed;
  }

  openAtPharmacy(): void {
    this.trigger('openAtPharmacy', {});
  }

  viewPrescription(): void {
    this.trigger('viewPrescription', {});
  }
}
