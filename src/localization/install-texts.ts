import { config, type Replacement } from '../config';
import { weekDays } from './dates/format-date';
import { scheduledDatesHelper } from './dates/scheduled-dates';
import { texts } from './texts';
import type { TextTable } from './texts/english';

/** Fills the page's texts, with the names of the edition, of the languages and of the week days, and settles how dates
 *  are written. */
export function installTexts(table: TextTable): void {
  Object.assign(texts, table);
  if (config.isWhiteLabel) renameProducts();
  for (const { id, key, text } of config.supportedLanguages) Object.assign(texts, { [key]: text, [id]: text });
  whenRead('_weekDays', () => weekDays('long'));
  whenRead('_weekDaysShort', () => weekDays('short'));
  decideDateStyle();
  const isAmerican = texts._language === 'en' && config.us_culture;
  texts._defaultDateFormat = isAmerican ? 'MM/dd/yyyy' : 'dd/MM/yyyy';
  texts._defaultTimeFormat = isAmerican ? 'h:mm tt' : 'HH:mm';
  scheduledDatesHelper.initializeDateFormats();
}

/** Browsers take long to name their first week day, and no first screen has one. */
function whenRead(key: '_weekDays' | '_weekDaysShort', names: () => string[]): void {
  const settle = (value: string[]) =>
    Object.defineProperty(texts, key, { value, writable: true, enumerable: true, configurable: true })[key];
  Object.defineProperty(texts, key, {
    get: () => settle(names()),
    set: settle,
    enumerable: true,
    configurable: true,
  });
}

/** A small page shows a few texts, and no dates. */
export function installPageTexts(table: TextTable): void {
  Object.assign(texts, table);
}

/** The sign-in page shows its table as it is, in every edition, but for words that one has for this page. */
export function installSignInTexts(table: TextTable): void {
  Object.assign(texts, table);
  replaceWords(config.featuresConfig.signInReplacements ?? []);
  decideDateStyle();
}

/** Month first for an edition that says so, else where the device's clock is an American one. */
function decideDateStyle(): void {
  const { dateFormatStyle } = config.featuresConfig;
  const hoursFromUtc = -new Date().getTimezoneOffset() / 60;
  config.us_culture = dateFormatStyle ? dateFormatStyle === 'us' : hoursFromUtc > -11 && hoursFromUtc <= -4;
}

function renameProducts(): void {
  const { companySiteUrl = '', domainName, supportEmail = '', mdProductName, productName } = config.clientConfig;
  replaceWords([
    { old: 'www.vemora.example', new: companySiteUrl },
    { old: 'app.vemora.example', new: domainName },
    { old: 'support@vemora.example', new: supportEmail },
    { old: 'Vemora MD', new: mdProductName },
    { old: 'Vemora', new: productName },
    ...(config.featuresConfig.localReplacements ?? []),
  ]);
  texts.vemoraNameSuffix = '';
}

function replaceWords(replacements: Replacement[]): void {
  for (const replacement of replacements) {
    try {
      replaceInTexts(replacement);
    } catch (error) {
      // An edition's mistake in one pattern. Thrown when the page has started, it reaches the error hooks.
      setTimeout(() => {
        throw error;
      });
    }
  }
}

function replaceInTexts({ old, new: replacement, skipLocals }: Replacement): void {
  if (old === undefined || replacement === undefined)
    throw new Error(`A replacement of texts lacks its "old" or its "new": ${old}, ${replacement}`);
  const pattern = new RegExp(old, 'g');
  for (const [key, text] of Object.entries(texts)) {
    if (typeof text !== 'string' || skipLocals?.includes(key)) continue;
    Object.assign(texts, { [key]: text.replace(pattern, replacement) });
  }
}
