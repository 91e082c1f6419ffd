import type { ConsultationSetting, DoctorPrice, SubscriptionPlan } from '../../payments';
import type { MultilingualText } from '../../shell/requests/wire-types';
import type {
  AwayMode,
  DoctorAssets,
  DoctorPatientSetting,
  DoctorTitle,
  RatingScore,
  ResponseType,
  SpecialtyCode,
} from './doctor-parts';

/** A doctor or a clinic as the directory lists them. */
export interface DirectoryDoctor {
  doctorId: string;
  name: MultilingualText;
  institution?: MultilingualText;
  specialty?: SpecialtyCode[];
  customSpecialty?: MultilingualText;
  about?: MultilingualText;
  title?: DoctorTitle;
  approved?: boolean;
  /** address of the picture */
  profileImage?: string;
  profileImageId?: string;
  /** years */
  experience?: number;
  /** country code */
  location?: string;
  cityName?: MultilingualText;
  website?: string;
  bookingSite?: string;
  languages?: string[];
  connectApproval?: boolean;
  awayMode?: AwayMode;
  responseType?: ResponseType;
  prices?: DoctorPrice[];
  prepaymentType?: PrepaymentType;
  prepaymentSetting?: ConsultationSetting;
  subscriptionSetting?: SubscriptionSetting;
  patientSetting?: DoctorPatientSetting;
  depositPrice?: DoctorPrice;
  ratingScore?: RatingScore;
  acceptedVouchers?: { voucher_policy: string }[];
  isHospital?: boolean;
  parentHospitalId?: string;
  parentHospitalName?: MultilingualText;
  hasAssistant?: boolean;
  /** keys of care protocols */
  protocols?: string[];
  assets?: DoctorAssets;
  /** fields of editions and of the booking platform */
  doctorFieldsWhite?: object;
  fieldsWhite?: object;
  ordavioProfileFields?: object;
}

export type PrepaymentType = 'fullPrepayment' | 'depositPrepayment';

export interface SubscriptionSetting {
  approveSubscription?: boolean;
  subscriptionPlans?: SubscriptionPlan[];
}
