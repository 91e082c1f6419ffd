// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest';
import { completeConfiguration } from '../config';
import { texts } from '../localization';
import { fakeServices } from '../shell/fake-services';
import { PriceService } from './price-service';

// Has to come before the tests, because case prices are read from `config.pricing`.
completeConfiguration();
const priceService = new PriceService(fakeServices({}));
/** Replaces all kinds of spaces by ordinary ones, because languages use different non-breaking spaces. */
const plain = (text: string) => text.replace(/\s/g, ' ');

beforeEach(() => {
  // The language is shared state that the first test changes.
  texts._language = 'en';
});

// Zeros go only if both decimals are zero after rounding: 9.996 becomes 10.00 and reads £10, but
// 1234.5 keeps its .50.
test.each([
  ['bg', 30, 'BGN', '30 лв.'],
  ['en', 1234.5, 'EUR', '€1,234.50'],
  ['de', 1234.5, 'EUR', '1.234,50 €'],
  ['de', '19.9', 'USD', '19,90 $'],
  ['pl', 12, 'PLN', '12 zł'],
  ['en', 9.996, 'GBP', '£10'],
  ['en', 0, 'eur', '€0'],
  ['en', 500, 'JPY', '¥500'],
])('in "%s" %s %s reads "%s"', (language, value, currency, expected) => {
  texts._language = language;
  expect(plain(priceService.formatPrice(value, currency))).toBe(expected);
});

// The page's language selects the price, while `texts._language`, still English, selects the
// format. That is why the Bulgarian price also has its sign in front.
test.each([
  ['bg', 'EUR', '€16', '€23'],
  ['en', 'EUR', '€21', '€31'],
  ['es', 'EUR', '€21', '€31'],
])('a case from the "%s" pages costs in %s %s, urgent %s', (language, currency, regular, urgent) => {
  const prices = [
    priceService.getRegularPrice(3, currency, language),
    priceService.getUrgentPrice('cardio', currency, language),
  ];
  expect(prices.map(plain)).toEqual([regular, urgent]);
});

// 45 less 10 % is 40.50 and stays, 27.00 loses its zeros, and 100 % gives the number 0 instead of
// text.
test.each([
  [30, 45, 0, '30', '45'],
  [30, 45, 10, '27', '40.50'],
  [10, 10, 33, '6.70', '6.70'],
  [30, 45, 100, 0, 0],
])('prices of %i and %i less %i %% are %s and %s', (regular, urgent, discount, lessRegular, lessUrgent) => {
  const promo = { code: 'SPRING', discount };
  expect(priceService.calculatePromoPrices(regular, urgent, promo)).toEqual({
    regular: lessRegular,
    urgent: lessUrgent,
  });
});
