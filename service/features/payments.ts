import type { FastifyRequest } from 'fastify';
import type { PaymentOrder, PaymentProviderId } from '../../src/payments';
import { languageOf } from '../http/languages';
import { Refusal } from '../http/refusal';
import { requireKey } from '../http/visitor';
import { ordersOf, type PlacedOrder } from '../payments/orders';
import { answerOf } from '../payments/pay-look';
import {
  type CardResult,
  cardPage,
  endPage,
  forwardPage,
  framePage,
  orderPage,
  widgetPage,
} from '../payments/result-pages';
import { isPaid, settle } from '../payments/settle';
import { cancel, productsFor, subscribedOf } from '../payments/subscriptions';
import { sendPage } from '../site/document';
import type { Feature } from '.';

/** What these providers answer is the address of their page. */
const pages: Record<string, PaymentProviderId> = {
  requestStripe: 'stripe',
  requestPayMaya: 'paymaya',
  request1Merchant: '1merchant',
  requestPayPal: 'paypal',
};

type Ordered = { Body: PaymentOrder };
type ById = { Querystring: { orderId?: string } };

/** Payments with providers, and the small pages that stand between them and the application. */
export const payments: Feature = (app, world) => {
  const orders = ordersOf(world);
  const place = (request: FastifyRequest<Ordered>, provider: PaymentProviderId) =>
    orders.place({
      patient: request.patient,
      provider,
      order: request.body,
      site: `${request.protocol}://${request.host}`,
    });
  const providerSite = ({ hostname, protocol }: FastifyRequest) => `${protocol}://${hostname}:${orders.port}`;
  // Nobody is signed in in the browser that a phone opens: there the number is enough, which can't be guessed.
  const own = ({ visitor }: FastifyRequest, id: unknown): PlacedOrder | undefined => {
    const placed = orders.find(id);
    return placed && (!visitor || placed.patient === visitor) ? placed : undefined;
  };

  for (const [operation, provider] of Object.entries(pages))
    app.post<Ordered>(`/api/v1/${operation}`, (request, reply) => {
      const { id } = place(request, request.body.isWalletPayment ? 'paymayawallet' : provider);
      return reply.send(JSON.stringify(`${providerSite(request)}/pay/${id}`));
    });

  app.post<Ordered>('/api/v1/requestHyperPay', (request, reply) => {
    const { id, site } = place(request, 'hyperpay');
    return reply.send(JSON.stringify(`${site}/hyperpay-widget?checkoutId=${id}`));
  });

  app.post<Ordered>('/api/v1/requestEpay', (request) => {
    const encoded = Buffer.from(place(request, 'epay').id).toString('base64');
    return { url: `${providerSite(request)}/epay`, encoded, checksum: orders.checksum(encoded) };
  });

  app.post<Ordered>('/api/v1/requestBorica', (request) => {
    requireKey(request);
    const { currency, price } = request.body;
    const { id } = place(request, 'borica');
    return { url: `${providerSite(request)}/pay/${id}`, orderId: id, price, currency, provider: 'borica' };
  });

  app.post<Ordered>('/api/v1/makeDemoPayment', ({ body, patient }) => {
    settle(patient, body, 'demopay');
    return {};
  });

  app.post<Ordered>('/api/v1/useSubscriptionCredit', ({ body, patient }) => {
    if (isPaid(patient, body)) return {};
    const share = patient.records('share').find(({ _id }) => _id === body.shareId);
    const subscription = share?.currentSubscription as { remainingCount: number } | undefined;
    if (!subscription?.remainingCount) throw new Refusal(400, 'There are no consultations left in your subscription.');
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

  app.get<ById>('/check-order', (request, reply) =>
    reply.type('text/plain').send(own(request, request.query.orderId)?.answer === 'success' ? 'success' : 'waiting'),
  );

  // Somebody else's order looks like one that the provider hasn't answered yet.
  app.get<ById>('/payment-result/order', (request, reply) => {
    const { orderId = '' } = request.query;
    const placed = own(request, orderId);
    const redirectUrl = placed?.answer ? '' : `/payment-result/order?orderId=${encodeURIComponent(orderId)}`;
    const { answer, order } = placed ?? {};
    return sendPage(reply, orderPage({ language: languageOf(request), answer, order, redirectUrl }));
  });
  for (const path of ['/1merchant-result/fail', '/1merchant-result/success'])
    app.get<ById>(path, (request, reply) => {
      const { answer, order } = own(request, request.query.orderId) ?? {};
      return sendPage(reply, orderPage({ language: languageOf(request), answer, order }));
    });

  app.get<{ Querystring: Partial<CardResult> }>('/payment-result/card', (request, reply) => {
    const { currency = '', errorKey = '', orderId = '', price = '', response = '' } = request.query;
    return sendPage(reply, cardPage(languageOf(request), { response, orderId, price, currency, errorKey }));
  });
  for (const answer of ['success', 'fail', 'cancel'] as const)
    app.get(`/payment-result/payment-${answer}`, (request, reply) =>
      sendPage(reply, endPage(languageOf(request), answer, orders.lastOf(request.visitor)?.order)),
    );
  app.get('/api/v1/payment-cancel', (request, reply) =>
    sendPage(reply, endPage(languageOf(request), 'cancel', orders.lastOf(request.visitor)?.order)),
  );

  const providerPage = (request: FastifyRequest<ById>): string => {
    const placed = own(request, request.query.orderId);
    if (!placed) throw new Refusal(404, 'There is no such order.');
    return `${providerSite(request)}/pay/${placed.id}`;
  };
  app.get<ById>('/payment-result/forward', (request, reply) =>
    sendPage(reply, forwardPage(languageOf(request), providerPage(request))),
  );
  app.get<ById>('/payment-frame', (request, reply) =>
    sendPage(reply, framePage(languageOf(request), providerPage(request))),
  );

  app.get<{ Querystring: { checkoutId?: string } }>('/hyperpay-widget', (request, reply) => {
    const placed = own(request, request.query.checkoutId);
    if (!placed) throw new Refusal(404, 'There is no such order.');
    return sendPage(reply, widgetPage(languageOf(request), placed.id, placed.order));
  });
  type Answered = { Params: { id: string }; Querystring: { answer?: string } };
  app.get<Answered>('/hyperpay-result/:id/:kind/:step/:language', (request, reply) => {
    const placed = own(request, request.params.id);
    if (!placed) throw new Refusal(404, 'There is no such order.');
    orders.answer(placed, answerOf(request.query.answer));
    const { answer, order } = placed;
    return sendPage(reply, orderPage({ language: languageOf(request), answer, order }));
  });
};
