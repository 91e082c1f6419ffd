import { clinicFile } from '../http/clinic-files';
import { tellTimeZone } from '../http/time-zone';
import { usualSettings } from '../page-settings';
import { scriptValue } from './document';

/** Returns a script that clears the browser's storage after a restart of the service, which has ended all sessions. */
const forgetEarlierStart = (start: string) =>
  `try { if (self.localStorage?.sessionCookie && !localStorage.sessionCookie.startsWith('${start}')) ` +
  // The `catch` is empty, because a browser that refuses access has stored nothing.
  '{ localStorage.clear(); sessionStorage.clear(); } } catch {}';

interface Settings {
  /** id that is new at each start of the service */
  start: string;
  /** addresses of this service and of the outside systems that it simulates; they override the clinic's settings */
  places: object;
  isForPhone?: boolean;
}

/** Returns the `config.js` of a page. The clinic's own file begins in the first line, so that errors have the right
 *  line numbers. */
export async function settingsScript({ isForPhone, places, start }: Settings): Promise<string> {
  const ofClinic = (await clinicFile('config.js', isForPhone)) ?? '';
  const set = (values: object) => `Object.assign(window, ${scriptValue(values)});`;
  return `${forgetEarlierStart(start)} ${tellTimeZone} ${set({ ...usualSettings, ...places })} ${ofClinic}\n${set(places)}\n`;
}
