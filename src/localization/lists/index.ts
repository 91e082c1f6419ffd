import { texts } from '../texts';

export interface TimeZone {
  /** name in the time-zone database */
  tz: string;
  /** Text that the user sees, in the page's language, such as "(GMT+01:00) Central European Time - Vienna". */
  text: string;
}

// The lists are in separate files, because few screens need them. `build/locale-data` generates the files.
const timeZones = import.meta.glob<TimeZone[]>('./time-zones.*.json', { import: 'default' });
const telephoneCodes = import.meta.glob<string[]>('./telephone-codes.*.json', { import: 'default' });

/** Resolves with the time zones to choose from. Empty for a language without such a list. */
export const loadTimeZones = async (): Promise<TimeZone[]> =>
  (await timeZones[`./time-zones.${texts._language}.json`]?.()) ?? [];

/** Resolves with the countries and their telephone codes, such as "Bulgaria +359". */
export const loadTelephoneCodes = async (): Promise<string[]> =>
  (await telephoneCodes[`./telephone-codes.${texts._language}.json`]?.()) ?? [];

/** Resolves with the name of a time zone, as it is shown beside a time. */
export async function timeZoneLabel(id: string): Promise<string> {
  const zones = await loadTimeZones();
  return zones.find(({ tz }) => tz === id)?.text ?? id;
}

/** Adds the list of time zones to `texts`, where scripts of clinics look for it. */
export const publishHomeLists = (): Promise<void> =>
  withConnection(async () => {
    texts.timezones = await loadTimeZones();
  });

export const publishSignInLists = (): Promise<void> =>
  withConnection(async () => {
    [texts.clientTelephoneCodes, texts.clientTimezones] = await Promise.all([loadTelephoneCodes(), loadTimeZones()]);
  });

/** Runs `work`. If it fails because there is no connection, runs it again when the connection is back. Callers don't
 *  wait for the result. */
async function withConnection(work: () => Promise<void>): Promise<void> {
  try {
    await work();
  } catch (error) {
    if (navigator.onLine) throw error;
    addEventListener('online', () => void withConnection(work), { once: true });
  }
}
