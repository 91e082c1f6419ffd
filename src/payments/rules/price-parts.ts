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
  // Rounded as a whole, or 9.996 would have 100 cents.
  const hundredths = Math.round(Number(amount) * 100);
  const format = currencyFormat.getCurrencyFormatConfig(code);
  return {
    basePrice: Math.trunc(hundredths / 100),
    reminder: format.cents + String(Math.abs(hundredths % 100)).padStart(2, '0'),
    currencySign: format.sign,
    signAfterNumber: format.isSignAfterNumber,
  };
}
