import type { PatientProfile } from '../model/patient-profile';

const typed = ['firstName', 'lastName', 'personalEmail'] as const;

/** What somebody has typed into an entry of a person. All else is chosen or measured. */
export function typedText(name: string, person: Pick<PatientProfile, 'patientPhone' | (typeof typed)[number]>): string {
  const { code, phoneNumber } = person.patientPhone ?? {};
  if (name === 'patientPhone') return phoneNumber ? `+${code} ${phoneNumber}` : '';
  const field = typed.find((one) => one === name);
  return (field && person[field]) ?? '';
}
