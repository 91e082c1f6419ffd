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

/** Data of a doctor from the directory, with the field names that connections use. */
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

  /** The next four fields contain only two kinds of data. A connection that the server has stored has them in
   *  `doctorFieldsWhite` and `ordavioProfileFields`. A new connection must have them in `fieldsWhite` and
   *  `doctorOrdavioProfileFields`. */
  doctorFieldsWhite?: object;
  fieldsWhite?: object;
  ordavioProfileFields?: object;
  doctorOrdavioProfileFields?: object;

  /** patient's name and message in a request to the doctor */
  name?: string;
  message?: string;

  lastMessageDate?: IsoDate;
  lastMessageText?: string;
  unreadMessages?: number;
}
