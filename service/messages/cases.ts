import type { DataVisibility, Share, SpecialtyCode } from '../../src/doctors';
import type { PaymentOrder, PaymentProviderId } from '../../src/payments';
import { associatedDoctor, directory } from '../demo/directory';
import { specialtyNames, specialtyOf } from '../demo/property-tags';
import { inLanguage } from '../demo/texts';
import { promoCodes } from '../demo/vouchers';
import { isAway } from '../doctors/away';
import { addConnection, connectionsOf } from '../doctors/connections';
import { newId, type Patient } from '../world';
import { taken } from './cards/notices';
import { Conversation } from './conversation';

const WAITING = 1;
const REQUEST_SENT = 6;
const TAKEN = 7;
const PAID = 2;

/** Data that the patient has entered for a question to the service's own doctors. */
export interface CaseData {
  specialty?: SpecialtyCode;
  language?: string;
  /** id of the family member whom the case is about; for the account holder, it is missing or their own id */
  childId?: string | null;
  profileVisible?: boolean;
  dataVisibilityType?: DataVisibility;
  startDate?: string | null;
  endDate?: string | null;
  urgent?: boolean;
  isFreeCase?: boolean;
  isPaymentOrder?: boolean;
  currency?: string;
  promoCode?: string;
}

/** Returns the name of a specialty in the patient's language. */
const nameOf = (code: SpecialtyCode | undefined, language: string): string => {
  const key = specialtyOf(code);
  return key ? inLanguage(specialtyNames[key], language) : '';
};

/** Returns a promo code with its discount, in the form in which a case stores it until the payment. */
export const promoOf = (code = ''): Pick<Share, 'promoCode'> => {
  const discount = promoCodes[code];
  return { promoCode: discount ? { code, discount } : undefined };
};

/** Returns the price after the discount of the case's promo code. */
export function priceOfCase(patient: Patient, { price, shareId }: Pick<PaymentOrder, 'price' | 'shareId'>) {
  const share = connectionsOf(patient).find(({ _id }) => _id === shareId);
  const discount = share?.promoCode?.discount;
  return price && discount ? Math.round(price * (100 - discount)) / 100 : price;
}

export function newCase(patient: Patient, data: CaseData): Conversation {
  const { specialty, language = patient.language, urgent = false, currency, promoCode } = data;
  const fields: Partial<Share> = {
    profileVisible: data.profileVisible ?? true,
    dataVisibilityType: data.dataVisibilityType ?? 1,
    startDate: data.startDate ?? null,
    endDate: data.endDate ?? null,
    childId: data.childId ?? undefined,
    isVemoraRequest: true,
    requestStatus: WAITING,
    requestUrgent: urgent,
    requestData: { requestName: nameOf(specialty, patient.language), specialty, language, urgent },
    currency,
    ...promoOf(promoCode),
    waitPaymentCase: Boolean(data.isPaymentOrder && !data.isFreeCase),
    associatedDoctor: { status: REQUEST_SENT, unreadMessages: 0 },
  };
  const share = addConnection(patient, fields);
  return Conversation.find(patient, share._id);
}

/** Lets a doctor take the case, unless it still has to be paid. Doctors of the right specialty come first. */
export function takeCase(conversation: Conversation): void {
  const { isVemoraRequest, requestStatus, requestData, waitPaymentCase } = conversation.share;
  if (!isVemoraRequest || requestStatus !== WAITING || waitPaymentCase) return;
  const people = [...directory.values()].filter(
    ({ approved, awayMode, isHospital }) => approved && !isHospital && !isAway(awayMode),
  );
  const fits = people.find(({ specialty = [] }) => specialty.some((code) => `${code}` === `${requestData?.specialty}`));
  conversation.takeOver(associatedDoctor(fits ?? people[0]!), TAKEN);
  conversation.announce(conversation.addCard(taken));
}

/** Ends the wait for a payment and offers the case to the doctors. `provider` is missing for a free case. */
export function settleCase(conversation: Conversation, provider?: PaymentProviderId): void {
  const settleDate = new Date().toISOString();
  const payment = { id: newId(), paymentId: newId(), status: PAID, provider, settleDate } as const;
  conversation.changeShare({ waitPaymentCase: false, ...(provider && { payments: [payment] }) });
  conversation.announce();
  conversation.later(() => takeCase(conversation));
}
