import { numberFormat, texts } from '../../localization';

interface CurrencyFormat {
  sign: string;
  isSignAfterNumber: boolean;
  /** Text between the number and the sign. */
  gap: string;
  /** Decimal separator. */
  cents: string;
  /** Number of decimals that the currency has. */
  digits: number;
}

/** Languages for which the euro is the default currency of cases. */
const EURO_LANGUAGES = ['bg', 'de', 'en', 'es'];

const formatterOf = (currency: string, language: string, digits?: number): Intl.NumberFormat =>
  numberFormat(language, {
    style: 'currency',
    currency,
    currencyDisplay: 'narrowSymbol',
    minimumFractionDigits: digits,
    maximumFractionDigits: digits,
  });

/** Formats amounts of money as is usual in the given language. Amounts are in major units, as numbers or as texts. */
export const currencyFormat = {
  /** `clearZeros` leaves out the decimals if all of them are 0. */
  formatPrice(
    value: number | string,
    currency: string,
    language: string,
    { clearZeros = false }: { clearZeros?: boolean } = {},
  ): string {
    const { digits } = currencyFormat.getCurrencyFormatConfig(currency, language);
    const isWhole = Number.isInteger(Number(Number(value).toFixed(digits)));
    return formatterOf(currency, language, clearZeros && isWhole ? 0 : digits).format(Number(value));
  },

  getCurrencyFormatConfig(currency: string, language = texts._language): CurrencyFormat {
    const formatter = formatterOf(currency, language);
    const parts = formatter.formatToParts(1);
    const textOf = (type: string) => parts.find((part) => part.type === type)?.value;
    return {
      sign: textOf('currency') ?? currency,
      isSignAfterNumber: parts.at(-1)?.type === 'currency',
      gap: textOf('literal') ?? '',
      cents: textOf('decimal') ?? '.',
      digits: formatter.resolvedOptions().maximumFractionDigits ?? 2,
    };
  },

  getCurrencySign: (currency: string): string => currencyFormat.getCurrencyFormatConfig(currency).sign,
  isSignAfterNumber: (currency: string): boolean => currencyFormat.getCurrencyFormatConfig(currency).isSignAfterNumber,
  getDefaultCurrency: (language: string): string => (EURO_LANGUAGES.includes(language) ? 'EUR' : 'USD'),
};
