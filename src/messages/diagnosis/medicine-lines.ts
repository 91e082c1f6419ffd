import { formatDate, parseDate, scheduledDatesHelper, texts } from '../../localization';
import type { PrescribedMedicine } from '../model/conclusion';

export interface MedicineLines {
  name: string;
  /** how to take it; an electronic prescription calls it otherwise */
  dosage?: string;
  dosageLabel?: string;
  ingredients: string[];
  hasIngredients: boolean;
  /** what an electronic prescription says besides */
  fields: { label: string; text: string }[];
}

/** A comma between two digits belongs to a strength: "Digitoxin 0,07 mg". */
export const splitIngredients = (ingredients = ''): string[] =>
  ingredients.split(/(?<!\d),|,(?!\d)/).map((name) => name.trim());

/** What the patient reads of one medicine, in the order in which it helps: how to take it, then what the pharmacy needs. */
export function medicineLines(medicine: PrescribedMedicine): MedicineLines {
  const ingredients = splitIngredients(medicine.ingredients).filter(Boolean);
  const { dosage, instructions, name, photonTreatmentId: isElectronic } = medicine;
  return {
    name,
    dosage: (isElectronic && instructions) || dosage || instructions,
    dosageLabel: isElectronic && instructions && texts.instructionsField,
    ingredients,
    hasIngredients: ingredients.length > 0,
    fields: isElectronic ? electronicFields(medicine) : [],
  };
}

function electronicFields(medicine: PrescribedMedicine): MedicineLines['fields'] {
  const { dispenseAsWritten, dispenseQuantity, dispenseQuantityField, dispenseUnit, effectiveDate } = medicine;
  const quantity = dispenseQuantityField && [dispenseQuantity, dispenseUnit].filter(isSaid).join(' ');
  // A day without an hour is the same day everywhere.
  const date = parseDate(effectiveDate, effectiveDate?.length === 'yyyy-mm-dd'.length);
  const fields = [
    [texts.daysSupplyField, medicine.daysSupply],
    [texts.dispenseQuantityField, quantity],
    [texts.fillsAllowedField, medicine.fillsAllowed],
    [texts.dispenseAsWrittenField, dispenseAsWritten ? texts.yes : texts.no],
    [texts.effectiveDateField, date && formatDate(date, scheduledDatesHelper.FORMAT1)],
  ] as const;
  return fields.flatMap(([label, value]) => (isSaid(value) ? [{ label, text: String(value) }] : []));
}

/** No further fills are a value, too. */
const isSaid = (value: unknown): boolean => value === 0 || Boolean(value);
