/*
 * Checks how the doctor's country and the offered methods decide the card provider, and in which
 * order all methods are listed.
 */
import { expect, test } from 'vitest';
import { GetCardProvider, getAllowedProviders } from './allowed-providers';

// A missing list means the default providers, but an empty one means no cards. With ['borica',
// 'unknown'] in "de", one known id remains, so "borica" is returned before the country matters.
test.each<[string[] | undefined, string, string]>([
  [undefined, 'bg', 'borica'],
  [undefined, 'de', 'stripe'],
  [['stripe'], 'bg', 'stripe'],
  [['borica', 'stripe'], 'de', 'stripe'],
  [['borica', 'unknown'], 'de', 'borica'],
  [['hyperpay', 'stripe'], 'bg', 'hyperpay'],
  [['unknown'], 'bg', ''],
  [[], 'bg', ''],
])('cards of %j for a doctor in "%s" go to "%s"', (cardPaymentProviders, location, provider) => {
  expect(GetCardProvider(location, { cardPaymentProviders })).toBe(provider);
});

test.each([
  ['bg', ['borica', 'paypal', 'epay']],
  ['de', ['stripe', 'paypal']],
])('ePay is offered for doctors of its own country only: %s', (location, names) => {
  expect(getAllowedProviders(location, { paymentProviders: ['epay', 'paypal'] }).names).toEqual(names);
});

test('without any provider nothing is offered', () => {
  const none = getAllowedProviders('de', { cardPaymentProviders: [] });
  expect(none).toMatchObject({ names: [], multipleProviders: false, isOtherCardProvider: false });
});
