/*
 * Handles the patient's answer to a referral card in a conversation. Both ways first check that
 * the card is still open, then write the new status into the card and add a message with the
 * answer. Accepting also connects the patient with the receiving doctor in between, because the
 * answered card stores the id of that new conversation.
 */
import { text } from '../demo/texts';
import { connect } from '../doctors/connections';
import { Refusal } from '../http/refusal';
import { ALREADY_ANSWERED } from './answered-once';
import { referredDoctor } from './cards/referrals';
import { Conversation, type StoredMessage } from './conversation';

const PENDING = 1;
const REJECTED = 2;
const ACCEPTED = 3;

const accepted = text('I agree to the referral.', 'Ich stimme der Überweisung zu.', 'Съгласна съм с направлението.');
const declined = text('I decline the referral.', 'Ich lehne die Überweisung ab.', 'Отказвам направлението.');

interface Referral {
  referralConsentId?: string;
  referralPromptId?: string;
  receivingDoctor?: { userId?: string };
  patient?: object;
  [other: string]: unknown;
}

/** Throws if the card is already answered. This happens if the patient has answered it on another device. */
function requireOpen(conversation: Conversation, card: StoredMessage): void {
  // A card without a status is refused too, since only the pending status counts as open.
  if (card.customMessageData?.status !== PENDING) throw new Refusal(400, conversation.say(ALREADY_ANSWERED));
}

/** Stores the patient's answer in the card, and adds a message that contains this answer. */
function answer(conversation: Conversation, card: StoredMessage, status: number, change: object): void {
  const data = card.customMessageData as Referral;
  // The order of the spreads matters: the change replaces older fields of the card, and the status
  // comes last, so that nothing in the change can override it.
  conversation.changeMessage(card, { customMessageData: { ...data, ...change, status } });
  const { referralConsentId, referralPromptId } = data;
  // A card with a consent id gets the consent kind of response, and its message refers back by
  // that id. Any other card is treated as a prompt and answered with its prompt id.
  const isConsent = Boolean(referralConsentId);
  const message = conversation.addOwn({
    systemMessageType: isConsent ? 'referralConsentResponseMessage' : 'referralResponseMessage',
    isSystemMessageCard: true,
    message: conversation.say(status === ACCEPTED ? accepted : declined),
    customMessageData: isConsent ? { referralConsentId } : { referralPromptId },
  });
  // Updates the card on all open pages.
  conversation.announce(message);
}

/** Connects the patient with the other doctor, who sends a greeting. */
function goTo({ patient, share }: Conversation, doctorId: string | undefined): Conversation {
  const { childId } = share;
  // The child's id is passed on only if this conversation has one, so a referral for a child leads
  // to a connection for the same child.
  const connection = connect(patient, { ...(childId && { childId }), associatedDoctor: { doctorId } });
  const next = Conversation.find(patient, connection._id);
  next.later(() => next.announce(next.addCard(referredDoctor)));
  return next;
}

export function acceptReferral(conversation: Conversation, card: StoredMessage): void {
  // This check must come before the connection is made. Otherwise a second answer would start
  // another greeting from the doctor before it is refused.
  requireOpen(conversation, card);
  const { patient, receivingDoctor } = card.customMessageData as Referral;
  const { share } = goTo(conversation, receivingDoctor?.userId);
  // The patient data of the card is kept and only extended by the id of the new conversation.
  answer(conversation, card, ACCEPTED, { patient: { ...patient, shareId: share._id } });
}

export function declineReferral(conversation: Conversation, card: StoredMessage, declineReason: unknown): void {
  requireOpen(conversation, card);
  answer(conversation, card, REJECTED, { declineReason });
}
