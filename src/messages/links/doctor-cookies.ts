import type { AppLink } from '../../platform/native-shell';
import { popCookie } from '../../shell/helpers/cookies';

/** The site hands a doctor's link to the page in three cookies. They become what the link itself says on the phone. */
export function takeDoctorCookies(): { token: string; link: AppLink } | undefined {
  const [code, appointmentId, subView] = ['viewDoctorCode', 'viewAppointmentId', 'subView'].map(popCookie);
  if (!code && !appointmentId) return;
  const params = Object.fromEntries(
    Object.entries({ appointment_id: appointmentId, subView }).map(([name, value]) => [name, decoded(value ?? '')]),
  );
  return { token: `web/${code}`, link: { path: '', params } };
}

/** A text that isn't encoded properly counts as it is. */
export function decoded(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}
