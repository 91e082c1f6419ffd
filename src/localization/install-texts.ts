import { config, type Replacement } from '../config';
import { weekDays } from './dates/format-date';
import { scheduledDatesHelper } from './dates/scheduled-dates';
import { texts } from './texts';
import type { TextTable } from './texts/english';

/** Fills `texts` with the page's texts and with the names of products, languages and weekdays, and sets the formats for
 *  dates. */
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

/** Defines a text that is computed when it is first read, because computing it earlier would delay the first screen. */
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

/** Fills `texts` for a small page, which shows only a few texts and no dates. */
export function installPageTexts(table: TextTable): void {
  Object.assign(texts, table);
}

/** Fills `texts` for the sign-in page. All clinics share these texts, but a clinic's settings can replace words in
 *  them. */
export function installSignInTexts(table: TextTable): void {
  Object.assign(texts, table);
  replaceWords(config.featuresConfig.signInReplacements ?? []);
  decideDateStyle();
}

/** Decides whether dates begin with the month. If the clinic has no setting for this, they do so on devices in an
 *  American time zone. */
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
      // Throws the error in a timer, because here it would stop the page for one invalid entry in a clinic's settings.
      setTimeout(() => {
        throw error;
      });
    }
  }
}

function replaceInTexts({ old, new: replacement, skipLocals }: Replacement): void {
  if (!old || replacement === undefined)
    throw new Error(`A replacement of texts lacks its "old" or its "new": ${old}, ${replacement}`);
  const pattern = new RegExp(old, 'g');
  for (const [key, text] of Object.entries(texts)) {
    if (typeof text !== 'string' || skipLocals?.includes(key)) continue;
    Object.assign(texts, { [key]: text.replace(pattern, replacement) });
  }
}
