import type { OwnOperation } from '../../shell/requests/operations';
import type { Services } from '../../shell/services';
import type { PaymentOrder, PaymentProviderId } from '../model/payment-order';

type Needs = Pick<Services, 'requests' | 'voucherService'>;

/** Way in which a payment reaches its provider. */
export type Road =
  /** The provider has a payment page. The service returns the page's address in response to the order. */
  | { kind: 'page'; endpoint: OwnOperation; addressOf?(reply: never): string; orderFields?: Partial<PaymentOrder> }
  /** Payment with the card of a Bulgarian bank. `BoricaPayments` opens the bank's payment page, which also returns the
   *  reason for a failure. */
  | { kind: 'bank' }
  /** The service settles the payment itself, without a payment page, for example with a voucher. */
  | { kind: 'internal'; pay(order: PaymentOrder, services: Needs): Promise<unknown> };

interface EpayReply {
  url: string;
  encoded: string;
  checksum: string;
}

/** Returns the address of ePay's payment page, which exists only in Bulgarian. */
const epayAddress = ({ url, encoded, checksum }: EpayReply): string =>
  `${url}?PAGE=paylogin&LANG=BG&ENCODED=${encodeURIComponent(encoded)}&CHECKSUM=${encodeURIComponent(checksum)}`;

const roads: Record<PaymentProviderId, Road> = {
  borica: { kind: 'bank' },
  stripe: { kind: 'page', endpoint: 'requestStripe' },
  paymaya: { kind: 'page', endpoint: 'requestPayMaya' },
  hyperpay: { kind: 'page', endpoint: 'requestHyperPay' },
  '1merchant': { kind: 'page', endpoint: 'request1Merchant' },
  epay: { kind: 'page', endpoint: 'requestEpay', addressOf: epayAddress },
  paypal: { kind: 'page', endpoint: 'requestPayPal' },
  paymayawallet: { kind: 'page', endpoint: 'requestPayMaya', orderFields: { isWalletPayment: true } },
  vemoravoucher: { kind: 'internal', pay: (order, { voucherService }) => voucherService.UseVoucher(order) },
  demopay: { kind: 'internal', pay: (order, { requests }) => requests.postJSON('makeDemoPayment', order) },
  subscription_credit: {
    kind: 'internal',
    pay: (order, { requests }) => requests.postJSON('useSubscriptionCredit', order),
  },
};

/** Returns the way in which a payment reaches this provider, or undefined if the provider is unknown. */
export const roadOf = (provider?: string): Road | undefined =>
  provider && Object.hasOwn(roads, provider) ? roads[provider as PaymentProviderId] : undefined;
