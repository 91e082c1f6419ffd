import type { AppLink } from '../../platform/native-shell';
import { popCookie } from '../../shell/helpers/cookies';

/** Returns the link that a doctor or a clinic has given to the patient. The patient has opened it in a browser, and the
 *  site has passed its parts to this page in three cookies. The result has the same form as a link that opens the
 *  application on a phone. */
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
