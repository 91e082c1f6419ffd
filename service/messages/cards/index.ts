import { asksFor } from '../wishes';
import { appointment, appointmentNow, cancelledAppointment, unpaidAppointment, visit } from './appointments';
import { audioCall, call, callEnd, groupCall, recordedCall, recordingsReady } from './calls';
import type { Card } from './card';
import { cannotHelp, diagnosis, treatmentPlan, visitDoctor } from './conclusions';
import { documents, documentToSign, pictures, videoRequest, voice } from './documents';
import {
  chatQuestionnaire,
  fullQuestionnaire,
  longQuestionnaire,
  pagedQuestionnaire,
  questionnaire,
  shortQuestionnaire,
} from './forms';
import { apps, assistant, campaign, notice, subscription, taken } from './notices';
import { cardPaid, consultationPaid, depositPaid, paidService, payment } from './payments';
import { changedPrescription, prescription } from './prescriptions';
import { consent, referral, referredDoctor } from './referrals';

/** Everything that doctors send besides texts. When a patient's words fit more than one, the first is sent. */
export const cards = {
  prescription,
  diagnosis,
  treatmentPlan,
  consent,
  appointmentNow,
  appointment,
  visit,
  payment,
  // Before the one whose word is in theirs.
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
  chatQuestionnaire,
  groupCall,
  callEnd,
  recordedCall,
  recordingsReady,
  taken,
} satisfies Record<string, Card>;

export type CardName = keyof typeof cards;

/** The card that a patient asks for. */
export const wishedCard = (message: string): Card | undefined =>
  Object.values<Card>(cards).find(({ words }) => words && asksFor(message, words));
