/*
 * Holds the knowledge with which the interview compares a patient's answers: for each illness its
 * signs, telling details and unusual laboratory results. The entries are plain data, and `judge`
 * in the interview turns them into scores. Changing a weight or adding an illness therefore
 * changes both the questions and the outcome.
 */
import type { SPECIALTIES } from '../demo/property-tags';
import type { FindingId } from './findings';

/** Typical signs of an illness. Each sign has a weight, which is 3 for the most typical ones. */
export interface Picture {
  /** ICD-10-CM code */
  code: string;
  /**
   * The outcome replaces `general` by paediatrics for children; other specialties stay as they
   * are.
   */
  specialty: keyof typeof SPECIALTIES;
  /**
   * A present sign adds its weight, and a denied one takes away a fifth of it. A present finding
   * that isn't listed here costs one point, so a missing sign matters too.
   */
  signs: Partial<Record<FindingId, number>>;
  /** ids of answers to questions about the symptoms; these answers make the illness more likely */
  details?: string[];
  /** laboratory tests that are too low (-1) or too high (1) with this illness, by LOINC code */
  labs?: Record<string, -1 | 1>;
}

/**
 * Without `more`, `details` and `labs` stay undefined, which the interview treats as empty.
 */
const picture = (
  code: string,
  specialty: Picture['specialty'],
  signs: Picture['signs'],
  more: Pick<Picture, 'details' | 'labs'> = {},
): Picture => ({ code, specialty, signs, ...more });

/**
 * The order matters, because it decides between equal scores and thus what a new interview asks
 * first. Signs may be shared: with thirst and frequent urine, E11.9 gets 6 and N39.0 gets 3 - 1 =
 * 2, a lead of 4 that isn't clear yet. A high result for 15074-8 adds 4 to E11.9 alone, and the
 * lead of 8 ends the questions. The codes of illnesses that only adults get are repeated in the
 * interview's `OF_ADULTS`, so both places must agree.
 */
export const pictures: Picture[] = [
  picture('J11.1', 'general', { fever: 3, musclePain: 3, chills: 2, headache: 2, cough: 2, fatigue: 2 }),
  picture(
    'J20.9',
    'general',
    { cough: 3, phlegm: 3, fatigue: 1, fever: 1, wheezing: 1 },
    { details: ['comesAndGoes'] },
  ),
  picture(
    'J18.9',
    'pulmonology',
    { fever: 3, breathlessness: 3, cough: 2, phlegm: 2, chestPain: 2, chills: 2 },
    { details: ['getsWorse', 'longCough'], labs: { '1988-5': 1, '6690-2': 1 } },
  ),
  picture(
    'J03.90',
    'otolaryngology',
    { soreThroat: 3, swallowing: 3, swollenGlands: 3, fever: 2 },
    { labs: { '1988-5': 1 } },
  ),
  picture('J30.1', 'otolaryngology', { sneezing: 3, itchyEyes: 3, runnyNose: 3, cough: 1 }),
  picture('J45.909', 'pulmonology', { breathlessness: 3, wheezing: 3, cough: 2 }, { details: ['strain'] }),
  picture(
    'G43.909',
    'neurology',
    { headache: 3, lightSensitivity: 3, nausea: 2, vomiting: 1 },
    { details: ['oneSide', 'brightLight', 'noise', 'darkRoom'] },
  ),
  picture('I10', 'cardiology', { headache: 1, dizziness: 2, palpitations: 2 }, { details: ['backOfHead'] }),
  picture(
    'I21.9',
    'cardiology',
    { chestPain: 3, breathlessness: 1, nausea: 1 },
    { details: ['strain', 'toArm', 'toJaw', 'toBack'] },
  ),
  picture(
    'D50.9',
    'general',
    { fatigue: 3, paleSkin: 3, dizziness: 2, palpitations: 1, breathlessness: 1 },
    { labs: { '718-7': -1, '2276-4': -1, '2498-4': -1 } },
  ),
  picture(
    'E03.9',
    'endocrinology',
    { fatigue: 3, feelingCold: 3, weightGain: 3, drySkin: 2 },
    { labs: { '3016-3': 1, '3024-7': -1 } },
  ),
  picture(
    'E11.9',
    'endocrinology',
    { thirst: 3, frequentUrine: 3, fatigue: 2, weightLoss: 2 },
    { labs: { '15074-8': 1, '4548-4': 1, '15076-3': 1 } },
  ),
  picture(
    'K29.70',
    'gastroenterology',
    { abdominalPain: 3, heartburn: 3, nausea: 2, lossOfAppetite: 2 },
    { details: ['upperBelly', 'hungry', 'afterMeals', 'afterTablets', 'heavyMeal'] },
  ),
  picture(
    'A08.4',
    'general',
    { diarrhoea: 3, vomiting: 3, nausea: 2, abdominalPain: 2, fever: 1 },
    { details: ['wholeBelly'] },
  ),
  picture(
    'N39.0',
    'urology',
    { burningUrine: 3, frequentUrine: 3, abdominalPain: 1, fever: 1 },
    { details: ['lowerBelly'], labs: { '5802-4': 1 } },
  ),
  picture('M54.50', 'orthopaedics', { backPain: 3, stiffness: 2 }),
  picture('M25.569', 'orthopaedics', { jointPain: 3, swelling: 3, stiffness: 2 }),
];
