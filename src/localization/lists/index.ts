import { texts } from '../texts';

export interface TimeZone {
  /** name in the time-zone database */
  tz: string;
  /** offset in winter, name and city in the page's language */
  text: string;
}

// Few screens need them, so they stay out of the page's table. Written by build/locale-data.
const timeZones = import.meta.glob<TimeZone[]>('./time-zones.*.json', { import: 'default' });
const telephoneCodes = import.meta.glob<string[]>('./telephone-codes.*.json', { import: 'default' });

/** The time zones to choose from, none in a language without a page. */
export const loadTimeZones = async (): Promise<TimeZone[]> =>
  (await timeZones[`./time-zones.${texts._language}.json`]?.()) ?? [];

/** Countries with their codes, such as "Bulgaria +359". */
export const loadTelephoneCodes = async (): Promise<string[]> =>
  (await telephoneCodes[`./telephone-codes.${texts._language}.json`]?.()) ?? [];

/** How to call a time zone beside a time. */
export async function timeZoneLabel(id: string): Promise<string> {
  const zones = await loadTimeZones();
  return zones.find(({ tz }) => tz === id)?.text ?? id;
}

/** Puts the lists into the table, where scripts of editions look for them. */
export const publishHomeLists = (): Promise<void> =>
  withConnection(async () => {
    texts.timezones = await loadTimeZones();
  });

export const publishSignInLists = (): Promise<void> =>
  withConnection(async () => {
    [texts.clientTelephoneCodes, texts.clientTimezones] = await Promise.all([loadTelephoneCodes(), loadTimeZones()]);
  });

/** Nobody waits for it: what fails without a connection is done once there is one. */
async function withConnection(work: () => Promise<void>): Promise<void> {
  try {
    await work();
  } catch (error) {
    if (navigator.onLine) throw error;
    addEventListener('online', () => void withConnection(work), { once: true });
  }
}
