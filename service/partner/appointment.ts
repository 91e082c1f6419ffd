import type { Appointment } from '../../src/messages';
import { text } from '../demo/texts';
import { newId, type Patient } from '../world';

/** what is booked, as the card and the bill name it */
export const callOf = (minutes: number) =>
  text(`Consultation, ${minutes} minutes`, `Konsultation, ${minutes} Minuten`, `Консултация, ${minutes} минути`);

/** The clinics are where the patient is: one appointment has one hour, on the clinic's clock as well. */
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
