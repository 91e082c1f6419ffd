import type { PaymentOrder } from '../../src/payments';
import { inLanguage, text } from '../demo/texts';
import { escaped, scriptValue, smallPage } from '../site/document';
import type { PaymentAnswer } from './orders';
import { answerButtons, orderLines, PAY_LOOK } from './pay-look';

const words = {
  success: text('Payment successful', 'Zahlung erfolgreich', 'Плащането е успешно'),
  fail: text('Payment failed', 'Zahlung fehlgeschlagen', 'Плащането не е успешно'),
  cancel: text('Payment canceled', 'Zahlung abgebrochen', 'Плащането е прекъснато'),
  wait: text('Processing your payment', 'Ihre Zahlung wird verarbeitet', 'Плащането се обработва'),
  back: text(
    'You can close this window.',
    'Sie können dieses Fenster schließen.',
    'Можете да затворите този прозорец.',
  ),
  again: text(
    'Nothing was charged. You can close this window and try again.',
    'Es wurde nichts abgebucht. Sie können dieses Fenster schließen und es noch einmal versuchen.',
    'Сумата не е удържана. Можете да затворите този прозорец и да опитате отново.',
  ),
};

const marks: Record<PaymentAnswer | 'wait', string> = {
  success: '<circle cx="32" cy="32" r="30" fill="#117243"/><path d="m18 33 10 10 18-20"/>',
  fail: '<circle cx="32" cy="32" r="30" fill="#c8281c"/><path d="m22 22 20 20M42 22 22 42"/>',
  cancel: '<circle cx="32" cy="32" r="30" fill="#66666b"/><path d="M20 32h24"/>',
  wait: '<circle cx="32" cy="32" r="28" stroke="#0a6bda" stroke-dasharray="120 60"/>',
};

const mark = (state: keyof typeof marks) =>
  `<svg viewBox="0 0 64 64" width="64" fill="none" stroke="#fff" stroke-width="5" stroke-linecap="round" aria-hidden="true">${marks[state]}</svg>`;

/** How a payment went, what it was for, and what to do now. */
const outcome = (state: keyof typeof marks, language: string, order: PaymentOrder = {}): string =>
  `${PAY_LOOK}${mark(state)}${orderLines(order, language)}<p>${escaped(
    inLanguage(state === 'fail' || state === 'cancel' ? words.again : words.back, language),
  )}</p>`;

interface OrderPage {
  language: string;
  /** missing: somebody else's */
  order?: PaymentOrder;
  /** missing: the provider hasn't said yet */
  answer?: PaymentAnswer;
  /** The order isn't paid yet: the page asks until it is, and then goes on. */
  redirectUrl?: string;
}

/** Tells the application that something has happened. It reads again, and closes this window. */
export function orderPage({ answer, language, order, redirectUrl = '' }: OrderPage): string {
  const state = answer ?? 'wait';
  const script = `
  var waitProcessing = ${scriptValue(!answer)};
  var redirectUrl = ${scriptValue(redirectUrl)};
  if (!waitProcessing && window.opener && window.opener.onPaymentReady) window.opener.onPaymentReady(${scriptValue(answer === 'success' ? answer : '')});
  if (redirectUrl) {
    // The order is the first value of the address.
    var orderId = new URLSearchParams(location.search).values().next().value || '';
    var ask = function () {
      fetch('/check-order?orderId=' + encodeURIComponent(orderId))
        .then(function (reply) { return reply.text(); })
        .catch(function () { return ''; })
        .then(function (state) {
          if (state === 'success') location.replace(redirectUrl);
          else setTimeout(ask, 500);
        });
    };
    setTimeout(ask, 500);
  }`;
  const body = `${outcome(state, language, order)}<script>${script}</script>`;
  return smallPage({ language, title: inLanguage(words[state], language), body });
}

export interface CardResult {
  response: string;
  orderId: string;
  price: string;
  currency: string;
  errorKey: string;
}

/** Hands the bank's answer to the application. Inside a frame, or without an application, it goes on to a page of the site. */
export function cardPage(language: string, { currency, errorKey, orderId, price, response }: CardResult): string {
  const script = `
  var response = ${scriptValue(response)};
  var result = ${scriptValue({ orderId, price, currency, provider: 'borica', errorKey })};
  var app = window.opener;
  if (app && app.$ms) {
    app.$ms.getModuleByName('messages').onPaymentRedirect(response, 'borica', result);
    // An application that was loaded anew meanwhile doesn't know this window.
    window.close();
  } else {
    var pages = { success: 'payment-success', fail: 'payment-fail?errorKey=' + encodeURIComponent(result.errorKey), cancel: 'payment-cancel' };
    if (Object.prototype.hasOwnProperty.call(pages, response)) window.parent.location.href = pages[response];
  }`;
  return smallPage({
    language,
    title: inLanguage(words.wait, language),
    body: `${mark('wait')}<script>${script}</script>`,
  });
}

/** Where the card result page leads without an application. */
export const endPage = (language: string, answer: PaymentAnswer, order?: PaymentOrder): string =>
  smallPage({ language, title: inLanguage(words[answer], language), body: outcome(answer, language, order) });

/** Goes to the bank at once, except inside the phone's web view, which does it itself. */
export const forwardPage = (language: string, address: string): string =>
  smallPage({
    language,
    title: inLanguage(words.wait, language),
    body: `${mark('wait')}<script>
  if (!(window.webkit && window.webkit.messageHandlers)) location.href = ${scriptValue(address)};
</script>`,
  });

const frameWords = {
  cancel: text('Cancel', 'Abbrechen', 'Откажи'),
  title: text('Payment', 'Zahlung', 'Плащане'),
};

/** A provider's page inside one of the site. */
export const framePage = (language: string, address: string): string => `<!doctype html>
<html lang="${escaped(language)}">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>${escaped(inLanguage(frameWords.title, language))}</title>
<style>
  body { display: flex; flex-direction: column; height: 100vh; margin: 0; font: 1.0625rem/1.5 -apple-system, system-ui, sans-serif }
  header { display: flex; align-items: center; gap: 1rem; padding: .75rem 1rem; border-bottom: 1px solid #c6c6c8 }
  h1 { flex: 1; margin: 0; font-size: 1.0625rem; text-align: center }
  a { color: #0a6bda }
  iframe { flex: 1; border: 0 }
</style>
<header><a href="/api/v1/payment-cancel">${escaped(inLanguage(frameWords.cancel, language))}</a><h1>${escaped(inLanguage(frameWords.title, language))}</h1></header>
<iframe src="${escaped(address)}" title="${escaped(inLanguage(frameWords.title, language))}"></iframe>
</html>
`;

const cardNumber = text('Card number', 'Kartennummer', 'Номер на картата');

/** Stands in for the card gateway's own form. The address of the form carries the checkout. */
export const widgetPage = (language: string, checkoutId: string, order: PaymentOrder): string =>
  smallPage({
    language,
    title: inLanguage(frameWords.title, language),
    body: `${PAY_LOOK}${orderLines(order, language)}
<form class="paymentWidgets" data-brands="VISA MASTER" action="/hyperpay-result/${encodeURIComponent(checkoutId)}/card/pay/${escaped(language)}">
<label>${escaped(inLanguage(cardNumber, language))} <input inputmode="numeric" autocomplete="off" value="4200 0000 0000 0000"></label>
${answerButtons(language)}
</form>`,
  });
