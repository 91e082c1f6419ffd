import { directory } from '../demo/directory';
import type { Patient } from '../world';
import { type Booked, findBooked } from './appointments';
import type { Meeting } from './pages/mine';

/** Returns an empty list if the doctor isn't known. */
export function meetingOf(booked: Booked): Meeting[] {
  const { doctorId } = booked.share.associatedDoctor ?? {};
  // Searches all doctors, because even those without online booking can give the patient an appointment.
  const doctor = [...directory.values()].find((one) => one.doctorId === doctorId);
  return doctor ? [{ ...booked, doctor }] : [];
}

export const findMeeting = (patient: Patient, id: unknown): Meeting | undefined =>
  [findBooked(patient, id)].flatMap((booked) => (booked ? meetingOf(booked) : []))[0];
