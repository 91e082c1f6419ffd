import type { DoctorRecord } from '../../doctors';
import {
  getPrepaymentInfo,
  type PaymentOrder,
  type PaymentProviderId,
  type Price,
  priceParts,
  type SharePayment,
} from '../../payments';
import type { Services } from '../../shell/services';
import type { PatientThreadViewModel } from '../conversation/patient-thread-view-model';
import type { PreparedMessage } from '../model/prepared-message';
import type { ThreadRecord } from '../model/thread-record';
import { isPrepaymentMessage } from './payment-card';

type PaymentChoice = Parameters<Services['prepaymentService']['startDoctorPrepayment']>[1];
type Window = ReturnType<Services['paymentService']['preparePaymentWindow']>;

/** Adds payment functions to the conversation's view model, so that a clinic's scripts can call or replace them. The
 *  application's own payment buttons in the conversation call some of these functions, for example `startPayment`. If a
 *  script has replaced such a function, the buttons call the replacement. */
export function namePayments(thread: PatientThreadViewModel, services: Services): void {
  const { paymentService: part } = thread;
  const prepare = part.preparePaymentMessage.bind(part);
  nameRequests(part, services);
  namePrepayment(thread, services, prepare);
  nameSubscription(thread, services, prepare);
}

type Prepare = (card: PreparedMessage, record?: ThreadRecord) => void;

function nameRequests(part: PatientThreadViewModel['paymentService'], { paymentService }: Services): void {
  let window: Window;
  const names = {
    preparePriceDetails: (record: Price) => void Object.assign(record, priceParts(record)),
    preparePaymentWindow(provider?: PaymentProviderId) {
      window ??= paymentService.preparePaymentWindow(provider);
    },
    openWin: (address: string, opened = window) => opened?.open(address),
    cancelPayment() {
      window?.close();
      window = undefined;
    },
    startPayment(provider: PaymentProviderId | undefined, order: PaymentOrder, due: PaymentOrder = {}) {
      const prepared = window;
      window = undefined;
      return paymentService.startPayment(provider, order, prepared, due);
    },
    navigateToPaymentScreen: (...[thread, payment, provider]: Parameters<typeof part.navigateToPaymentScreen>) =>
      paymentService.navigateToPaymentScreen(thread, payment, provider, async (by, order) =>
        // `named.startPayment` gets the payment that is due as its third argument. If this argument is given, the
        // function first checks whether the patient has already paid on another device. Here, the payment that is due
        // is the order itself.
        named.startPayment(by, order, order),
      ),
  };
  const named = Object.assign(part, names);
}

function namePrepayment(thread: PatientThreadViewModel, { prepaymentService }: Services, prepare: Prepare): void {
  const { onCancelPrepayment, onExtendPrepayment, prepaymentService: part } = thread;
  const onThread = part.onThread.bind(part);
  let doctor: DoctorRecord | undefined;
  const doctorNow = () => doctor ?? thread.thread!.otherParticipant;
  const names = {
    isPrepaymentMessage,
    prepareMessage: prepare,
    setDoctor(other: DoctorRecord) {
      doctor = other;
    },
    getPrepaymentInfo: () => getPrepaymentInfo(doctorNow()),
    getRequiredPrepayment: () => prepaymentService.getRequiredPrepayment(doctorNow()),
    startDoctorPrepayment: (choice: PaymentChoice) => prepaymentService.startDoctorPrepayment(doctorNow(), choice),
    prepareThreadView({ thread: record } = thread) {
      doctor = undefined;
      onThread(record!);
    },
    extendPrepayment: (_host?: object) => onExtendPrepayment(),
    cancelPrepayment: (_host?: object) => onCancelPrepayment(),
  };
  const named = Object.assign(part, names);
  part.onThread = () => named.prepareThreadView(thread);
  thread.onExtendPrepayment = () => named.extendPrepayment(thread);
  thread.onCancelPrepayment = () => named.cancelPrepayment(thread);
}

function nameSubscription(thread: PatientThreadViewModel, { prepaymentService }: Services, prepare: Prepare): void {
  const { subscriptionService: part } = thread;
  const onThread = part.onThread.bind(part);
  const names = {
    preparePaymentMessage: (record: ThreadRecord, card: PreparedMessage, _payment?: SharePayment) =>
      prepare(card, record),
    prepareThreadView: ({ thread: record } = thread) => onThread(record!),
    subscrCreditPrepayment: (doctor: DoctorRecord) => prepaymentService.subscrCreditPrepayment(doctor),
  };
  const named = Object.assign(part, names);
  part.onThread = () => named.prepareThreadView(thread);
  thread.subscrCreditPrepayment = () => named.subscrCreditPrepayment(thread.thread!.otherParticipant);
}
