/*
 * Places an order with a payment provider and shows the visitor what became of it. Requests that
 * start a payment go through `place`, and their reply carries the order's id. Later requests bring
 * that id back, and `own` or `known` turns it into the placed order: `own` gives undefined for an
 * order the visitor may not see, `known` refuses the request. The routes share the orders of one
 * `ordersOf(world)`. Demo payments and subscription credits skip this path and call `settle` at
 * once.
 */
import type { FastifyReply, FastifyRequest } from 'fastify';
import type { PaymentOrder, PaymentProviderId } from '../../src/payments';
import { inLanguage } from '../demo/texts';
import { languageOf } from '../http/languages';
import { Refusal } from '../http/refusal';
import { siteAddress } from '../http/site-address';
import { requireKey } from '../http/visitor';
import { ordersOf, type PaymentAnswer, type PlacedOrder } from '../payments/orders';
import { isOwed, isSettled, NOTHING_OWED } from '../payments/owed';
import { amountOf, answerOf, cardForm } from '../payments/pay-look';
import { settle } from '../payments/settle';
import { cancel, productsFor, subscribedOf } from '../payments/subscriptions';
import { builtPage } from '../site/built-page';
import { scriptValue, sendPage } from '../site/document';
import type { Feature } from '.';

/** Providers with a payment page of their own, by the name of the request that starts a payment. The reply to this
 *  request is the address of the payment page. */
const pages: Record<string, PaymentProviderId> = {
  requestStripe: 'stripe',
  requestPayMaya: 'paymaya',
  request1Merchant: '1merchant',
  requestPayPal: 'paypal',
};

type Ordered = { Body: PaymentOrder };
type ById = { Querystring: { orderId?: string } };

