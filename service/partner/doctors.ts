import type { DirectoryDoctor } from '../../src/doctors';
import { directory } from '../demo/directory';
import { Refusal } from '../http/refusal';
import { type Reader, specialtyName } from './pages/parts';

/** Doctors who keep their calendar with the booking partner. */
const listed = [...directory].filter(([, { bookingSite }]) => bookingSite);

export function doctorOf(id: unknown): DirectoryDoctor {
  const found = listed.find(([, { doctorId }]) => doctorId === id);
  if (!found) throw new Refusal(404, 'There is no such doctor.');
  return found[1];
}

/** Returns the code by which the application finds a doctor. */
export const codeOf = (id: unknown): string => [...directory].find(([, { doctorId }]) => doctorId === id)?.[0] ?? '';

/** Returns doctors whose name, specialty or city contains each of the words. */
export function findDoctors(wanted: string, { language }: Reader): DirectoryDoctor[] {
  const words = wanted.toLowerCase().split(/\s+/).filter(Boolean);
  return listed
    .map(([, doctor]) => doctor)
    .filter((doctor) => {
      const text = [doctor.name, doctor.cityName, specialtyName(doctor, language)].join(' ').toLowerCase();
      return words.every((word) => text.includes(word));
    })
    .slice(0, 20);
}
