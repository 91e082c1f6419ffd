import type { DoctorRecord } from '../model/doctor-record';

/** One text may name several. */
export const specialtiesOf = ({ specialtyText }: Pick<DoctorRecord, 'specialtyText'>): string[] =>
  (specialtyText ?? '').split(',').map((specialty) => specialty.trim());

/** Doctors with this specialty whose name holds this text; an empty one stands for all. */
export function filterDoctors(doctors: DoctorRecord[], specialty: string, searchText: string): DoctorRecord[] {
  const text = searchText.trim().toLowerCase();
  return doctors.filter(
    (doctor) =>
      (!specialty || specialtiesOf(doctor).includes(specialty)) && (doctor.name ?? '').toLowerCase().includes(text),
  );
}
