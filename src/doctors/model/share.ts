import type { Appointment, GroupChat } from '../../messages';
import type { CurrentSubscription, DoctorPrepayment, PromoCode, SharePayment } from '../../payments';
import type { RestService } from '../../shell/requests/rest-service';
import type { IsoDate } from '../../shell/requests/wire-types';
import type { AssociatedDoctor } from './associated-doctor';
import type { SpecialtyCode } from './doctor-parts';

/** Health data that a doctor can see. `Period` is the time between `startDate` and `endDate`. */
export const DataVisibility = { All: 1, Period: 2, None: 3 } as const;
export type DataVisibility = (typeof DataVisibility)[keyof typeof DataVisibility];

/** Connection of the patient or a family member to a doctor, a clinic, the service's own doctors or a group. The same
 *  record stands for the conversation with them. */
export interface Share {
  /** missing until the server has stored the connection */
  _id?: string;
  shortId?: string;
  /** present in every connection that is a conversation */
  associatedDoctor?: AssociatedDoctor;
  dataVisibilityType: DataVisibility;
  /** `startDate` and `endDate` limit the period whose health data the doctor can see. If one of them is null, the
   *  period is open on that side. */
  startDate: IsoDate | null;
  endDate: IsoDate | null;
  visible: boolean;
  /** true if the doctor can see vital signs, allergies, lab results and measurements */
  profileVisible: boolean;
  /** This field and the next one have the patient's name. */
  firstName?: string;
  lastName?: string;
  language?: string;
  /** id of the family member to whom the connection belongs; missing for the account holder */
  childId?: string;
  dateCreated?: IsoDate;
  dateUpdated?: IsoDate;
  /** time up to which the doctor has seen the messages */
  lastSeenMessageDate?: IsoDate;

  /** true for a case sent to the service's own doctors */
  isVemoraRequest?: boolean;
  /** 1 for a waiting case, 3 for a rejected one */
  requestStatus?: number;
  requestUrgent?: boolean;
  requestData?: { requestName?: string; specialty?: SpecialtyCode; language?: string; urgent?: boolean };
  paymentRequired?: boolean;
  waitPaymentCase?: boolean;
  currency?: string;
  /** promotion code for a case, kept until the case is paid */
  promoCode?: PromoCode;

  isCustomRequest?: boolean;
  /** true if the doctor has deleted the conversation */
  isSpecialistDeleted?: boolean;
  isDetached?: boolean;
  dateAnswered?: IsoDate;
  customConnection?: { withoutPrepayment?: boolean };

  isGroupChat?: boolean;
  groupChat?: GroupChat;
  ordavioAppointments?: Appointment[];

  payments?: SharePayment[] | null;
  doctorPrepayment?: DoctorPrepayment;
  currentSubscription?: CurrentSubscription;
}

/** Connection as the server returns it. */
export type StoredShare = Share & { _id: string };

declare module '../../shell/requests/rest-service' {
  interface RestServices {
    /** `deleteOne` also resolves if the server refuses to delete; the response then has `deletionProhibited`. */
    share: RestService<Share>;
  }
}
