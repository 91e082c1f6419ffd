import type { Appointment } from '../../src/messages';
import { text } from '../demo/texts';
import { newId } from '../world';

/** what is booked, as the card and the bill name it */
export const callOf = (minutes: number) =>
  text(`Consultation, ${minutes} minutes`, `Konsultation, ${minutes} Minuten`, `Консултация, ${minutes} минути`);

/** `start` is read in the doctor's calendar, which is that of this machine. */
export function newAppointment(start: string, facts: Partial<Appointment>): Appointment {
  const local = new Date(start);
  const two = (value: number) => String(value).padStart(2, '0');
  return {
    aptId: newId(),
    od_id: newId(),
    aptDate: start,
    siteLocation: 'bg',
    od_appointment: {
      date: `${local.getFullYear()}-${two(local.getMonth() + 1)}-${two(local.getDate())}`,
      time: `${two(local.getHours())}:${two(local.getMinutes())}`,
      datetimeUTC: start,
    },
    ...facts,
  };
}

export const cardOf = (appointment: Appointment) => ({
  customMessageData: { messageTemplateId: 'appointment-card', ordavioApt: structuredClone(appointment) },
});
