import fastify, { type FastifyInstance } from 'fastify';
import { inLanguage, type Text, text } from '../demo/texts';
import { readBodies } from '../http/read-bodies';
import { Refusal } from '../http/refusal';
import { sendPage, smallPage } from '../site/document';
import type { World } from '../world';
import { ordersOf, type PaymentAnswer, type PlacedOrder } from './orders';
import { answerButtons, answerOf, orderLines, PAY_LOOK } from './pay-look';

const byCard = text('Card payment', 'Kartenzahlung', 'Плащане с карта');
const titles: Record<string, Text> = {
  borica: byCard,
  stripe: byCard,
  paymaya: byCard,
  hyperpay: byCard,
  '1merchant': byCard,
  paymayawallet: text('E-Wallet'),
  epay: text('ePay'),
  paypal: text('PayPal'),
};

/** Simulated page of a payment provider. It shows the order and has buttons to choose how the payment ends. */
function payPage({ id, order, provider }: PlacedOrder): string {
  const { language = 'en' } = order;
  const body = `${PAY_LOOK}${orderLines(order, language)}
<form method="post" action="/pay/${id}">${answerButtons(language)}</form>`;
  return smallPage({ language, title: titles[provider] ? inLanguage(titles[provider], language) : provider, body });
}

/** Returns the address to which a provider redirects the patient after the payment. It depends on the provider. */
function resultAddress({ answer, errorKey = '', id, order, provider, site }: PlacedOrder): string {
  if (provider === 'borica') {
    const { currency = '', price = '' } = order;
    const values = { response: `${answer}`, orderId: id, price: `${price}`, currency, errorKey };
    return `${site}/payment-result/card?${new URLSearchParams(values)}`;
  }
  if (provider === '1merchant' && answer === 'fail') return `${site}/1merchant-result/fail?orderId=${id}`;
  return `${site}/payment-result/order?orderId=${id}&status=${answer}`;
}

/** Creates the site that stands in for all payment providers, on an origin of its own. */
export function createProviderSite(world: World): FastifyInstance {
  const app = fastify({ forceCloseConnections: true });
  readBodies(app);
  const orders = ordersOf(world);
  const known = (id: unknown): PlacedOrder => {
    const placed = orders.find(id);
    if (!placed) throw new Refusal(404, 'There is no such order.');
    return placed;
  };
  app.get<{ Params: { id: string } }>('/pay/:id', ({ params }, reply) => sendPage(reply, payPage(known(params.id))));

  // The order's id comes from the patient's browser, so the service's checksum is verified.
  app.get<{ Querystring: { ENCODED?: string; CHECKSUM?: string } }>('/epay', ({ query }, reply) => {
    const { CHECKSUM, ENCODED = '' } = query;
    if (orders.checksum(ENCODED) !== CHECKSUM) throw new Refusal(400, 'The checksum of this order is wrong.');
    return sendPage(reply, payPage(known(Buffer.from(ENCODED, 'base64').toString())));
  });

  app.post<{ Params: { id: string }; Body: { answer?: PaymentAnswer } }>('/pay/:id', ({ body, params }, reply) => {
    const placed = known(params.id);
    const answer = answerOf(body.answer);
    orders.answer(placed, answer, answer === 'fail' ? 'expired_card' : '');
    return reply.redirect(resultAddress(placed), 303);
  });
  return app;
}
