/*
 * Gathers the cards under their names and finds the one that a patient's message asks for. `cards`
 * serves both purposes: its keys form the type `CardName`, and `cardCalled` searches its values in
 * the order written here.
 */
import { appointment, appointmentNow, cancelledAppointment, unpaidAppointment, visit } from './appointments';
import { audioCall, call, callEnd, groupCall, recordedCall, recordingsReady } from './calls';
import type { Card } from './card';
import { cannotHelp, diagnosis, treatmentPlan, visitDoctor } from './conclusions';
import { documents, documentToSign, pictures, videoRequest, voice } from './documents';
import { fullQuestionnaire, longQuestionnaire, pagedQuestionnaire, questionnaire, shortQuestionnaire } from './forms';
import { apps, assistant, campaign, notice, plans, subscription, taken } from './notices';
import { cardPaid, consultationPaid, depositPaid, paidService, payment } from './payments';
import { changedPrescription, prescription } from './prescriptions';
import { consent, referral, referredDoctor } from './referrals';

/** Cards that doctors can send. */
export const cards = {
  prescription,
  diagnosis,
  treatmentPlan,
  consent,
  appointmentNow,
  appointment,
  visit,
  payment,
  shortQuestionnaire,
  longQuestionnaire,
  fullQuestionnaire,
  pagedQuestionnaire,
  questionnaire,
  voice,
  documentToSign,
  documents,
  pictures,
  audioCall,
  call,
  videoRequest,
  campaign,
  plans,
  subscription,
  notice,
  assistant,
  apps,
  changedPrescription,
  visitDoctor,
  cannotHelp,
  unpaidAppointment,
  cancelledAppointment,
  referral,
  referredDoctor,
  paidService,
  consultationPaid,
  depositPaid,
  cardPaid,
  groupCall,
  callEnd,
  recordedCall,
  recordingsReady,
  taken,
} satisfies Record<string, Card>;

/**
 * The exact names survive because `cards` is checked with `satisfies`; an annotation as a record
 * would widen this type to `string`.
 */
export type CardName = keyof typeof cards;

/**
 * Matches whatever is neither letter nor digit at either end; the `g` flag is needed to strip both
 * ends. Spaces between words stay.
 */
const BESIDE_WORDS = /^[^\p{L}\p{N}]+|[^\p{L}\p{N}]+$/gu;

/** Returns the card for a message that consists only of the card's name, in any language. */
export function cardCalled(message = ''): Card | undefined {
  // "Short questionnaire!" becomes "short questionnaire". The whole name is compared, so this
  // doesn't find the card called "questionnaire". Cards without `words` are never found, and if
  // two shared a word, the earlier one would win.
  const name = message.replace(BESIDE_WORDS, '').toLowerCase();
  return Object.values<Card>(cards).find(({ words = {} }) =>
    Object.values(words).some((word) => word.toLowerCase() === name),
  );
}
