import type { Appointment } from '../../../src/messages';
import { directory } from '../../demo/directory';
import { spoken, text } from '../../demo/texts';
import { callOf, cardOf, newAppointment } from '../../partner/appointment';
import { freeTimes } from '../../partner/free-times';
import { newId } from '../../world';
import { type Card, daysAfter, notPrepared, priceOf, type Scene } from './card';

const MINUTE = 60_000;

function book({ patient, say, share }: Scene, start: string, facts: Partial<Appointment>) {
  const { doctorId } = share.associatedDoctor ?? {};
  // An appointment can be booked only with a doctor from the directory. The conversation with the support has no such
  // doctor.
  if (![...directory.values()].some((doctor) => doctor.doctorId === doctorId)) return { message: say(notPrepared) };
  const appointment = newAppointment(start, patient, facts);
  share.ordavioAppointments = [...(share.ordavioAppointments ?? []), appointment];
  return cardOf(appointment);
}

function freeTime(scene: Scene, days: number): string {
  const { doctorAwayMode: awayMode, doctorId = '' } = scene.share.associatedDoctor ?? {};
  const times = freeTimes({ awayMode, doctorId }, scene.patient);
  const earliest = daysAfter(scene, days, 0);
  return times.find((start) => start >= earliest) ?? daysAfter(scene, days);
}

const byVideo = ({ say, share }: Scene, minutes = 20): Partial<Appointment> => ({
  aptVideoDuration: minutes * MINUTE,
  aptVideoDesc: say(callOf(minutes)),
  aptVideoPrice: priceOf(share),
});

/** Appointment that doesn't have to be paid in advance. */
export const appointment: Card = {
  words: text('appointment', 'Termin', 'записан час'),
  write: (scene) => book(scene, freeTime(scene, 2), byVideo(scene)),
};

/** Appointment that begins soon, so that the waiting room is open. */
export const appointmentNow: Card = {
  words: text('waiting room', 'Wartezimmer', 'чакалня'),
  write: (scene) => book(scene, new Date(Date.parse(scene.date) + 5 * MINUTE).toISOString(), byVideo(scene)),
};

export const unpaidAppointment: Card = {
  write: (scene) =>
    book(scene, freeTime(scene, 6), {
      ...byVideo(scene, 30),
      aptVideoDesc: scene.say(text('Second opinion by video', 'Zweitmeinung per Video', 'Второ мнение по видео')),
      videoPendingPay: true,
      videoAllowPayDate: scene.date,
      cancelNotPaidDate: daysAfter(scene, 5, 11),
    }),
};

export const visit: Card = {
  words: text('visit', 'Besuch', 'преглед'),
  write: (scene) =>
    book(scene, freeTime(scene, 9), {
      aptInPerson: true,
      aptClinic: spoken(scene.share.associatedDoctor?.doctorInstitution, scene.patient.language),
    }),
};

/** Cancels the latest appointment that is still valid. If there is none, adds one that is already cancelled. */
export const cancelledAppointment: Card = {
  write(scene) {
    const known = scene.share.ordavioAppointments?.findLast(({ aptCanceled }) => !aptCanceled);
    if (!known) return book(scene, daysAfter(scene, 3), { aptCanceled: true });
    // The changed record replaces the old one. A cancelled appointment needn't be paid any more.
    const changed = { ...known, aptId: newId(), aptCanceled: true, videoPendingPay: false };
    scene.share.ordavioAppointments = scene.share.ordavioAppointments!.map((entry) =>
      entry === known ? changed : entry,
    );
    return cardOf(changed);
  },
};
