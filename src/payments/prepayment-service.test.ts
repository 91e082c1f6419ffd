/*
 * Checks which prepayment a doctor's record leads to, and the order of steps when that payment
 * starts. The fakes log the window, the connection and the messages, while `ordered` collects what
 * reaches startPayment. Setting `isReachable` to false makes connecting fail.
 */
import { beforeEach, expect, test } from 'vitest';
import type { DoctorRecord } from '../doctors';
import { texts } from '../localization';
import { fakeServices } from '../shell/fake-services';
import type { PaymentOrder } from './model/payment-order';
import { PrepaymentService } from './prepayment-service';
import type { PaymentWindow } from './windows/payment-window';

let log: string[];
let ordered: PaymentOrder[];
let isReachable: boolean;

beforeEach(() => {
  [log, ordered, isReachable] = [[], [], true];
  texts.vemoraDeposit = 'Vemora deposit';
});

/**
 * One service serves all the tests. Its fakes read `log`, `ordered` and `isReachable` when called,
 * so the new values from beforeEach reach them.
 */
const service = new PrepaymentService(
  fakeServices({
    app: { showLoading() {}, hideLoading() {} },
    dialogs: { showMessage: async (error) => void log.push(String((error as Error).message)) },
    doctorService: {
      async connectDoctor(doctor, fields) {
        log.push('connect');
        if (!isReachable) throw new Error('offline');
        // The date is left out, because it comes from the clock. A mismatch throws inside
        // connectDoctor, so it surfaces as 'deposit_payment_error'.
        expect(fields).toMatchObject({ doctorPrepayment: { provider: 'stripe', originalAmount: 20 } });
        return { ...doctor, shareId: 'new' };
      },
    },
    paymentService: {
      preparePaymentWindow() {
        log.push('window');
        return { close: () => void log.push('closed') } as unknown as PaymentWindow;
      },
      startPayment: async (_provider, order) => void ordered.push(order),
    },
  }),
);

const price = { price: 50, sign: 'EUR' };
const depositPrice = { price: 15, sign: 'EUR' };
const full = { requestFullPrepayment: true };
const deposit = { requestDepositPrepayment: true, depositPrice };

// The third row has deposit terms of 15, but the voucher forces the full price of 50. The last two
// rows lack a price or a demand, so nothing is required.
test.each<[Partial<DoctorRecord>, object | undefined]>([
  [{ prepaymentDef: full }, { price: 50, currency: 'EUR', purpose: 'doctorFullPrepayment', isForDeposit: false }],
  [{ prepaymentDef: deposit }, { price: 15, purpose: 'doctorDepositPayment', isForDeposit: true, provider: '' }],
  [
    { prepaymentDef: deposit, doctorPaymentProvider: 'vemoravoucher' },
    { price: 50, purpose: 'doctorFullPrepayment', isForDeposit: false, provider: 'vemoravoucher' },
  ],
  [{ prepaymentDef: full, doctorConsultationPrice: undefined }, undefined],
  [{ prepaymentDef: {} }, undefined],
])('a doctor with %j asks for %j', (doctor, expected) => {
  // The row is spread last, so its explicit undefined removes the default price.
  const required = service.getRequiredPrepayment({ doctorConsultationPrice: price, ...doctor } as DoctorRecord);
  if (expected) expect(required).toMatchObject(expected);
  else expect(required).toBeUndefined();
});

const params: PaymentOrder = { price: 20, currency: 'EUR', paymentPurpose: 'doctorDepositPayment' };

test('a doctor who is new to the patient is connected first; the window is there before that', async () => {
  // The empty record has no shareId, which is what makes the service connect first.
  const connected = await service.startDoctorPrepayment({} as DoctorRecord, { provider: 'stripe', params });
  expect(connected.shareId).toBe('new');
  expect(log).toEqual(['window', 'connect']);
  // The description follows from the deposit purpose in `params`.
  expect(ordered).toEqual([{ ...params, shareId: 'new', description: 'Vemora deposit' }]);
});

test('without a connection nothing is paid and the window goes', async () => {
  isReachable = false;
  const payment = service.startDoctorPrepayment({} as DoctorRecord, { provider: 'stripe', params });
  await expect(payment).rejects.toThrow('deposit_payment_error');
  // The patient sees the real cause, 'offline', while the caller gets the fixed error.
  expect([log, ordered]).toEqual([['window', 'connect', 'closed', 'offline'], []]);
});
