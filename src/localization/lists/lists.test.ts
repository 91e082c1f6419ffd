/*
 * Checks the generated lists of time zones and telephone codes, and the labels looked up in them.
 * The loaders choose a file by `texts._language` at the moment of the call, so each test sets the
 * language first and then loads.
 */
import { beforeEach, describe, expect, test } from 'vitest';
import { texts } from '../texts';
import { loadTelephoneCodes, loadTimeZones, timeZoneLabel } from '.';

describe.each(['en', 'de', 'bg'])('%s', (language) => {
  beforeEach(() => {
    texts._language = language;
  });

  test('offers each time zone once, from west to east', async () => {
    const zones = await loadTimeZones();
    // A set drops duplicates, so a zone listed twice in place of another would lower the number.
    // Adding or removing a zone changes it for all three languages.
    expect(new Set(zones.map(({ tz }) => tz)).size).toBe(348);
    expect(new Set(zones.map(({ text }) => text)).size).toBe(348);
    expect([zones[0]?.tz, zones.at(-1)?.tz]).toEqual(['Pacific/Niue', 'Pacific/Kiritimati']);
    // Turns the offset into a number that sorts correctly: "(GMT+05:30) …" gives "+05:30", then
    // 530, and "(GMT-10:00) …" gives -1000.
    const offsets = zones.map(({ text }) => Number(text.slice(4, 10).replace(':', '')));
    // Sorts a copy, because `sort` works in place and would otherwise make both sides equal. Zones
    // with the same offset may follow in any order.
    expect(offsets).toEqual([...offsets].sort((a, b) => a - b));
  });

  test('offers only zones whose time a browser knows', async () => {
    // `Intl.DateTimeFormat` throws a RangeError for a time zone it doesn't know.
    for (const { tz } of await loadTimeZones())
      expect(() => new Intl.DateTimeFormat('en', { timeZone: tz })).not.toThrow();
  });

  test('has one country for each telephone code, and no code begins with another', async () => {
    // "Bulgaria +359" becomes "+359". A row of another form stays whole.
    const codes = (await loadTelephoneCodes()).map((row) => row.match(/^\S.* (\+\d{1,3})$/)?.[1] ?? row);
    expect(new Set(codes).size).toBe(206);
    // Lists the codes that begin with another one: "+35" beside "+359" would put "+359" here.
    // Without such pairs, the beginning of a number fits at most one code.
    expect(codes.filter((code) => codes.some((other) => other !== code && code.startsWith(other)))).toEqual([]);
  });
});

test.each([
  ['en', 'Asia/Calcutta', '(GMT+05:30) India Standard Time - Kolkata'],
  ['en', 'Europe/Kiev', '(GMT+02:00) Moscow Time - Kyiv'],
  ['en', 'Pacific/Honolulu', '(GMT-10:00) Hawaii-Aleutian Time'],
  ['en', 'Etc/GMT', '(GMT+00:00) Greenwich Mean Time'],
  ['en', 'Asia/Kolkata', 'Asia/Kolkata'],
  ['de', 'Atlantic/Reykjavik', '(GMT+00:00) Mittlere Greenwich-Zeit - Reyk\u00ADja\u00ADvík'],
  ['de', 'Asia/Urumqi', '(GMT+06:00) Ürümqi'],
  ['bg', 'America/Eirunepe', '(GMT-05:00) Амазонско време - Ейрунепе'],
  ['bg', 'Pacific/Kiritimati', '(GMT+14:00) Екваториални острови - Киритимати'],
  ['pl', 'Europe/Warsaw', 'Europe/Warsaw'],
])('%s calls %s "%s"', async (language, id, label) => {
  texts._language = language;
  expect(await timeZoneLabel(id)).toBe(label);
});

// The last row shows the sorting by name: "Zypern" ends the German list, but "Zimbabwe" the
// English one.
test.each([
  ['en', 'Zimbabwe +263', 'Caribbean Netherlands +599'],
  ['de', 'Zypern +357', 'Bonaire, Sint Eustatius und Saba +599'],
  ['bg', 'Япония +81', 'Фолкландски острови (Малвински острови) +500'],
])('countries follow the alphabet of %s', async (language, last, other) => {
  texts._language = language;
  const codes = await loadTelephoneCodes();
  expect(codes.at(-1)).toBe(last);
  expect(codes).toContain(other);
});
