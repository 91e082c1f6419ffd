import type { ConsultationSetting, DoctorPrice } from '../../payments';
import type { IsoDate, MultilingualText } from '../../shell/requests/wire-types';
import type { PrepaymentType, SubscriptionSetting } from './directory-doctor';
import type {
  AwayMode,
  DoctorAssets,
  DoctorPatientSetting,
  DoctorTitle,
  RatingScore,
  ResponseType,
  SpecialtyCode,
} from './doctor-parts';
import type { DoctorStatus } from './doctor-status';

/** Data that a patient's connection to a doctor takes from the directory. Most fields have other names in the
 *  directory, such as `name` for `doctorName`. */
export interface ListedFacts {
  doctorId?: string;
  doctorName?: MultilingualText;
  doctorInstitution?: MultilingualText;
  doctorSpecialty?: SpecialtyCode[];
  doctorCustomSpecialty?: MultilingualText;
  doctorAbout?: MultilingualText;
  doctorTitle?: DoctorTitle;
  doctorApproved?: boolean;
  doctorProfileImage?: string;
  doctorProfileImageId?: string;
  doctorExperience?: number;
  doctorLocation?: string;
  doctorCityName?: MultilingualText;
  doctorWebsite?: string;
  doctorBookingSite?: string;
  doctorLanguages?: string[];
  doctorConnectApproval?: boolean;
  doctorAwayMode?: AwayMode;
  doctorResponseType?: ResponseType;
  doctorPrices?: DoctorPrice[];
  doctorPrepaymentType?: PrepaymentType;
  doctorPrepaymentSetting?: ConsultationSetting;
  doctorSubscriptionSetting?: SubscriptionSetting;
  doctorPatientSetting?: DoctorPatientSetting;
  doctorDepositPrice?: DoctorPrice;
  doctorRatingScore?: RatingScore;
  doctorAcceptedVouchers?: { voucher_policy: string }[];
  doctorHasAssistant?: boolean;
  doctorProtocols?: string[];
  doctorAssets?: DoctorAssets;
  isHospital?: boolean;
  parentHospitalId?: string;
  parentHospitalName?: MultilingualText;
}

/** Data about the doctor in a connection between a patient and a doctor. */
export interface AssociatedDoctor extends ListedFacts {
  status?: DoctorStatus;
  /** time when the connection was made */
  dateCreated?: IsoDate;
  dateStatusUpdated?: IsoDate;
  /** true for the service's own support */
  isVemoraSupport?: boolean;

  /** data for clinics' editions, as the server returns it */
  doctorFieldsWhite?: object;
  /** The same data as `doctorFieldsWhite`. The server returns it under that name, but expects it as `fieldsWhite` when
   *  the application connects the patient with a new doctor. */
  fieldsWhite?: object;
  /** data for the booking partner, as the server returns it */
  ordavioProfileFields?: object;
  /** The same data as `ordavioProfileFields`, under the name that the server expects when the application connects the
   *  patient with a new doctor. */
  doctorOrdavioProfileFields?: object;

  /** patient's name and message in a request to the doctor */
  name?: string;
  message?: string;

  lastMessageDate?: IsoDate;
  lastMessageText?: string;
  unreadMessages?: number;
}
