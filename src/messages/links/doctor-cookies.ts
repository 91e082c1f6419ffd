import type { AppLink } from '../../platform/native-shell';
import { popCookie } from '../../shell/helpers/cookies';

/** Returns the doctor's link that the site has passed to the page in three cookies. The result has the same form as a
 *  link that opens the application on a phone. */
export function takeDoctorCookies(): { token: string; link: AppLink } | undefined {
  const [code, appointmentId, subView] = ['viewDoctorCode', 'viewAppointmentId', 'subView'].map(popCookie);
  if (!code && !appointmentId) return;
  const params = Object.fromEntries(
    Object.entries({ appointment_id: appointmentId, subView }).map(([name, value]) => [name, decoded(value ?? '')]),
  );
  return { token: `web/${code}`, link: { path: '', params } };
}

/** Returns the decoded text. If the text isn't encoded correctly, it is returned unchanged. */
export function decoded(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}
