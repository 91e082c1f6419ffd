import type { Appointment } from '../../src/messages';
import { text } from '../demo/texts';
import { newId, type Patient } from '../world';

/** Name of a booked consultation, for its card and its bill. */
export const callOf = (minutes: number) =>
  text(`Consultation, ${minutes} minutes`, `Konsultation, ${minutes} Minuten`, `Консултация, ${minutes} минути`);

/** Creates an appointment. Patient and clinic are in the same time zone here, so the hour is the same for both. */
export function newAppointment(start: string, { timeZone }: Patient, facts: Partial<Appointment>): Appointment {
  const format = new Intl.DateTimeFormat('sv', { timeZone, dateStyle: 'short', timeStyle: 'short' });
  const [date, time] = format.format(new Date(start)).split(' ');
  return {
    aptId: newId(),
    od_id: newId(),
    aptDate: start,
    siteLocation: 'bg',
    od_appointment: { date, time, datetimeUTC: start },
    ...facts,
  };
}

export const cardOf = (appointment: Appointment) => ({
  customMessageData: { messageTemplateId: 'appointment-card', ordavioApt: structuredClone(appointment) },
});
