/*
 * Checks how a typed telephone number is split into the country's code and the number without it,
 * first for single ways of writing and then for example numbers of many countries.
 */
import { getCountryCallingCode, getExampleNumber } from 'libphonenumber-js/max';
import examples from 'libphonenumber-js/mobile/examples';
import { expect, test } from 'vitest';
import { loadTelephoneCodes } from '../../localization';
import { codeOf } from './telephone-code';
import { readTelephoneNumber } from './telephone-number';

// A code in the typed text wins over the chosen country, as in the first row. Whether a leading
// zero goes depends on the country: "+39" keeps the 0 of "06", while "+36" loses the whole "06".
test.each([
  ['+44 7400 123456', '+359', '+44 7400123456'],
  ['00359 88 123 4567', '+359', '+359 881234567'],
  ['+49 (0) 151 23456789', '+49', '+49 15123456789'],
  ['01 23 45 67 89', '+225', '+225 0123456789'],
  ['06 1234 5678', '+39', '+39 0612345678'],
  ['8 (912) 345-67-89', '+7', '+7 9123456789'],
  ['06 20 123 4567', '+36', '+36 201234567'],
  ['011 15-2345-6789', '+54', '+54 91123456789'],
  ['(201) 555-0123 ext. 12', '+1', '+1 2015550123'],
  ['\u202a٠٨٨ ١٢٣–٤٥٦٧\u202c', '+359', '+359 881234567'],
  ['088 123', '', ' 88123'],
  ['', '+359', '+359 '],
])('"%s" behind "%s" is %s', (typed, country, expected) => {
  const { code, number } = readTelephoneNumber(typed, country);
  // The space is always there, so " 88123" means an empty code and "+359 " an empty number.
  expect(`${code} ${number}`).toBe(expected);
});

/** Tests an example number of each country that can be chosen, as people write it at home and for calls from abroad. */
test('a mobile number of each country is read as it is', async () => {
  const codes = new Set((await loadTelephoneCodes()).map(codeOf));
  const countries = (Object.keys(examples) as (keyof typeof examples)[]).filter((country) =>
    codes.has(`+${getCountryCallingCode(country)}`),
  );
  // Collects the countries that fail, so that the last check names all of them at once.
  const wrong = countries.filter((country) => {
    const { countryCallingCode, nationalNumber, ...example } = getExampleNumber(country, examples)!;
    void example;
    const phone = getExampleNumber(country, examples)!;
    return ['NATIONAL', 'INTERNATIONAL'].some((format) => {
      const read = readTelephoneNumber(phone.format(format as 'NATIONAL'), `+${countryCallingCode}`);
      return read.number !== nationalNumber || read.code !== `+${countryCallingCode}`;
    });
  });
  // Without this check, the test would also pass if the filter above left no country to try.
  expect(countries.length).toBeGreaterThan(200);
  expect(wrong).toEqual([]);
});
