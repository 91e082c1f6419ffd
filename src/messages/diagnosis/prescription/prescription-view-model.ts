/*
 * Turns a prescription into the texts of its screen and passes on the wish to send it. The
 * constructor derives the names, medicines and patient's details once, then announces the finished
 * view model through a white-label event. The date, the age and the patient's facts are getters,
 * so they are worked out again when they are read. Nothing is sent from here: the two handlers
 * trigger events, and whoever creates the view model must bind them.
 */
import { formatDate, getLanguageText, parseDate, scheduledDatesHelper, texts } from '../../../localization';
import { WhiteLabelEventEmitter } from '../../../shell/hooks/white-label-events';
import { plainCopy, ViewModel } from '../../../toolkit';
import type { Prescription } from '../../model/conclusion';
import { type MedicineLines, medicineLines } from '../medicine-lines';

interface Events {
  sendToMail: { prescription: Prescription };
  sendToPharmacy: { prescription: Prescription };
}

/** Screen with a prescription, for the patient and for the staff of a pharmacy. A clinic's scripts can change this view
 *  model when it is created. */
export class PrescriptionViewModel extends ViewModel<Events> {
  patientGenderText: string;
  doctorNameLocalized: string;
  hospitalNameLocalized: string;
  medicinesList: MedicineLines[];
  patientDetails?: Prescription['patientDetails'] & { idTypeLabel: string };
  hideSendButtons = false;

  constructor(
    readonly prescription: Prescription,
    /** True if the prescription can be sent to a partner pharmacy. */
    public allowSendToPharmacy = false,
  ) {
    // The parameter properties `prescription` and `allowSendToPharmacy` are assigned right after
    // this call, so listeners of the event below can already read them.
    super();
    const { doctorHospitalName, doctorName, medicines = [], patientDetails, patientGender } = prescription;
    this.patientGenderText = textOf(texts, patientGender);
    this.doctorNameLocalized = getLanguageText(doctorName) ?? '';
    this.hospitalNameLocalized = getLanguageText(doctorHospitalName) ?? '';
    this.medicinesList = medicines.map(medicineLines);
    if (patientDetails) {
      // Details without an `idType` are labelled as a personal id. The default applies to the
      // label only: `idType` itself stays undefined in `patientDetails`.
      const { idType = 'id_personal' } = patientDetails;
      this.patientDetails = { ...patientDetails, idTypeLabel: textOf(texts.userIdentification, idType) };
    }
    // This comes last, so that listeners find the fields filled and the constructor doesn't
    // overwrite what they change.
    WhiteLabelEventEmitter.Get().trigger('prescriptionView.render', { viewModel: this });
  }

  get prescriptionDateFormatted(): string {
    const day = parseDate(this.prescription.date);
    return day ? formatDate(day, scheduledDatesHelper.FORMAT7) : '';
  }

  get patientAgeText(): string {
    const { patientAge } = this.prescription;
    // The age 0 is falsy but valid, so it has its own check. A missing age gives an empty text.
    return patientAge || patientAge === 0 ? `${patientAge} ${texts.yearsOld}` : '';
  }

  /** Returns the patient's details that a pharmacy checks. */
  get patientFacts(): { label?: string; text?: string }[] {
    // Entries without a value stay in the list with an empty or undefined text, for example the
    // one for pregnancy if `isPregnant` is false. Users of the list must expect that.
    const { isBreastfeeding, isPregnant, patientName } = this.prescription;
    const { address, city, country, idNumber, idTypeLabel } = this.patientDetails ?? {};
    return [
      { text: patientName },
      { text: [this.patientAgeText, this.patientGenderText].filter(Boolean).join(' · ') },
      { text: isPregnant ? texts.patientPregnant : '' },
      { text: isBreastfeeding ? texts.patientBreastfeeding : '' },
      { label: idTypeLabel, text: idNumber },
      { label: texts.country, text: country },
      { label: texts.city, text: city },
      { label: texts.address, text: address },
    ];
  }

  onSendToMail(): void {
    this.trigger('sendToMail', { prescription: plainCopy(this.prescription) });
  }

  onSendToPharmacy(): void {
    this.trigger('sendToPharmacy', { prescription: plainCopy(this.prescription) });
  }
}

/**
 * Looks up a text by a key that comes from data. Only own properties count, so a key such as
 * "constructor" gives an empty text rather than an inherited function. A nested table, such as
 * `userIdentification` in `texts`, gives an empty text too.
 */
function textOf(table: object, key = ''): string {
  const text: unknown = Object.hasOwn(table, key) && (table as Record<string, unknown>)[key];
  return typeof text === 'string' ? text : '';
}
