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

/** Doctor or clinic in the directory. */
export interface DirectoryDoctor {
  doctorId: string;
  name: MultilingualText;
  institution?: MultilingualText;
  specialty?: SpecialtyCode[];
  customSpecialty?: MultilingualText;
  about?: MultilingualText;
  title?: DoctorTitle;
  approved?: boolean;
  /** URL of the doctor's picture */
  profileImage?: string;
  profileImageId?: string;
  /** years of experience */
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
  /** keys of the care protocols that the doctor offers */
  protocols?: string[];
  assets?: DoctorAssets;
  /** This field and the next two have data for clinics' editions and for the booking partner. */
  doctorFieldsWhite?: object;
  fieldsWhite?: object;
  ordavioProfileFields?: object;
}

export type PrepaymentType = 'fullPrepayment' | 'depositPrepayment';

export interface SubscriptionSetting {
  approveSubscription?: boolean;
  subscriptionPlans?: SubscriptionPlan[];
}
