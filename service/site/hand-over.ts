import type { SecurityRecord } from '../demo/patient';
import { tellTimeZone } from '../http/time-zone';
import { userData } from '../user-data';
import type { Patient } from '../world';
import { scriptValue } from './document';

/** Returns the values that the sign-in page would store in the browser for the home page. */
const keptKeys = (patient: Patient, session: string, securityKey: SecurityRecord) => ({
  sessionCookie: session,
  vemo: JSON.stringify(userData(patient)),
  vemoIsSocialUser: 'true',
  provider: patient.provider,
  'user-email': patient.email,
  'registration-email': patient.email,
  language: patient.language,
  profileName: String(patient.customData.profileName ?? ''),
  securityKey: JSON.stringify(securityKey),
});

/** Returns a page that signs a demo patient in without the sign-in page. */
export const handOverPage = (patient: Patient, session: string, securityKey: SecurityRecord, target: string) =>
  freshStart(target, keptKeys(patient, session, securityKey));

/** Returns a page that replaces everything in the browser's storage with `kept`, and then opens an address. */
export const freshStart = (target: string, kept: Record<string, string> = {}) => `<!doctype html>
<html lang="en">
<meta charset="utf-8">
<title>Vemora</title>
<script>
  const kept = ${scriptValue(kept)};
  // Other windows see each step: one without a key would mean that nobody is signed in.
  for (const key of Object.keys(localStorage)) if (!(key in kept)) localStorage.removeItem(key);
  sessionStorage.clear();
  Object.assign(localStorage, kept);
  ${tellTimeZone}
  location.replace(${scriptValue(target)});
</script>
</html>
`;
