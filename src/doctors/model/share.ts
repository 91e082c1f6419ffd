import type { Appointment, GroupChat } from '../../messages';
import type { CurrentSubscription, DoctorPrepayment, PromoCode, SharePayment } from '../../payments';
import type { RestService } from '../../shell/requests/rest-service';
import type { IsoDate } from '../../shell/requests/wire-types';
import type { AssociatedDoctor } from './associated-doctor';
import type { SpecialtyCode } from './doctor-parts';

/** Which health data the doctor sees; a period lies between `startDate` and `endDate`. */
export const DataVisibility = { All: 1, Period: 2, None: 3 } as const;
export type DataVisibility = (typeof DataVisibility)[keyof typeof DataVisibility];

/** One connection between the patient, or a family member, and a doctor, a clinic, the service's own doctors or a group.
 *  The same record is their conversation. */
export interface Share {
  /** missing until the server has stored it */
  _id?: string;
  shortId?: string;
  /** every share that is a conversation has one */
  associatedDoctor?: AssociatedDoctor;
  dataVisibilityType: DataVisibility;
  /** null: open */
  startDate: IsoDate | null;
  endDate: IsoDate | null;
  visible: boolean;
  /** the doctor sees vital signs, allergies, lab results and measurements */
  profileVisible: boolean;
  /** the patient's names */
  firstName?: string;
  lastName?: string;
  language?: string;
  /** the family member it belongs to; missing for the account holder */
  childId?: string;
  dateCreated?: IsoDate;
  dateUpdated?: IsoDate;
  /** the doctor has seen the messages up to then */
  lastSeenMessageDate?: IsoDate;

  /** a case for the service's own doctors */
  isVemoraRequest?: boolean;
  /** 1 waits, 3 rejected */
  requestStatus?: number;
  requestUrgent?: boolean;
  requestData?: { requestName?: string; specialty?: SpecialtyCode; language?: string; urgent?: boolean };
  paymentRequired?: boolean;
  waitPaymentCase?: boolean;
  currency?: string;
  /** until the case is paid */
  promoCode?: PromoCode;

  isCustomRequest?: boolean;
  /** the doctor deleted the conversation */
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

/** As the server answers it. */
export type StoredShare = Share & { _id: string };

declare module '../../shell/requests/rest-service' {
  interface RestServices {
    /** `deleteOne` may answer a record with `deletionProhibited`: then nothing was deleted. */
    share: RestService<Share>;
  }
}
