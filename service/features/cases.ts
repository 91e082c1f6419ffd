import { shippedConfiguration } from '../../src/config';
import { Refusal } from '../http/refusal';
import type { Feature } from '.';

interface PriceQuestion {
  currency: string;
  commLanguage: string;
}

/** Routes for the prices and promo codes of cases. A case is a question that the service's own doctors answer. */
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

  // This local service doesn't store promo codes for a patient, so there is nothing to delete.
  app.get('/api/v1/deletePromoCode', () => ({}));
};
