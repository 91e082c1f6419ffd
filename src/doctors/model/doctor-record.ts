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

/** Doctor with all data ready for display. Texts are in the user's language. */
export interface DoctorRecord extends DoctorPaymentState {
  /** id of the patient's connection to the doctor; missing if the patient isn't connected */
  shareId?: string;
  doctorId?: string;
  /** id of the family member to whom the connection belongs */
  childId?: string;

  name: string;
  /** name with the doctor's title, such as "Dr. Anna Weber" */
  displayName: string;
  initials: string;
  /** URL of the doctor's picture; empty if there is none */
  profilePic: string;
  specialty?: SpecialtyCode[];
  specialtyText: string;
  /** specialty for lists; false for a connection that isn't accepted, because lists then show its status instead */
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
  /** true for a rejected, cancelled or completed connection */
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
  /** empty for accounts without family members */
  patientInitials: string;

  /** The patient's connection to the doctor. It isn't a copy: a change to this object also changes the connection in
   *  `shareService`. */
  originalShare: Share;
  /** same object as `originalShare`, under the name that code for conversations uses */
  originalDbThread: Share;

  /** set for group conversations */
  groupChat?: GroupChat;
  isGroupParticipant?: boolean;
  /** true if the doctor was found in the directory */
  foundVerifiedDoctor?: boolean;
  /** true for one of the service's own doctors */
  isVemoraDoctorInfo?: boolean;
}
