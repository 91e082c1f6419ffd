interface CurrencyFormat {
  sign: string;
  isSignAfterNumber: boolean;
  /** between the number and the sign */
  gap: string;
  /** the currency's decimal separator */
  cents: string;
  /** how many decimals it has */
  digits: number;
}

/** Where a currency is at home. Its sign is written as people there do; all others as in the United States. */
const HOMES: Record<string, string> = { BGN: 'bg', EUR: 'de', PLN: 'pl' };

const DEFAULT_CURRENCIES: Record<string, string> = { bg: 'BGN', de: 'EUR', es: 'EUR' };

/** Making a formatter costs more than a whole list of prices. */
const formats = new Map<string, CurrencyFormat>();
const numbers = new Map<string, Intl.NumberFormat>();

function numberFormat(language: string, digits: number): Intl.NumberFormat {
  const key = `${language} ${digits}`;
  const known =
    numbers.get(key) ??
    new Intl.NumberFormat(language, { minimumFractionDigits: digits, maximumFractionDigits: digits });
  numbers.set(key, known);
  return known;
}

function readFormat(currency: string): CurrencyFormat {
  const home = new Intl.NumberFormat(HOMES[currency] ?? 'en-US', { style: 'currency', currency });
  const parts = home.formatToParts(1);
  const textOf = (type: string) => parts.find((part) => part.type === type)?.value;
  return {
    sign: textOf('currency') ?? currency,
    isSignAfterNumber: parts.at(-1)?.type === 'currency',
    gap: textOf('literal') ?? '',
    cents: textOf('decimal') ?? '.',
    digits: home.resolvedOptions().maximumFractionDigits ?? 2,
  };
}

/** How amounts of money are written. Amounts are in major units, as numbers or as their text. */
export const currencyFormat = {
  /** The number follows the language, the sign and its place the currency. `clearZeros` leaves out cents that are 00. */
  formatPrice(
    value: number | string,
    currency: string,
    language: string,
    { clearZeros = false }: { clearZeros?: boolean } = {},
  ): string {
    const { sign, isSignAfterNumber, gap, digits } = currencyFormat.getCurrencyFormatConfig(currency);
    const isWhole = Number.isInteger(Number(Number(value).toFixed(digits)));
    const number = numberFormat(language, clearZeros && isWhole ? 0 : digits).format(Number(value));
    return isSignAfterNumber ? number + gap + sign : sign + gap + number;
  },

  getCurrencyFormatConfig(code: string): CurrencyFormat {
    // Card subscriptions write their currencies in lower case.
    const currency = code.toUpperCase();
    const format = formats.get(currency) ?? readFormat(currency);
    formats.set(currency, format);
    return format;
  },

  getCurrencySign: (currency: string): string => currencyFormat.getCurrencyFormatConfig(currency).sign,
  isSignAfterNumber: (currency: string): boolean => currencyFormat.getCurrencyFormatConfig(currency).isSignAfterNumber,
  getDefaultCurrency: (language: string): string => DEFAULT_CURRENCIES[language] ?? 'USD',
};
