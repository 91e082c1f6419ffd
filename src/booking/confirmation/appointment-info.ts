import type { DirectoryDoctor } from '../../doctors';

interface AppointmentTerms {
  practice_name?: string;
  /** "charge": to be paid in advance */
  prepayment?: string;
  price?: number;
  currency?: string;
  /** what the appointment is for */
  reason_name?: string;
}

/** An appointment that waits for the patient's word, as the partner tells of it. */
export interface AppointmentInfo {
  /** where it is paid for */
  payUrl?: string;
  confirmed?: boolean;
  doctorId: string;
  doctor: DirectoryDoctor;
  /** ready to be shown */
  appointmentDate: string;
  /** Some sites put the terms into the details. */
  appointment: AppointmentTerms & { video?: boolean; details?: AppointmentTerms };
}

/** What the partner answers when it has no such appointment, or has heard the patient's word already. */
export interface AppointmentRefusal {
  errorCode?: string;
  errorMessage?: string;
  appointment?: AppointmentInfo;
}

/** The two parts of the link's address. */
export interface ConfirmationLink {
  country: string;
  code: string;
}

export const pathOf = ({ code, country }: ConfirmationLink): string =>
  `${encodeURIComponent(country)}/${encodeURIComponent(code)}`;
