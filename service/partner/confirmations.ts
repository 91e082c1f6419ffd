/*
 * Lets a patient confirm an appointment that a doctor offers through a code. Until then the offer
 * is the first free time of the doctor, and confirming books it as a video consultation. The id of
 * the booking is remembered for each patient and code, so later calls find the same appointment
 * and show its current state, even after it was moved.
 */
import type { DirectoryDoctor } from '../../src/doctors';
import { directory } from '../demo/directory';
import { inLanguage, spoken, text } from '../demo/texts';
import type { Patient } from '../world';
import { type Booked, book, findBooked } from './appointments';
import { freeTimes } from './free-times';
import { momentText, readerIn } from './pages/parts';

export const EXPIRED = text(
  'This link has expired. Please ask the practice for a new one.',
  'Dieser Link ist abgelaufen. Bitte fragen Sie die Praxis nach einem neuen.',
  'Тази връзка е изтекла. Моля, поискайте нова от кабинета.',
);

const VIDEO = text('Video consultation', 'Videokonsultation', 'Видеоконсултация');

/** for each patient, the ids of the confirmed appointments, by the doctor's code */
const confirmed = new WeakMap<Patient, Map<string, string>>();

/** Returns the doctor with this code, or undefined if the doctor takes no online bookings. */
export const offering = (code: string): DirectoryDoctor | undefined => {
  // The code is put in upper case for the lookup, so it can be typed in small letters.
  const doctor = directory.get(code.toUpperCase());
  return doctor?.bookingSite ? doctor : undefined;
};

/**
 * Without a confirmation the id is undefined, which matches no appointment, so the result is
 * undefined too.
 */
export const confirmedBy = (patient: Patient, code: string): Booked | undefined =>
  findBooked(patient, confirmed.get(patient)?.get(code));

/**
 * Relies on the doctor having at least one free time, as the first entry is used without a check.
 */
const startOf = (doctor: DirectoryDoctor, patient: Patient): string => freeTimes(doctor, patient)[0]!;

export function confirm(patient: Patient, code: string, doctor: DirectoryDoctor): Booked {
  const known = confirmedBy(patient, code);
  // Confirming again returns the existing appointment and books nothing new.
  if (known) return known;
  const { od_id } = book(patient, doctor, { start: startOf(doctor, patient), isVisit: false });
  // Copies the patient's earlier confirmations into a new map, which starts empty the first time.
  confirmed.set(patient, new Map(confirmed.get(patient)).set(code, od_id));
  // Looks the booking up again because callers need the connection along with the appointment.
  return findBooked(patient, od_id)!;
}

/** Returns an offered or confirmed appointment in the form that the application expects. */
export function describe(patient: Patient, code: string, doctor: DirectoryDoctor, timeZone?: string) {
  // Undefined as long as nothing is confirmed, and this decides both the flag and the date below.
  const booked = confirmedBy(patient, code)?.appointment;
  const [price] = doctor.prices ?? [];
  // The same terms are used twice in the result, directly in the appointment and again as its
  // details.
  const terms = {
    practice_name: spoken(doctor.institution, patient.language),
    prepayment: doctor.prepaymentType === 'fullPrepayment' ? 'charge' : '',
    price: price?.price,
    currency: price?.sign,
    reason_name: inLanguage(VIDEO, patient.language),
  };
  return {
    confirmed: Boolean(booked),
    doctorId: doctor.doctorId,
    doctor,
    appointmentDate: momentText(booked?.aptDate ?? startOf(doctor, patient), readerIn(patient.language, timeZone)),
    appointment: { ...terms, video: true, details: terms },
  };
}
