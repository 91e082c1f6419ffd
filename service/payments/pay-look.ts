/*
 * Builds the pieces of HTML for a payment page: styles, the description and amount of an order,
 * and a button for each possible answer. `cardForm` joins them but contains no `form` element, so
 * the buttons submit only if the caller puts them into one. The pressed button sends its `value`
 * as `answer`, and `answerOf` turns such a value back into a `PaymentAnswer`.
 */
import type { PaymentOrder } from '../../src/payments';
import { inLanguage, type Text, text } from '../demo/texts';
import { escaped } from '../site/document';
import type { PaymentAnswer } from './orders';

/** Styles that payment pages need in addition to the general ones. */
export const PAY_LOOK = `<style>
  .amount { font-size: 2rem; font-weight: 700; margin: 0 0 1.5rem }
  label { display: block; margin: 0 0 1rem }
  input { display: block; box-sizing: border-box; width: 100%; min-height: 3rem; margin-top: .35rem; padding: 0 .9rem; border: 1px solid #7c7c82; border-radius: 12px; font: inherit }
  button { display: block; width: 100%; min-height: 3rem; margin: 0 0 .75rem; border: 1px solid #0000; border-radius: 12px; background: var(--soft); color: inherit; font: inherit; font-weight: 600; cursor: pointer }
  button[value=success] { background: #0a6bda; color: #fff }
</style>`;

/**
 * Both the buttons and `answerOf` use this list, so an answer added here is offered and accepted
 * alike. The buttons appear in this order.
 */
const answers: [PaymentAnswer, Text][] = [
  ['success', text('Pay', 'Bezahlen', 'Плащам')],
  ['fail', text('Refuse the card', 'Karte ablehnen', 'Отказ на картата')],
  ['cancel', text('Cancel', 'Abbrechen', 'Отказ')],
];

/**
 * Anything that isn't in the list, such as a missing field, counts as `cancel`, so unexpected
 * input doesn't complete a payment.
 */
export const answerOf = (value: unknown): PaymentAnswer =>
  answers.find(([answer]) => answer === value)?.[0] ?? 'cancel';

/** Buttons with which a tester chooses how the provider answers. */
export const answerButtons = (language: string): string =>
  answers
    .map(([value, label]) => `<button name="answer" value="${value}">${escaped(inLanguage(label, language))}</button>`)
    .join('\n');

/**
 * Without a currency, `Intl.NumberFormat` would throw, so the result is then empty. A price of 0
 * is still shown. Prices are in whole units: 20 with `EUR` gives "€20.00" in English.
 */
export const amountOf = ({ currency, price }: PaymentOrder, language: string): string =>
  price === undefined || !currency
    ? ''
    : new Intl.NumberFormat(language, { style: 'currency', currency: currency.toUpperCase() }).format(price);

/** Shows what is paid for, and the amount. */
export const orderLines = (order: PaymentOrder, language: string): string => `<p>${escaped(order.description ?? '')}</p>
<p class="amount">${escaped(amountOf(order, language))}</p>`;

const cardNumber = text('Card number', 'Kartennummer', 'Номер на картата');

/** Form of the card gateway. */
export const cardForm = (order: PaymentOrder, language: string): string => `${PAY_LOOK}${orderLines(order, language)}
<label>${escaped(inLanguage(cardNumber, language))} <input inputmode="numeric" autocomplete="off" value="4200 0000 0000 0000"></label>
${answerButtons(language)}`;
