import { shippedConfiguration } from '../../src/config';
import { Refusal } from '../http/refusal';
import type { Feature } from '.';

interface PriceQuestion {
  currency: string;
  commLanguage: string;
}

/** What a case for the service's own doctors costs. */
export const cases: Feature = (app) => {
  app.post<{ Body: PriceQuestion }>('/api/v1/getCasePrices', ({ body }) => {
    const { commLanguage, currency } = body;
    const { pricing } = shippedConfiguration;
    const prices = (pricing[commLanguage.toUpperCase()] ?? pricing.EN)?.[currency];
    if (!prices) throw new Refusal(400, 'Cases are not paid in this currency.');
    return [prices.regular, prices.urgent].map((hundredths) => ({
      originalAmount: hundredths / 100,
      originalCurrency: currency,
      transaction_id: '',
    }));
  });

  // The code stays good for the case that names it.
  app.get('/api/v1/deletePromoCode', () => ({}));
};
