import { clinicFile } from '../http/clinic-files';
import { tellTimeZone } from '../http/time-zone';
import { usualSettings } from '../page-settings';
import { scriptValue } from './document';

/** What a browser has kept since an earlier start of the service would only stand in the way: nobody is known any more. One
 *  that refuses its storage has kept nothing. */
const forgetEarlierStart = (start: string) =>
  `try { if (self.localStorage?.sessionCookie && !localStorage.sessionCookie.startsWith('${start}')) ` +
  '{ localStorage.clear(); sessionStorage.clear(); } } catch {}';

interface Settings {
  /** id of the service's start */
  start: string;
  /** Systems of the clinic's own can't be had here. */
  places: object;
  isForPhone?: boolean;
}

/** The page's `config.js`. The clinic's own stands in it from the first line on, so that errors name the right one. */
export async function settingsScript({ isForPhone, places, start }: Settings): Promise<string> {
  const ofClinic = (await clinicFile('config.js', isForPhone)) ?? '';
  const set = (values: object) => `Object.assign(window, ${scriptValue(values)});`;
  return `${forgetEarlierStart(start)} ${tellTimeZone} ${set({ ...usualSettings, ...places })} ${ofClinic}\n${set(places)}\n`;
}
