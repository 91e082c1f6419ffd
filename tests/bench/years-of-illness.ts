import type { NewTestPatient } from '../../service/control/contract';

/** 40 medicines four times a day for three years, or a part of all that. */
export const yearsOfIllness = (part = 1): NewTestPatient => ({
  conversations: 300 * part,
  illnesses: { active: 100 * part, symptoms: 20, medicines: 40 * part, timesADay: 4, days: 1095, forgotten: 2 },
});
