import { formatDate, parseDate, scheduledDatesHelper, texts } from '../../localization';
import type { PrescribedMedicine } from '../model/conclusion';

export interface MedicineLines {
  name: string;
  /** Instructions for taking the medicine, from its field `dosage` or `instructions`. */
  dosage?: string;
  dosageLabel?: string;
  ingredients: string[];
  hasIngredients: boolean;
  /** Further details of an electronic prescription. */
  fields: { label: string; text: string }[];
}

/** Splits a list of ingredients at its commas. A comma between two digits belongs to a number, as in "Digitoxin 0,07
 *  mg". */
export const splitIngredients = (ingredients = ''): string[] =>
  ingredients.split(/(?<!\d),|,(?!\d)/).map((name) => name.trim());

/** Returns the texts that a patient reads about one medicine. */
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
  // A date without a time is read as a local date, so that it is the same day in every time zone.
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

/** Returns whether a value is given. The number 0 is a value, for example if no further fills are allowed. */
const isSaid = (value: unknown): boolean => value === 0 || Boolean(value);
