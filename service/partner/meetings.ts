import { directory } from '../demo/directory';
import type { Patient } from '../world';
import { type Booked, findBooked } from './appointments';
import type { Meeting } from './pages/mine';

/** Returns a list with the appointment and its doctor. The list is empty if the doctor isn't known. The whole
 *  `directory` is searched, because doctors without a calendar at the partner can have appointments, too. */
export function meetingOf(booked: Booked): Meeting[] {
  const { doctorId } = booked.share.associatedDoctor ?? {};
  const doctor = [...directory.values()].find((one) => one.doctorId === doctorId);
  return doctor ? [{ ...booked, doctor }] : [];
}

export const findMeeting = (patient: Patient, id: unknown): Meeting | undefined =>
  [findBooked(patient, id)].flatMap((booked) => (booked ? meetingOf(booked) : []))[0];
