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

/** What the directory says of a doctor, under the names that shares have for it. */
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

/** The doctor's side of a share. */
export interface AssociatedDoctor extends ListedFacts {
  status?: DoctorStatus;
  /** when the connection was made */
  dateCreated?: IsoDate;
  dateStatusUpdated?: IsoDate;
  /** the service's own support */
  isVemoraSupport?: boolean;

  /** Stored shares use the first and the third; a share made from the directory the other two. */
  doctorFieldsWhite?: object;
  fieldsWhite?: object;
  ordavioProfileFields?: object;
  doctorOrdavioProfileFields?: object;

  /** the patient's name and words in a request to be added */
  name?: string;
  message?: string;

  lastMessageDate?: IsoDate;
  lastMessageText?: string;
  unreadMessages?: number;
}
