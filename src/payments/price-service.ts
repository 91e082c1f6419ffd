import { config } from '../config';
import type { SpecialtyCode } from '../doctors';
import { texts } from '../localization';
import type { Services } from '../shell/services';
import { currencyFormat } from './rules/currency-format';

declare module '../shell/services' {
  interface Services {
    priceService: PriceService;
  }
}

/** Response of the service for a promo code. */
export interface PromoCode {
  /** Missing if the code isn't accepted. */
  code?: string;
  /** Discount in whole percent; 100 makes the case free. */
  discount: number;
}

type Amount = number | string;

/** Formats prices, and knows what a case for the service's own doctors costs. */
export class PriceService {
  constructor(private readonly services: Pick<Services, 'requests'>) {}

  /** Formats a price. `value` is in major units, such as euros. */
  formatPrice(value: Amount, currency: string): string {
    return currencyFormat.formatPrice(value, currency, texts._language, { clearZeros: true });
  }

  getCurrencySign(currency: string): string {
    return currencyFormat.getCurrencySign(currency);
  }

  getDefaultCurrency(language: string): string {
    return currencyFormat.getDefaultCurrency(language);
  }

  getCaseCurrencies(): { value: string; text: string }[] {
    return ['BGN', 'EUR', 'USD'].map((code) => ({ value: code, text: code }));
  }

  /** The specialty is ignored, because the price is the same for all specialties. */
  getRegularPrice(_specialty: SpecialtyCode | undefined, currency: string, language: string): string {
    return this.#casePrice('regular', currency, language);
  }

  getUrgentPrice(_specialty: SpecialtyCode | undefined, currency: string, language: string): string {
    return this.#casePrice('urgent', currency, language);
  }

  calculatePromoPrices(regular: number, urgent: number, { discount }: PromoCode): { regular: Amount; urgent: Amount } {
    if (discount === 100) return { regular: 0, urgent: 0 };
    const reduced = (price: number) => (price - (discount / 100) * price).toFixed(2).replace('.00', '');
    return { regular: reduced(regular), urgent: reduced(urgent) };
  }

  validatePromoCode(code: string): Promise<PromoCode> {
    return this.services.requests.postJSON('validatePromoCode', { code });
  }

  #casePrice(kind: 'regular' | 'urgent', currency: string, language: string): string {
    // Languages without their own prices use the prices for English (`EN`).
    const prices = config.pricing[language.toUpperCase()] ?? config.pricing.EN;
    const price = prices?.[currency];
    return price ? this.formatPrice(price[kind] / 100, currency) : '';
  }
}
