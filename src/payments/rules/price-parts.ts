import { config } from '../../config';
import type { PriceParts } from '../model/payment-message';
import { currencyFormat } from './currency-format';

interface Priced {
  price?: number;
  currency?: string;
  providerPrice?: number;
  providerCurrency?: string;
}

/** Cuts a price up for the screen. Some editions show what the provider takes. */
export function priceParts({ price = 0, currency = 'EUR', providerPrice, providerCurrency }: Priced): PriceParts {
  const isOfProvider = config.featuresConfig.payments?.displayDiscountPrice && providerPrice && providerCurrency;
  const [amount, code] = isOfProvider ? [providerPrice, providerCurrency] : [price, currency];
  const { cents, digits, gap, isSignAfterNumber, sign } = currencyFormat.getCurrencyFormatConfig(code);
  // Rounded as a whole, or 9.996 would have 100 cents.
  const [whole, fraction] = Number(amount).toFixed(digits).split('.');
  return {
    basePrice: Number(whole),
    reminder: fraction ? cents + fraction : '',
    // Codes that stand in for a sign keep their distance.
    currencySign: isSignAfterNumber ? sign : sign + gap,
    signAfterNumber: isSignAfterNumber,
  };
}
