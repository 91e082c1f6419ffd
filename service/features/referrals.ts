/*
 * Passes a patient's answer to a referral on to `acceptReferral` or `declineReferral`. The answer
 * arrives in two forms, either with the id of the consent or with a copy of the card's message.
 * Both forms lead to the card stored in the patient's conversation, and both replies name that
 * conversation by its `shareId`.
 */
import { requireKey } from '../http/visitor';
import { Conversation, type StoredMessage } from '../messages/conversation';
import { acceptReferral, declineReferral } from '../messages/referrals';
import type { Feature } from '.';

/**
 * Any other `status` counts as declined.
 */
const ACCEPTED = 3;

interface ConsentAnswer {
  referralConsentId: string;
  /** id of the conversation that contains the card */
  updateMessageShareId: string;
  declineReason?: string;
}

interface ReferralAnswer {
  status: number;
  originalCardMessage: StoredMessage;
}

/** Routes for the patient's answer when a doctor wants to refer them to another doctor. */
export const referrals: Feature = (app) => {
  for (const [path, answer] of [
    ['acceptReferralConsentRequest', acceptReferral],
    ['declineReferralConsentRequest', declineReferral],
  ] as const)
    app.post<{ Body: ConsentAnswer }>(`/api/v1/${path}`, (request) => {
      requireKey(request);
      const { referralConsentId, updateMessageShareId, declineReason } = request.body;
      const conversation = Conversation.find(request.patient, updateMessageShareId);
      // The request doesn't contain the card's message id, so the card is found by its type and
      // the id of the consent.
      const card = conversation.messages.find(
        ({ customMessageData, systemMessageType }) =>
          systemMessageType === 'referralConsentRequestMessage' &&
          customMessageData?.referralConsentId === referralConsentId,
      );
      answer(conversation, conversation.message(card?._id), declineReason);
      return { thread: { shareId: conversation.share._id } };
    });

  app.post<{ Body: ReferralAnswer }>('/api/v1/sendReferralResponse', (request) => {
    requireKey(request);
    const { status, originalCardMessage } = request.body;
    const conversation = Conversation.find(request.patient, originalCardMessage.shareId);
    // The client's copy supplies only ids and the reason for declining. The card that is answered
    // is the stored one.
    const card = conversation.message(originalCardMessage._id);
    if (status === ACCEPTED) acceptReferral(conversation, card);
    else declineReferral(conversation, card, originalCardMessage.customMessageData?.declineReason);
    return [{ thread: { shareId: conversation.share._id } }];
  });
};
