// Writes the time zones and telephone codes of src/localization/lists:
//   cd build/locale-data && npm install --no-package-lock && npm run generate
// Don't update this folder's packages: time zones would get other names than in the service's mails to patients.
import { readFileSync, writeFileSync } from 'node:fs';

const LANGUAGES = ['bg', 'de', 'en'];

const text = (path) => readFileSync(new URL(path, import.meta.url), 'utf8');
const locale = (name, language, file) =>
  JSON.parse(text(`node_modules/cldr-${name}/main/${language}/${file}.json`)).main[language];
/**
 * Trimming drops the final line break, which would otherwise become an empty row.
 */
const lines = (path) => text(path).trim().split('\n');

/**
 * Each row must already be JSON text, because the rows are only joined, one to a line.
 */
function write(name, language, rows) {
  const list = rows.map((row) => `  ${row}`).join(',\n');
  writeFileSync(new URL(`../../src/localization/lists/${name}.${language}.json`, import.meta.url), `[\n${list}\n]\n`);
}

const { metazoneInfo } = JSON.parse(text('node_modules/cldr-core/supplemental/metaZones.json')).supplemental.metaZones;

// Older names, under which the locale data contains these time zones.
const FILED_AS = {
  'America/Indiana/Indianapolis': 'America/Indianapolis',
  'America/Kentucky/Louisville': 'America/Louisville',
  'America/Argentina/Buenos_Aires': 'America/Buenos_Aires',
  'America/Argentina/Catamarca': 'America/Catamarca',
  'America/Argentina/Cordoba': 'America/Cordoba',
  'America/Argentina/Jujuy': 'America/Jujuy',
  'America/Argentina/Mendoza': 'America/Mendoza',
  'Atlantic/Faroe': 'Atlantic/Faeroe',
  'Asia/Ho_Chi_Minh': 'Asia/Saigon',
  'Pacific/Chuuk': 'Pacific/Truk',
  'Pacific/Pohnpei': 'Pacific/Ponape',
};

/**
 * Zones whose label is the name of the time alone, by language. They are compared with the names
 * in `time-zones.txt`, not with the older ones from `FILED_AS`.
 */
const WITHOUT_CITY = { en: ['Pacific/Honolulu', 'Pacific/Enderbury'] };

/**
 * Goes down one level for each part of the name: `America/Buenos_Aires` leads to
 * `tree.America.Buenos_Aires`. A missing branch gives undefined instead of an error.
 */
const inside = (tree, id) => id.split('/').reduce((branch, part) => branch?.[part], tree);

function timeZoneRows(language) {
  const names = locale('dates-full', language, 'timeZoneNames').dates.timeZoneNames;

  const nameOfTime = (id) => {
    if (id === 'Etc/UTC') return names.zone.Etc.UTC.long.standard;
    if (id === 'Etc/GMT') return names.metazone.GMT.long.standard;
    // The first entry whose metazone has a long name in this language decides. The generic name is
    // preferred because it fits summer and winter time alike. If there is none at all, the label
    // consists of the city alone.
    for (const { usesMetazone } of inside(metazoneInfo.timezone, id) ?? []) {
      const long = names.metazone[usesMetazone._mzone]?.long;
      if (long) return long.generic ?? long.standard;
    }
  };
  // If the locale data names no city, the last part of the zone's name serves instead:
  // `America/New_York` would give `New York`.
  const city = (id) => inside(names.zone, id)?.exemplarCity ?? id.split('/').at(-1).replaceAll('_', ' ');

  const { compare } = new Intl.Collator(language);
  // Each line holds an offset and then its zones. They are sorted only within their line, so the
  // offsets keep the order of the file.
  return lines('time-zones.txt').flatMap((line) => {
    const [offset, ...ids] = line.split(' ');
    return ids
      .map((tz) => {
        // The older name serves only to look up texts, and the list still gets `tz`:
        // `Asia/Ho_Chi_Minh` is written with the names filed under `Asia/Saigon`.
        const filedAs = FILED_AS[tz] ?? tz;
        const hasCity = !tz.startsWith('Etc/') && !WITHOUT_CITY[language]?.includes(tz);
        const label = [nameOfTime(filedAs), hasCity && city(filedAs)].filter(Boolean).join(' - ');
        return { tz, text: `(GMT${offset}) ${label}` };
      })
      .sort((a, b) => compare(a.text, b.text));
  });
}

// Names that the service uses instead of those in the locale data, by language and country.
const OWN_NAMES = { de: { BQ: 'Bonaire, Sint Eustatius und Saba' } };

function telephoneCodeRows(language) {
  const { territories } = locale('localenames-full', language, 'territories').localeDisplayNames;
  const { compare } = new Intl.Collator(language);
  // Names are replaced before sorting, so `BQ` gets its place in the German list by the service's
  // own name for it.
  return lines('telephone-codes.txt')
    .map((line) => line.split(' '))
    .map(([territory, code]) => [OWN_NAMES[language]?.[territory] ?? territories[territory], code])
    .sort(([a], [b]) => compare(a, b))
    .map(([name, code]) => `${name} +${code}`);
}

for (const language of LANGUAGES) {
  const zones = timeZoneRows(language).map(
    ({ tz, text }) => `{ "tz": ${JSON.stringify(tz)}, "text": ${JSON.stringify(text)} }`,
  );
  write('time-zones', language, zones);
  write(
    'telephone-codes',
    language,
    telephoneCodeRows(language).map((row) => JSON.stringify(row)),
  );
}
