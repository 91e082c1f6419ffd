import type { PatientPhone } from '../model/person';

/** A number as people read it; empty without one. */
export const phoneText = (phone?: PatientPhone): string =>
  phone?.phoneNumber ? `+${phone.code} ${phone.phoneNumber}` : '';
