import type { DirectoryDoctor } from '../../doctors';

interface AppointmentTerms {
  practice_name?: string;
  /** "charge" if the appointment must be paid in advance */
  prepayment?: string;
  price?: number;
  currency?: string;
  /** reason for the appointment */
  reason_name?: string;
}

/** Appointment that the patient must confirm, as the booking partner describes it. */
export interface AppointmentInfo {
  /** address of the payment page */
  payUrl?: string;
  confirmed?: boolean;
  doctorId: string;
  doctor: DirectoryDoctor;
  /** date and time of the appointment, formatted for display */
  appointmentDate: string;
  /** Terms of the appointment. Some of the partner's sites send them in `details` instead. */
  appointment: AppointmentTerms & { video?: boolean; details?: AppointmentTerms };
}

/** Error response of the booking partner. If the appointment is already confirmed, the response contains it as
 *  `appointment`. */
export interface AppointmentRefusal {
  errorCode?: string;
  errorMessage?: string;
  appointment?: AppointmentInfo;
}

/** Country of the partner's site and code of the appointment, both from the confirmation link. */
export interface ConfirmationLink {
  country: string;
  code: string;
}

export const pathOf = ({ code, country }: ConfirmationLink): string =>
  `${encodeURIComponent(country)}/${encodeURIComponent(code)}`;
