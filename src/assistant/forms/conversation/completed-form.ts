/*
 * Joins the answers of a finished run, the form's definition and the ids of the patient and the
 * doctor into the record that is sent. The id and the date come from `finish`, not from the moment
 * of the call, so a repeated attempt with the same `finish` carries the same id and date.
 */
import { formatDate } from '../../../localization';
import type { CompletedMedicalForm } from '../../model/completed-form';
import type { MedicalFormContext } from '../form-context';
import type { FormFinish } from '../medical-form-saving-service';

/** Returns the completed form as the doctor receives it. */
export function completedForm(
  { formAnswers, formImages = [], medicalFormData, patientData }: MedicalFormContext,
  finish: FormFinish,
  userId: string,
  formRequestingDoctorId?: string,
): CompletedMedicalForm {
  // `patientData` must have been set by the first step of the wizard, which also sets it when that
  // step is skipped.
  return {
    formName: medicalFormData.formName,
    formOptions: medicalFormData.formOptions,
    formAnswers,
    formImages,
    patientData: patientData!,
    completedDate: formatDate(new Date(finish.time), "yyyy-MM-dd'T'HH:mm:ss"),
    completedFormId: finish.id,
    completedByPatient: true,
    completedByUserId: userId,
    formRequestingDoctorId,
  };
}
