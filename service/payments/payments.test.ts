import type { FastifyInstance, FastifyReply } from 'fastify';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { StoredShare } from '../../src/doctors';
import type { ThreadMessage } from '../../src/messages';
import type { PaymentOrder } from '../../src/payments';
import type { TestPatient } from '../control/contract';
import { createService } from '../server';
import { World } from '../world';
import { createProviderSite } from './provider-site';

const world = new World();
let service: FastifyInstance;
let providers: FastifyInstance;
let patient: TestPatient;
let other: TestPatient;
let share: StoredShare;

const newPatient = async (): Promise<TestPatient> =>
  (await service.inject({ method: 'POST', url: '/control/patients', payload: { answerTime: 0 } })).json();
const headersOf = ({ securityKey, session }: TestPatient) => ({
  'x-vemora-session': session,
  'x-vemora-user-key': securityKey.privateKey,
});

beforeAll(async () => {
  // The page that the build makes for the results: the service writes into it.
  const page = '<script type="application/json" id="values">{}</script>';
  const send = async (_request: unknown, reply: FastifyReply) => Boolean(await reply.type('text/html').send(page));
  service = await createService(() => ({ send }), world);
  providers = createProviderSite(world);
  [patient, other] = [await newPatient(), await newPatient()];
  [share] = (await service.inject({ url: '/api/v1/share/all', headers: headersOf(patient) })).json();
});
afterAll(async () => {
  await service.close();
  await providers.close();
});

const payments = async () => {
  const reply = await service.inject({ url: `/api/v1/share/one/${share._id}`, headers: headersOf(patient) });
  return reply.json<StoredShare>().payments ?? [];
};
const order = (fields: PaymentOrder): PaymentOrder => ({
  price: 20,
  currency: 'EUR',
  shareId: String(share._id),
  ...fields,
});
const place = async (operation: string) => {
  const request = {
    method: 'POST',
    url: `/api/v1/${operation}`,
    headers: headersOf(patient),
    payload: order({}),
  } as const;
  return (await service.inject(request)).json();
};
const doctorAsks = async (): Promise<ThreadMessage[]> => {
  const payload = { kind: 'payment', shareId: share._id };
  return (await service.inject({ method: 'POST', url: `/control/patients/${patient.id}/messages`, payload })).json();
};
const press = (path: string, answer: string) => providers.inject({ method: 'POST', url: path, payload: { answer } });

test('two presses on the provider’s page charge once, also after a refusal', async () => {
  const before = (await payments()).length;
  const { pathname } = new URL(await place('requestStripe'));
  for (const answer of ['fail', 'success', 'success', 'cancel']) await press(pathname, answer);
  expect(await payments()).toHaveLength(before + 1);
});

test('two providers’ pages that were open for the same thing charge once; the next consultation is paid again', async () => {
  const before = (await payments()).length;
  const [one, other] = [new URL(await place('requestStripe')).pathname, new URL(await place('requestPayPal')).pathname];
  await press(other, 'success');
  const reply = await press(one, 'success');
  expect(reply.headers.location).toContain('/payment-result/order');
  expect(await payments()).toHaveLength(before + 1);
  await press(new URL(await place('requestStripe')).pathname, 'success');
  expect(await payments()).toHaveLength(before + 2);
});

test('a voucher that is sent again for the same request isn’t used again', async () => {
  const [request] = await doctorAsks();
  const { id } = request!.paymentMessage!;
  const use = () =>
    service.inject({
      method: 'POST',
      url: '/api/v1/usePatientVoucher',
      headers: headersOf(patient),
      payload: order({ id }),
    });
  const left = async () =>
    (await service.inject({ url: '/api/v1/getPatientVoucher', headers: headersOf(patient) })).json().voucher
      .remainingCount;
  const before = await left();
  expect([(await use()).statusCode, (await use()).statusCode]).toEqual([200, 200]);
  expect(await left()).toBe(before - 1);
});

test('nobody learns of another patient’s order', async () => {
  const { orderId, url } = await place('requestBorica');
  await press(new URL(url).pathname, 'success');
  const check = (headers: Record<string, string>) =>
    service.inject({ url: `/check-order?orderId=${orderId}`, headers });
  expect((await check(headersOf(patient))).body).toBe('success');
  expect((await check(headersOf(other))).body).toBe('waiting');
  const told = async (headers: Record<string, string>) => {
    const page = await service.inject({ url: `/payment-result/order?orderId=${orderId}`, headers });
    return JSON.parse(/>(.*)</.exec(page.body)![1]!);
  };
  expect(await told(headersOf(patient))).toEqual({ status: 'success', message: expect.stringContaining('€20') });
  expect(await told(headersOf(other))).toEqual({ status: '', message: '' });
});

test('ePay takes only orders that the service has signed', async () => {
  const { checksum, encoded } = await place('requestEpay');
  const open = (CHECKSUM: string) => providers.inject({ url: '/epay', query: { ENCODED: encoded, CHECKSUM } });
  expect([(await open(checksum)).statusCode, (await open('x')).statusCode]).toEqual([200, 400]);
});