/** Routes that place orders with payment providers, and the pages that lead to a provider and back. */
export const payments: Feature = (app, world) => {
  const orders = ordersOf(world);
  // The check comes before `orders.place`, so an order with nothing left to pay is refused with
  // status 400 and is not placed.
  const place = (request: FastifyRequest<Ordered>, provider: PaymentProviderId) => {
    const { body: order, patient } = request;
    if (isSettled(patient, order)) throw new Refusal(400, inLanguage(NOTHING_OWED, languageOf(request)));
    return orders.place({ patient, provider, order, site: siteAddress(request) });
  };
  const providerSite = ({ hostname }: FastifyRequest) => `http://${hostname}:${orders.port}`;
  // Returns an order if the visitor may see it. On a phone, payments open in a browser without a session: there the
  // order's random id is enough.
  const own = ({ visitor }: FastifyRequest, id: unknown): PlacedOrder | undefined => {
    const placed = orders.find(id);
    // With a visitor, the order must belong to the very same patient object. An unknown id and
    // another patient's order both give undefined, so callers can't tell them apart.
    return placed && (!visitor || placed.patient === visitor) ? placed : undefined;
  };

  for (const [operation, provider] of Object.entries(pages))
    app.post<Ordered>(`/api/v1/${operation}`, (request, reply) => {
      // The flag in the order outranks the route: `requestStripe` with `isWalletPayment` is placed
      // with `paymayawallet`, not with `stripe`.
      const { id } = place(request, request.body.isWalletPayment ? 'paymayawallet' : provider);
      // Fastify sends a string as it is. `JSON.stringify` adds the quotes that make the reply
      // valid JSON.
      return reply.send(JSON.stringify(`${providerSite(request)}/pay/${id}?orderId=${id}`));
    });

  app.post<Ordered>('/api/v1/requestHyperPay', (request, reply) => {
    const { id, site } = place(request, 'hyperpay');
    // Leads to the route `/hyperpay-widget` below rather than to `providerSite`. The order's id
    // serves as `checkoutId`.
    return reply.send(JSON.stringify(`${site}/hyperpay-widget?checkoutId=${id}`));
  });

  app.post<Ordered>('/api/v1/requestEpay', (request) => {
    // The checksum covers the Base64 text, not the id itself, so the encoding comes first. An id
    // `abc` would be sent as `YWJj`.
    const encoded = Buffer.from(place(request, 'epay').id).toString('base64');
    return { url: `${providerSite(request)}/epay`, encoded, checksum: orders.checksum(encoded) };
  });

  app.post<Ordered>('/api/v1/requestBorica', (request) => {
    // Comes before `place`, so that a request refused here leaves no order behind.
    requireKey(request);
    const { currency, price } = request.body;
    const { id } = place(request, 'borica');
    return { url: `${providerSite(request)}/pay/${id}`, orderId: id, price, currency, provider: 'borica' };
  });

  app.post<Ordered>('/api/v1/makeDemoPayment', ({ body, patient }) => {
    // For a settled order, a repeated request changes nothing and gets the same empty reply,
    // whereas `place` would refuse it.
    if (!isSettled(patient, body)) settle(patient, body, 'demopay');
    return {};
  });

  app.post<Ordered>('/api/v1/useSubscriptionCredit', ({ body, patient }) => {
    // Idempotent: the application repeats the request if the reply was lost. The repeated request must not use up a
    // second consultation.
    if (!isOwed(patient, body)) return {};
    const share = patient.records('share').find(({ _id }) => _id === body.shareId);
    const subscription = share?.currentSubscription as { expiryDate: string; remainingCount: number } | undefined;
    // One check for three cases: no such share among the patient's own, a share without a
    // subscription, and a count of 0.
    if (!subscription?.remainingCount) throw new Refusal(400, 'There are no consultations left in your subscription.');
    if (Date.parse(subscription.expiryDate) < Date.now()) throw new Refusal(400, 'Your subscription has ended.');
    // Both refusals come before this line, so a refused request costs no consultation. A count of
    // 1 becomes 0 here, and the next order that is owed is refused.
    subscription.remainingCount--;
    settle(patient, body, 'subscription_credit');
    return {};
  });

  app.get('/api/v1/subscriptions', ({ patient }) => subscribedOf(patient));
  app.get('/api/v1/subscriptionProducts', ({ patient }) => productsFor(patient));
  app.post<{ Body: { id: string } }>('/api/v1/cancelSubscription', ({ body, patient }) => {
    const subscription = cancel(patient, body.id);
    if (!subscription) throw new Refusal(404, 'There is no such subscription.');
    return subscription;
  });

  // The reply knows two words only. A failed or cancelled payment, an unknown id and another
  // patient's order all read `waiting`.
  app.get<ById>('/check-order', (request, reply) =>
    reply.type('text/plain').send(own(request, request.query.orderId)?.answer === 'success' ? 'success' : 'waiting'),
  );

  const sendBuilt = async (request: FastifyRequest, reply: FastifyReply, page: string, values: object) =>
    sendPage(reply, await builtPage(app, `${page}.${languageOf(request)}`, 'values', values));
  const sendResult = (
    request: FastifyRequest,
    reply: FastifyReply,
    status: PaymentAnswer | '',
    order?: PaymentOrder,
  ) => {
    // `filter(Boolean)` drops an empty description or amount, so that the message has no blank
    // line. Without an order, the message is empty.
    const message = order ? [order.description, amountOf(order, languageOf(request))].filter(Boolean).join('\n') : '';
    return sendBuilt(request, reply, 'payment-result', { status, message });
  };

  // For an order of another patient, the page looks as if the provider hasn't replied yet.
  for (const path of ['/payment-result/order', '/1merchant-result/fail', '/1merchant-result/success'])
    app.get<ById>(path, (request, reply) => {
      const placed = own(request, request.query.orderId);
      // The status is the answer stored with the order, not the end of the path:
      // `/1merchant-result/success` shows no success for an order that has no answer yet.
      return sendResult(request, reply, placed?.answer ?? '', placed?.order);
    });

  app.get('/payment-result/card', (request, reply) => sendBuilt(request, reply, 'payment-card', {}));
  for (const answer of ['success', 'fail', 'cancel'] as const)
    app.get(`/payment-result/payment-${answer}`, (request, reply) => {
      // These addresses carry no order id, so the visitor's last order is used.
      const last = orders.lastOf(request.visitor);
      // Only `success` needs proof from the stored answer. Without it, the status is empty; `fail`
      // and `cancel` are shown as the path says.
      const isTrue = answer !== 'success' || last?.answer === 'success';
      return sendResult(request, reply, isTrue ? answer : '', last?.order);
    });
  app.get('/api/v1/payment-cancel', (request, reply) =>
    sendResult(request, reply, 'cancel', orders.lastOf(request.visitor)?.order),
  );

  const known = (request: FastifyRequest, id: unknown): PlacedOrder => {
    const placed = own(request, id);
    if (!placed) throw new Refusal(404, 'There is no such order.');
    return placed;
  };
  // `known` runs before the page is built, so an unknown order ends in status 404 instead of a
  // page with a useless address.
  const providerPage = (request: FastifyRequest<ById>) => ({
    address: `${providerSite(request)}/pay/${known(request, request.query.orderId).id}`,
  });
  app.get<ById>('/payment-result/forward', (request, reply) =>
    sendBuilt(request, reply, 'payment-redirect', providerPage(request)),
  );
  app.get<ById>('/payment-frame', (request, reply) =>
    sendBuilt(request, reply, 'payment-frame', providerPage(request)),
  );

  type Checkout = { Querystring: { checkoutId?: string } };
  app.get<Checkout>('/hyperpay-widget', (request, reply) => {
    const { id } = known(request, request.query.checkoutId);
    const values = { library: '/hyperpay-widget/library.js', checkoutId: id, steps: [id, 'card', 'pay'] };
    return sendBuilt(request, reply, 'hyperpay-widget', values);
  });
  // Stands in for the card gateway's script, which draws the form for the card.
  app.get<Checkout>('/hyperpay-widget/library.js', (request, reply) => {
    const { order } = known(request, request.query.checkoutId);
    // The script replaces the content of the first element with the class `paymentWidgets`. That
    // element must exist when the script runs, otherwise `querySelector` returns null and the
    // script fails.
    const form = cardForm(order, languageOf(request));
    return reply
      .type('text/javascript; charset=utf-8')
      .send(`document.querySelector('.paymentWidgets').innerHTML = ${scriptValue(form)};`);
  });
  type Answered = { Params: { id: string }; Querystring: { answer?: string } };
  app.get<Answered>('/hyperpay-result/:id/:kind/:step/:language', (request, reply) => {
    const placed = known(request, request.params.id);
    // The answer is recorded first, because the page takes its status from `placed.answer`.
    orders.answer(placed, answerOf(request.query.answer));
    return sendResult(request, reply, placed.answer ?? '', placed.order);
  });
};
