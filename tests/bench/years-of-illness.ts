import type { NewTestPatient } from '../../service/control/contract';

/** Returns a patient with 100 conditions, 300 conversations, and 40 medicines taken four times a day for three years.
 *  `part` is the share of all that, such as a quarter. */
export const yearsOfIllness = (part = 1): NewTestPatient => ({
  conversations: 300 * part,
  illnesses: { active: 100 * part, symptoms: 20, medicines: 40 * part, timesADay: 4, days: 1095, forgotten: 2 },
});
