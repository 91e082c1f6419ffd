/*
 * Runs `installTexts` with the home page's tables and checks what it leaves in `texts` and
 * `config`. Both are shared objects that are changed in place, so each test calls `install` before
 * it reads them. `install` first resets the configuration, then applies the test's settings, then
 * fills the texts. The device's time zone is simulated, because it decides the order of day and
 * month when a clinic has set no style.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { config, type Replacement, shippedConfiguration } from '../config';
import { installTexts } from './install-texts';
import { texts } from './texts';
import { homeTable } from './texts/tables';

/**
 * Read whenever the simulated `getTimezoneOffset` is called, so a test can still change it before
 * `install`. Negative values are west of UTC.
 */
let hoursFromUtc: number;

beforeEach(() => {
  hoursFromUtc = 2;
  // The real method counts minutes from local time to UTC, hence the minus: 2 hours ahead of UTC
  // gives -120, which `decideDateStyle` turns back into 2.
  vi.spyOn(Date.prototype, 'getTimezoneOffset').mockImplementation(() => -hoursFromUtc * 60);
});
afterEach(() => vi.restoreAllMocks());

/**
 * `settings` change single entries of the features, while `page` replaces whole entries of the
 * configuration.
 */
function install(
  language: string,
  settings: Partial<typeof config.featuresConfig> = {},
  page: Partial<typeof config> = {},
) {
  // Merged into a new object, so the shipped settings stay unchanged for the next test.
  const featuresConfig = { ...shippedConfiguration.featuresConfig, ...settings };
  // Later arguments win, so `page` comes last. A key that none of them contains keeps its value
  // from an earlier test.
  Object.assign(config, shippedConfiguration, { featuresConfig }, page);
  installTexts(homeTable(language));
}

test('languages with a page are called by their own names', () => {
  install('de');
  // The names from `supportedLanguages` are written after the table, under both `id` and `key`, so
  // `bg` and `bulgarian` are equal. `es` keeps the word from the German table.
  expect([texts.bg, texts.bulgarian, texts.en, texts.es]).toEqual(['Български', 'Български', 'English', 'Spanisch']);
});

test('week days are those of the language, Sunday first', () => {
  install('bg');
  // The first read computes the names and replaces the getter by a plain array. Index 0 is Sunday,
  // index 6 Saturday.
  expect([texts._weekDays[0], texts._weekDaysShort[6]]).toEqual(['неделя', 'сб']);
});

// Without a style, the month comes first above -11 and up to -4 hours, so -4 and -10 qualify, but
// -3.5 and -11 don't. A style overrides the zone, as "uk" does at -5. In the last row `us_culture`
// is true, yet the formats begin with the day, because the American ones also need English texts.
test.each<[string, string, number, boolean, string, string]>([
  ['en', '', -4, true, 'MM/dd/yyyy', 'h:mm tt'],
  ['en', '', -10, true, 'MM/dd/yyyy', 'h:mm tt'],
  ['en', '', -3.5, false, 'dd/MM/yyyy', 'HH:mm'],
  ['en', '', -11, false, 'dd/MM/yyyy', 'HH:mm'],
  ['en', 'uk', -5, false, 'dd/MM/yyyy', 'HH:mm'],
  ['en', 'iso', -5, false, 'dd/MM/yyyy', 'HH:mm'],
  ['en', 'us', 2, true, 'MM/dd/yyyy', 'h:mm tt'],
  ['de', 'us', 2, true, 'dd/MM/yyyy', 'HH:mm'],
])('dates in %s, style "%s", at %i hours from UTC', (language, dateFormatStyle, hours, monthFirst, date, time) => {
  // Must come before `install`, which reads the time zone while it decides the style.
  hoursFromUtc = hours;
  install(language, { dateFormatStyle });
  expect([config.us_culture, texts._defaultDateFormat, texts._defaultTimeFormat]).toEqual([monthFirst, date, time]);
});

describe('an edition with a name of its own', () => {
  const clientConfig = {
    ...shippedConfiguration.clientConfig,
    companySiteUrl: 'clinic.example',
    domainName: 'app.clinic.example',
    supportEmail: 'help@clinic.example',
    mdProductName: 'Clinic Pro',
    productName: 'Clinic',
  };
  // Without `isWhiteLabel`, neither the product names nor `localReplacements` would be applied.
  const edition = { isWhiteLabel: true, clientConfig };

  test('puts its names and addresses into the texts, but not into nested tables', () => {
    install('en', {}, edition);
    // "Vemora MD" is replaced before "Vemora". In the opposite order, this text would contain
    // "Clinic MD".
    expect(texts.smsUnreadMessages).toContain('Clinic Pro');
    expect(texts.clientPrivateKeyError).toMatch(/contact Clinic by email help@clinic.example$/);
    expect(texts.prescriptionNote).toMatch(/clinic\.example$/);
    // Only strings at the top level are replaced. This text is inside an object, so it keeps the
    // old name.
    expect(texts.blockReasonDescription.paymentRejected).toMatch(/^Vemora: /);
    expect(Object.values(texts).filter((text) => typeof text === 'string' && text.includes('Vemora'))).toEqual([]);
  });

  test('rewords texts after that, except those it leaves alone', () => {
    // `old` is a regular expression, and `$1` puts the captured word back: "contact Clinic"
    // becomes "contact us". It must look for "Clinic", because the product has already been
    // renamed by then.
    const localReplacements = [{ old: '(contact) Clinic', new: '$1 us', skipLocals: ['generalError'] }];
    install('en', { localReplacements }, edition);
    expect(texts.clientGeneralError).toMatch(/or contact us\.$/);
    expect(texts.generalError).toMatch(/or contact Clinic\.$/);
  });

  test('learns of a broken pattern, and the others still work', () => {
    // `replaceWords` throws its errors in timers. Simulated timers hold them back until the test
    // runs them, so this must come before `install`.
    vi.useFakeTimers();
    // "(" is no valid pattern, and the next two entries lack `new` or `old`. Each entry is tried
    // on its own, so the fourth still takes effect.
    install(
      'en',
      {
        localReplacements: [
          { old: '(', new: '' },
          { old: 'Clinic' } as Replacement,
          { new: 'x' } as Replacement,
          { old: 'Clinic', new: 'Praxis' },
        ],
      },
      edition,
    );
    expect(texts.vemora).toBe('Praxis');
    // Timers run in the order in which they were set, so the error of "(" comes first.
    expect(() => vi.runAllTimers()).toThrow(/regular expression/);
    vi.useRealTimers();
  });
});
