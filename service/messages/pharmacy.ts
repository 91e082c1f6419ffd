/*
 * Opens a hidden connection for a prescription request, stores the prescription as the patient's
 * own message, and hands both back at once. The answer comes from a callback that runs later, so
 * the caller gets the thread while the request is still waiting. In that callback the pharmacist
 * takes over the conversation before the reply is added and announced.
 */
import type { AssociatedDoctor } from '../../src/doctors';
import { played } from '../demo/directory';
import { inLanguage, multilingual, text } from '../demo/texts';
import { addConnection } from '../doctors/connections';
import type { Patient } from '../world';
import { Conversation, type StoredMessage } from './conversation';

const WAITING = 1;
const ACCEPTED = 2;
const REQUEST_SENT = 6;
const PHARMACY = 72;

const pharmacist: AssociatedDoctor = {
  ...played,
  doctorId: '5f00000000000000000000b1',
  doctorName: multilingual(text('Riverside Pharmacy', 'Apotheke am Fluss', 'Аптека „Край реката“')),
  doctorSpecialty: [PHARMACY],
  doctorLocation: 'bg',
};

const name = text('Pharmacy', 'Apotheke', 'Аптека');
const answer = text(
  'We have everything in stock: €12.40. Shall we deliver it tomorrow morning, or do you come to us?',
  'Wir haben alles da: 12,40 €. Sollen wir es morgen früh liefern, oder kommen Sie vorbei?',
  'Имаме всичко на склад: 12,40 €. Да го доставим ли утре сутрин, или ще минете?',
);

/** Starts a conversation with a pharmacy, which replies after a while. */
export function sendToPharmacy(patient: Patient, prescription: object): { message: StoredMessage; thread: object } {
  const { language } = patient;
  // The connection starts without a doctor's id: its associated doctor holds only a status and an
  // unread count of 0, until the callback fills in the pharmacist.
  const { _id } = addConnection(patient, {
    visible: false,
    profileVisible: false,
    dataVisibilityType: 3,
    isCustomRequest: true,
    requestStatus: WAITING,
    requestData: { requestName: inLanguage(name, language), specialty: PHARMACY, language },
    associatedDoctor: { status: REQUEST_SENT, unreadMessages: 0 },
  });
  const conversation = Conversation.find(patient, _id);
  const message = conversation.addOwn({
    customMessageData: { messageTemplateId: 'prescription-msg-card', prescription },
  });
  // The takeover has to come first, so that the reply arrives in a conversation that already has
  // its pharmacist and the accepted status.
  conversation.later(() => {
    conversation.takeOver(pharmacist, ACCEPTED);
    conversation.announce(conversation.addTheirs({ message: conversation.say(answer) }));
  });
  return { message, thread: conversation.share };
}
