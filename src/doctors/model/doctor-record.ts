import type { GroupChat } from '../../messages';
import type { DoctorPaymentState, DoctorPrice } from '../../payments';
import type { IsoDate } from '../../shell/requests/wire-types';
import type {
  AwayMode,
  DoctorAssets,
  DoctorPatientSetting,
  RatingScore,
  ResponseType,
  SpecialtyCode,
} from './doctor-parts';
import type { DoctorStatus } from './doctor-status';
import type { DataVisibility, Share } from './share';

/** A doctor ready to show, made from a share. Texts are in the user's language. */
export interface DoctorRecord extends DoctorPaymentState {
  /** missing: not connected yet */
  shareId?: string;
  doctorId?: string;
  /** the family member that the connection belongs to */
  childId?: string;

  name: string;
  /** with the title */
  displayName: string;
  initials: string;
  /** address of the picture, or empty */
  profilePic: string;
  specialty?: SpecialtyCode[];
  specialtyText: string;
  /** the specialty while the connection stands, else false: lists then show the status */
  specialtyVisible: string | false;
  institutionText: string;
  aboutText: string;
  languagesText: string;
  locationText: string;
  /** country code */
  location: string;
  experience?: number;
  website?: string;
  bookingSite?: string;
  ratingScore?: RatingScore;
  approved?: boolean;
  isHospital?: boolean;
  isVemoraSupport?: boolean;
  parentHospitalId?: string;
  parentHospitalName: string;

  status?: DoctorStatus;
  statusText: string;
  statusVisible: boolean;
  isAccepted: boolean;
  isWaiting: boolean;
  /** also cancelled and completed */
  isRejected: boolean;
  connectApproval?: boolean;
  dateCreated?: IsoDate;
  dateStatusUpdated?: IsoDate;

  responseType?: ResponseType;
  repliesWithinText: string;
  awayMode?: AwayMode;
  awayUntilDate?: Date;
  awayUntilText?: string;
  doctorConsultationPrice?: DoctorPrice;
  followupDaysText?: string;
  onlyVisitedPatients?: boolean;
  doctorPatientSetting: DoctorPatientSetting;
  hasAssistant?: boolean;
  protocols?: string[];
  assets?: DoctorAssets;
  fieldsWhite?: object;
  doctorOrdavioProfileFields: object;

  dataVisibilityType: DataVisibility;
  startDate: Date | null;
  endDate: Date | null;
  profileVisible: boolean;
  /** only for accounts with family members */
  patientInitials: string;

  /** The share itself, not a copy; conversations know it by the second name. */
  originalShare: Share;
  originalDbThread: Share;

  /** set for group conversations */
  groupChat?: GroupChat;
  isGroupParticipant?: boolean;
  /** found in the directory */
  foundVerifiedDoctor?: boolean;
  /** one of the service's own doctors */
  isVemoraDoctorInfo?: boolean;
}
