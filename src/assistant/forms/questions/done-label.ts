import { getLanguageText, texts } from '../../../localization';
import type { MedicalFormContext } from '../form-context';

/** Returns the label of the button that ends a form. */
export function doneLabelOf({ medicalFormData: { formOptions = {} }, willSendForm }: MedicalFormContext): string {
  const { patientSubmitLabel, specialistSubmitLabel } = formOptions;
  return willSendForm
    ? getLanguageText(patientSubmitLabel) || texts.sendFormBtn
    : getLanguageText(specialistSubmitLabel) || texts.done;
}
