import type { PatientPhone } from '../model/person';

/** Returns a telephone number for display; empty if there is none. */
export const phoneText = (phone?: PatientPhone): string =>
  phone?.phoneNumber ? `+${phone.code} ${phone.phoneNumber}` : '';
