/*
 * Books, moves, cancels and lists appointments, which are kept in the patient's connections with
 * doctors. Each change makes a new version with a new aptId but the same od_id, and this od_id is
 * how an appointment is found again. The changes share one last step, which stores the version in
 * the connection and announces a card for it. Reading goes through the list of latest versions, so
 * callers should pass on what they found there.
 */
import type { DirectoryDoctor } from '../../src/doctors';
import type { Appointment } from '../../src/messages';
import { associatedDoctor } from '../demo/directory';
import { spoken } from '../demo/texts';
import { type Connection, connect, connectionsOf, connectionWith } from '../doctors/connections';
import { Conversation } from '../messages/conversation';
import { refund } from '../payments/doctor-services';
import { newId, type Patient } from '../world';
import { callOf, cardOf, newAppointment } from './appointment';

/**
 * Times are in milliseconds, as durations are added to parsed dates.
 */
const MINUTE = 60_000;
const QUARTER = 15 * MINUTE;

export interface Booked {
  appointment: Appointment;
  share: Connection;
}

/** Returns all appointments of the patient, each in its latest version, the earliest first. */
export function bookedBy(patient: Patient): Booked[] {
  return connectionsOf(patient)
    .flatMap((share) => {
      const all = share.ordavioAppointments ?? [];
      // Keeps an entry only if no later one has the same od_id. From versions A1, B1, A2 it keeps
      // B1 and A2. Canceled appointments stay in the result.
      const latest = all.filter(({ od_id }, index) => all.findLastIndex((other) => other.od_id === od_id) === index);
      return latest.map((appointment) => ({ appointment, share }));
    })
    .sort((a, b) => a.appointment.aptDate.localeCompare(b.appointment.aptDate));
}

/**
 * An appointment without a video duration, such as a visit, counts as 15 minutes long.
 */
export const endOf = ({ aptDate, aptVideoDuration = QUARTER }: Appointment): number =>
  Date.parse(aptDate) + aptVideoDuration;

export const isOver = (appointment: Appointment): boolean => endOf(appointment) < Date.now();

export const findBooked = (patient: Patient, id: unknown): Booked | undefined =>
  bookedBy(patient).find(({ appointment }) => appointment.od_id === id);

/** Stores a new or changed appointment, and notifies the patient with a card in the conversation. */
function note({ _id }: Connection, patient: Patient, changed: Appointment, replaces?: Appointment): Appointment {
  const conversation = Conversation.find(patient, _id);
  // Compares by identity, so the replaced version must be the very object from the stored list.
  // With nothing to replace, all entries stay.
  const others = (conversation.share.ordavioAppointments ?? []).filter((one) => one !== replaces);
  // The changed version goes to the end, because the last entry for an od_id counts as the latest.
  conversation.changeShare({ ordavioAppointments: [...others, changed] });
  conversation.announce(conversation.addTheirs(cardOf(changed)));
  return changed;
}

/** Books an appointment. Idempotent: the same time with the same doctor is booked only once. */
export function book(
  patient: Patient,
  doctor: DirectoryDoctor,
  { isVisit, start }: { start: string; isVisit: boolean },
): Appointment {
  const share =
    connectionWith(patient, doctor.doctorId) ?? connect(patient, { associatedDoctor: associatedDoctor(doctor) });
  // A canceled appointment doesn't count, so the same time can be booked again after a
  // cancellation.
  const known = bookedBy(patient).find(
    (booked) =>
      booked.share._id === share._id && booked.appointment.aptDate === start && !booked.appointment.aptCanceled,
  );
  if (known) return known.appointment;
  const conversation = Conversation.find(patient, share._id);
  const price = doctor.prices?.[0];
  // Only video consultations can require payment in advance. A visit carries no price and no
  // pending payment.
  const isPaidFirst = !isVisit && doctor.prepaymentType === 'fullPrepayment';
  const facts: Partial<Appointment> = isVisit
    ? { aptInPerson: true, aptClinic: spoken(doctor.institution, patient.language) }
    : {
        aptVideoDuration: 20 * MINUTE,
        aptVideoDesc: conversation.say(callOf(20)),
        aptVideoPrice: price,
        ...(isPaidFirst && { videoPendingPay: true, videoAllowPayDate: new Date().toISOString() }),
      };
  return note(share, patient, newAppointment(start, patient, facts));
}

/** Moves an appointment and sends a card with the new time. The payment deadline is never later than the new start. */
export function move(patient: Patient, { appointment, share }: Booked, start: string): Appointment {
  const { cancelNotPaidDate: until, od_id } = appointment;
  // The od_id is passed on so that the new version doesn't get a fresh one. With a deadline at
  // 12:00, a move to 10:00 on the same day brings the deadline to 10:00, while a move to 15:00
  // leaves it at 12:00.
  const changes = { od_id, ...(until && start < until && { cancelNotPaidDate: start }) };
  return note(share, patient, { ...appointment, ...newAppointment(start, patient, changes) }, appointment);
}

export function cancel(patient: Patient, { appointment, share }: Booked): Appointment {
  // Stops a second cancellation before it asks for another refund or sends another card.
  if (appointment.aptCanceled) return appointment;
  // The refund works with the appointment as it was before the cancellation, and what it returns
  // goes into the new version.
  const money = refund(Conversation.find(patient, share._id), appointment);
  const changed = { ...appointment, ...money, aptId: newId(), aptCanceled: true, videoPendingPay: false };
  return note(share, patient, changed, appointment);
}
