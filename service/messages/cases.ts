import type { DataVisibility, SpecialtyCode } from '../../src/doctors';
import type { PaymentProviderId } from '../../src/payments';
import { associatedDoctor, directory } from '../demo/directory';
import { addConnection } from '../doctors/connections';
import { newId, type Patient } from '../world';
import { taken } from './cards/notices';
import { Conversation } from './conversation';

const WAITING = 1;
const REQUEST_SENT = 6;
const TAKEN = 7;
const PAID = 2;

/** What the patient has chosen on the way to a question for the service's own doctors. */
export interface CaseData {
  specialty?: SpecialtyCode;
  specialtyText?: string;
  language?: string;
  additionalData?: object;
  /** of the family member; the account holder's own id counts as none */
  childId?: string | null;
  profileVisible?: boolean;
  dataVisibilityType?: DataVisibility;
  urgent?: boolean;
  isFreeCase?: boolean;
  isPaymentOrder?: boolean;
}

export function newCase(patient: Patient, data: CaseData): Conversation {
  const { specialty, specialtyText = '', language = patient.language, urgent = false, additionalData } = data;
  const share = addConnection(patient, {
    profileVisible: data.profileVisible ?? true,
    dataVisibilityType: data.dataVisibilityType ?? 1,
    childId: data.childId ?? undefined,
    isVemoraRequest: true,
    requestStatus: WAITING,
    requestUrgent: urgent,
    requestData: { requestName: specialtyText, specialty, language, urgent, ...additionalData },
    waitPaymentCase: Boolean(data.isPaymentOrder && !data.isFreeCase),
    associatedDoctor: { status: REQUEST_SENT, unreadMessages: 0 },
  });
  return Conversation.find(patient, share._id);
}

/** A doctor of the right kind takes the case, once it is paid. */
export function takeCase(conversation: Conversation): void {
  const { isVemoraRequest, requestStatus, requestData, waitPaymentCase } = conversation.share;
  if (!isVemoraRequest || requestStatus !== WAITING || waitPaymentCase) return;
  const people = [...directory.values()].filter(({ isHospital, approved }) => approved && !isHospital);
  const fits = people.find(({ specialty = [] }) => specialty.some((code) => `${code}` === `${requestData?.specialty}`));
  conversation.takeOver(associatedDoctor(fits ?? people[0]!), TAKEN);
  conversation.announce(conversation.addCard(taken));
}

/** The case goes out to the doctors. A free one has no provider. */
export function settleCase(conversation: Conversation, provider?: PaymentProviderId): void {
  const settleDate = new Date().toISOString();
  const payment = { id: newId(), paymentId: newId(), status: PAID, provider, settleDate } as const;
  conversation.changeShare({ waitPaymentCase: false, ...(provider && { payments: [payment] }) });
  conversation.announce();
  conversation.later(() => takeCase(conversation));
}
