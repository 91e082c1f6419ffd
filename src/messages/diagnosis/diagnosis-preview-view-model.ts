import { ViewModel } from '../../toolkit';
import type { Conclusion } from '../model/conclusion';
import { type MedicineLines, medicineLines } from './medicine-lines';

interface Events {
  openAtPharmacy: object;
  viewPrescription: object;
}

/** About as much as fits above the treatment on a phone. */
const SHORT_TEXT = 240;

/** What the doctor has found, and what to do about it. */
export class DiagnosisPreviewViewModel extends ViewModel<Events> {
  readonly medicines: MedicineLines[];
  /** A long explanation doesn't keep the patient from the treatment. */
  readonly canCollapse: boolean;
  collapsed: boolean;

  constructor(readonly diagnosis: Conclusion) {
    super();
    const { description = '', treatment } = diagnosis;
    this.medicines = (treatment?.medicines ?? []).map(medicineLines);
    this.canCollapse = description.length > SHORT_TEXT || description.split('\n').length > 5;
    this.collapsed = this.canCollapse;
  }

  /** A prescription is a treatment too, whatever else the doctor wrote. */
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
