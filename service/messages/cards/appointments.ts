import type { Appointment } from '../../../src/messages';
import { text } from '../../demo/texts';
import { cardOf, newAppointment } from '../../partner/appointment';
import { newId } from '../../world';
import { type Card, daysAfter, type Scene } from './card';

const MINUTE = 60_000;

/** Writes the appointment into the connection, as the booking partner does, and tells of it. */
function book({ share }: Scene, start: string, facts: Partial<Appointment>) {
  const appointment = newAppointment(start, facts);
  share.ordavioAppointments = [...(share.ordavioAppointments ?? []), appointment];
  return cardOf(appointment);
}

export const appointment: Card = {
  words: text('appointment', 'termin', 'запиш'),
  write: (scene) =>
    book(scene, daysAfter(scene, 2, 16), {
      aptVideoDuration: 20 * MINUTE,
      aptVideoDesc: scene.say(text('Video consultation', 'Videokonsultation', 'Видеоконсултация')),
      videoPaid: true,
      aptVideoPrice: { price: 45, sign: 'EUR' },
    }),
};

/** It begins soon, so the waiting room is open. */
export const appointmentNow: Card = {
  words: text('waiting room', 'wartezimmer', 'чакалн'),
  write: (scene) =>
    book(scene, new Date(Date.parse(scene.date) + 5 * MINUTE).toISOString(), {
      aptVideoDuration: 20 * MINUTE,
      aptVideoDesc: scene.say(text('Video consultation', 'Videokonsultation', 'Видеоконсултация')),
      videoPaid: true,
    }),
};

export const unpaidAppointment: Card = {
  write: (scene) =>
    book(scene, daysAfter(scene, 6, 11), {
      aptVideoDuration: 30 * MINUTE,
      aptVideoDesc: scene.say(text('Second opinion by video', 'Zweitmeinung per Video', 'Второ мнение по видео')),
      videoPendingPay: true,
      videoAllowPayDate: scene.date,
      cancelNotPaidDate: daysAfter(scene, 5, 11),
      aptVideoPrice: { price: 60, sign: 'EUR' },
    }),
};

export const visit: Card = {
  words: text('visit', 'besuch', 'преглед'),
  write: (scene) =>
    book(scene, daysAfter(scene, 9, 9), {
      aptInPerson: true,
      aptClinic: scene.say(
        text('Heart Centre Varna, room 12', 'Herzzentrum Varna, Raum 12', 'Сърдечен център Варна, кабинет 12'),
      ),
    }),
};

/** The next appointment doesn't take place. */
export const cancelledAppointment: Card = {
  write(scene) {
    const known = scene.share.ordavioAppointments?.findLast(({ aptCanceled }) => !aptCanceled);
    if (!known) return book(scene, daysAfter(scene, 3), { aptCanceled: true });
    // A new record takes the place of the old one, which is no longer to be paid.
    const changed = { ...known, aptId: newId(), aptCanceled: true, videoPendingPay: false };
    scene.share.ordavioAppointments = scene.share.ordavioAppointments!.map((entry) =>
      entry === known ? changed : entry,
    );
    return cardOf(changed);
  },
};
