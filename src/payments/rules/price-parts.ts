import { config } from '../../config';
import type { PriceParts } from '../model/payment-message';
import { currencyFormat } from './currency-format';

interface Priced {
  price?: number;
  currency?: string;
  providerPrice?: number;
  providerCurrency?: string;
}

/** Splits a price into parts for the screen. Some clinics' editions show the price that the payment provider
 *  charges. */
export function priceParts({ price = 0, currency = 'EUR', providerPrice, providerCurrency }: Priced): PriceParts {
  const isOfProvider = config.featuresConfig.payments?.displayDiscountPrice && providerPrice && providerCurrency;
  const [amount, code] = isOfProvider ? [providerPrice, providerCurrency] : [price, currency];
  const { cents, digits, gap, isSignAfterNumber, sign } = currencyFormat.getCurrencyFormatConfig(code);
  // The whole amount is rounded first. Otherwise, 9.996 would have 100 cents.
  const [whole, fraction] = Number(amount).toFixed(digits).split('.');
  return {
    basePrice: Number(whole),
    reminder: fraction ? cents + fraction : '',
    // `gap` is the space between the sign and the number, as in "CHF 20". It is empty if there is no space, as in
    // "$20".
    currencySign: isSignAfterNumber ? sign : sign + gap,
    signAfterNumber: isSignAfterNumber,
  };
}
