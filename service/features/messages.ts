/*
 * Turns what a patient does in a conversation into changes of that conversation. Each route that
 * changes something first gets a `Conversation`, by its `shareId` or through one of its messages,
 * and then works through its methods or the helpers for cases, payments and the doctor. A new case
 * begins in `newMessage`, and `updateCasePaid` accepts it only while its share is marked with
 * `waitPaymentCase`.
 */
import type { ThreadMessage } from '../../src/messages';
import { directory } from '../demo/directory';
import { inLanguage } from '../demo/texts';
import { languageOf } from '../http/languages';
import { Refusal } from '../http/refusal';
import { requireKey } from '../http/visitor';
import { call } from '../messages/cards/calls';
import { type CaseData, newCase, promoOf, settleCase } from '../messages/cases';
import { Conversation } from '../messages/conversation';
import { letDoctorAnswer, send } from '../messages/doctor';
import { followMessage, refuseLateAnswer } from '../messages/payments';
import { NOTHING_OWED } from '../payments/owed';
import type { Patient } from '../world';
import type { Feature } from '.';

type NewMessage = Partial<ThreadMessage> & { caseData?: CaseData };

interface Rating {
  shareId: string;
  messageId: string;
  rating: number;
  text?: string;
}

/** Returns a message and its conversation. Throws if there is no such message. */
function open(patient: Patient, messageId: unknown) {
  // The request names only the message, so its record is looked up first to learn the `shareId`.
  // An unknown id isn't caught here: `shareId` is then undefined, and the refusal is left to the
  // two lookups below.
  const known = patient.records('message').find(({ _id }) => _id === messageId);
  const conversation = Conversation.find(patient, known?.shareId);
  return { conversation, message: conversation.message(messageId) };
}

/** Routes for what patients do in conversations. Messages are read through the general routes for records. */
export const messages: Feature = (app) => {
  app.post<{ Body: NewMessage }>('/api/v1/newMessage', (request) => {
    requireKey(request);
    // `suspendSendMessage` is used only by the application and isn't stored.
    const { shareId, caseData, suspendSendMessage: _, ...fields } = request.body;
    const isNewCase = caseData && !shareId;
    // A `shareId` takes precedence: if `caseData` comes with one, the message joins the existing
    // conversation and `caseData` is dropped.
    const conversation = isNewCase ? newCase(request.patient, caseData) : Conversation.find(request.patient, shareId);
    // Must come before `addOwn`, so that a refusal leaves no message behind.
    refuseLateAnswer(conversation, fields);
    const message = conversation.addOwn({ ...fields, ...(isNewCase && { isVemoraRequest: true }) });
    followMessage(conversation, message);
    letDoctorAnswer(conversation, message);
    return { message, thread: conversation.share };
  });

  app.put<{ Body: { messageId: string; messageUpdate: Partial<ThreadMessage> } }>(
    '/api/v1/updateMessage',
    ({ body, patient }) => {
      const { conversation, message } = open(patient, body.messageId);
      return conversation.changeMessage(message, body.messageUpdate);
    },
  );

  app.post<{ Body: Rating }>('/api/v1/giveRating', ({ body, patient }) => {
    const conversation = Conversation.find(patient, body.shareId);
    const { messageId, rating, text: ratingText = '' } = body;
    conversation.changeMessage(conversation.message(messageId), { rated: true, rating, ratingText });
    return {};
  });

  app.post<{ Body: { reasons: string[]; message: { _id: string } } }>(
    '/api/v1/rejectPaymentFeedback',
    ({ body, patient }) => {
      const { conversation, message } = open(patient, body.message._id);
      conversation.changeMessage(message, { rejectFeedback: { reasons: body.reasons } });
      return {};
    },
  );

  // The patient has entered the waiting room, so the doctor calls.
  app.post<{ Body: { shareId: string } }>('/api/v1/patientWaiting', ({ body, patient }) => {
    const conversation = Conversation.find(patient, body.shareId);
    // Passed as a function, so that `later` decides when the call is sent. The reply doesn't wait
    // for it.
    conversation.later(() => send(conversation, call));
    return {};
  });

  app.get<{ Params: { messageId: string } }>('/api/v1/checkVideoRecording/:messageId/:stopped', (request) => {
    const { recordings } = open(request.patient, request.params.messageId).message;
    // While there are no recordings, `recordings` is undefined and JSON leaves it out, so the
    // application gets only `recordingsReady: false`.
    return { recordingsReady: Boolean(recordings), recordings };
  });

  app.get('/api/v1/vemoraDoctorsData', () => {
    const doctors = [...directory.values()].filter(({ approved, isHospital }) => approved && !isHospital);
    return { doctors, count: doctors.length };
  });

  // Ends the payment step of a new case. A free case is settled immediately. Any other case is settled only when its
  // payment provider confirms the payment.
  app.post<{ Body: CaseData & { shareId: string; requestData?: object } }>('/api/v1/updateCasePaid', (request) => {
    const { shareId, requestData, urgent = false, isFreeCase, promoCode } = request.body;
    const conversation = Conversation.find(request.patient, shareId);
    // Checked before any change, so a conversation that isn't waiting for a payment keeps its
    // share as it is.
    if (!conversation.share.waitPaymentCase) throw new Refusal(400, inLanguage(NOTHING_OWED, languageOf(request)));
    // Without a promo code the spread adds nothing, so this step sends no promo values. An empty
    // code still counts as given and goes to `promoOf`.
    conversation.changeShare({
      requestData,
      requestUrgent: urgent,
      ...(promoCode !== undefined && promoOf(promoCode)),
    });
    // Comes after `changeShare`, so the case is settled with its urgency and promo values already
    // in place.
    if (isFreeCase) settleCase(conversation);
    return {};
  });
};
