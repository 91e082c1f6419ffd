/*
 * Puts a greeting into the conversation that a patient has with the support connection. The
 * greeting is a card like those the doctors send, so its text is put together when the card is
 * written.
 */
import { connectionsOf } from '../doctors/connections';
import { cards } from '../messages/cards';
import type { Card } from '../messages/cards/card';
import { Conversation } from '../messages/conversation';
import { sendOnArrival } from '../messages/doctor';
import type { Patient } from '../world';
import { text } from './texts';

const greeting: Card = {
  write({ say }) {
    // Cards without `words` give an empty list, which `flatMap` drops. The names come from `cards`
    // itself, so a new card with words appears in the greeting without a change here.
    const names = Object.values<Card>(cards).flatMap(({ words }) => (words ? say(words) : []));
    const lines = text(
      'Welcome to the demo. A program plays the doctors: nothing they write is medical advice.\n\nOpen the conversation with a doctor and write just one of these words. You then see what doctors send: ',
      'Willkommen in der Demo. Ein Programm spielt die Ärzte: Nichts von dem, was sie schreiben, ist ärztlicher Rat.\n\nÖffnen Sie das Gespräch mit einem Arzt und schreiben Sie nur eines dieser Wörter. Dann sehen Sie, was Ärzte schicken: ',
      'Добре дошли в демото. Програма играе ролята на лекарите: нищо от написаното от тях не е медицински съвет.\n\nОтворете разговора с някой лекар и напишете само една от тези думи. Ще видите какво изпращат лекарите: ',
    );
    // The text ends with a colon and a space in each language, so the names can follow directly.
    return { message: `${say(lines)}${names.join(', ')}.` };
  },
};

/** Sends a first message to people who try the demo. It says that a program plays the doctors. */
export function welcome(patient: Patient): void {
  const support = connectionsOf(patient).find(({ associatedDoctor }) => associatedDoctor?.isVemoraSupport);
  sendOnArrival(Conversation.find(patient, support?._id), greeting);
}
