import type { DoctorRecord } from '../model/doctor-record';

/** Returns the specialties of a doctor. `specialtyText` has their names, separated by commas. */
export const specialtiesOf = ({ specialtyText }: Pick<DoctorRecord, 'specialtyText'>): string[] =>
  (specialtyText ?? '').split(',').map((specialty) => specialty.trim());

/** Returns the doctors who have this specialty and whose name contains this text. An empty value matches all. */
export function filterDoctors(doctors: DoctorRecord[], specialty: string, searchText: string): DoctorRecord[] {
  const text = searchText.trim().toLowerCase();
  return doctors.filter(
    (doctor) =>
      (!specialty || specialtiesOf(doctor).includes(specialty)) && (doctor.name ?? '').toLowerCase().includes(text),
  );
}
