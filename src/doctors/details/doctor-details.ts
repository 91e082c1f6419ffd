/*
 * Turns a doctor's record into the flat set of values and visibility flags of the page.
 * `detailsOf` merges the texts, prices and default flags of three helpers, and then lays
 * exceptions over them for refused questions, cases, the support, the view mode and paid services.
 * The order of these layers is the rule, because a later one wins. Each call builds a new object,
 * so the page can ask again when the doctor or the view mode changes.
 */
import { config } from '../../config';
import { format, scheduledDatesHelper, texts } from '../../localization';
import { type AwayState, awayStateOf } from '../../messages';
import type { SubscriptionDef } from '../../payments';
import type { Services } from '../../shell/services';
import type { DoctorRecord } from '../model/doctor-record';
import { priceText } from '../rules/price-text';

/** Place where the patient opened the doctor's page: a conversation, the directory, or the service's own doctors. */
export type DoctorViewMode = 'previewMode' | 'foundVerifiedDoctorMode' | 'ourDoctorMode';

/** Fields that are copied from the doctor's record without a change. */
const SHOWN = [
  'approved',
  'bookingSite',
  'displayName',
  'experience',
  'followupDaysText',
  'initials',
  'institutionText',
  'isPendingPrepayment',
  'isVemoraSupport',
  'languagesText',
  'locationText',
  'profilePic',
  'ratingScore',
  'repliesWithinText',
  'specialtyText',
  'statusText',
  'website',
] as const;

/**
 * Derived from `SHOWN`, so a field added to that list is copied by `aboutOf` and typed here at
 * once.
 */
type Shown = Pick<DoctorRecord, (typeof SHOWN)[number]>;

/** Data of a doctor's page, and which of its parts are visible. Scripts of clinics use these names, and may change the
 *  values. */
export interface DoctorDetails extends Shown, AwayState {
  /** name with the doctor's title, such as "Dr. Anna Weber" */
  name: string;
  about: string;
  aboutDoctorVisible: boolean;
  showStatus: boolean;
  showRepliesWithin: boolean;
  showVoucherAccepted: boolean;
  statusChangeDate: string;

  doctorPrice: string;
  depositPrice: string;
  requestFullPrepayment: boolean;
  requestDepositPrepayment: boolean;
  subscriptionDef: SubscriptionDef;
  hasPaidServices: boolean;

  onlyVisitedPatients: boolean;
  hasVideoCalendar: boolean;
  /**
   * Empty if the doctor has no video calendar.
   */
  videoCalendarInfo: string;

  /**
   * True as soon as there is a `shareId`, even if the doctor is still waiting or rejected.
   */
  isConnected: boolean;
  allowDoctorDelete: boolean;
  showAsk: boolean;
  showRequestToAdd: boolean;
  showScheduleAppointment: boolean;
  hideScheduleAppointment: boolean;
  showSubscribeButton: boolean;
  hideDoctorAway: boolean;
  hideDoctorShare: boolean;
  hidePrice: boolean;
  statusDateHidden: boolean;
}

type Needs = Pick<Services, 'priceService' | 'user'>;

/**
 * The record must have `originalShare` and `doctorPatientSetting`, which are read without a check.
 * A false condition spreads nothing, so the earlier value stays. For an accepted doctor with
 * `isVemoraRequest`, `hideDoctorAway` starts as false from `partsOf` and ends as true.
 */
export function detailsOf(services: Needs, doctor: DoctorRecord, viewMode?: DoctorViewMode): DoctorDetails {
  const details = { ...aboutOf(doctor), ...pricesOf(services, doctor), ...partsOf(doctor) };
  const { isCustomRequest, isVemoraRequest } = doctor.originalShare;
  // Later lines of this object override earlier ones.
  const shown: DoctorDetails = {
    ...details,
    ...(doctor.doctorPatientSetting.denyAsk && { showAsk: false, hidePrice: true }),
    ...((isVemoraRequest || isCustomRequest) && { ...nothingToBook, hidePrice: true, hideDoctorAway: true }),
    ...(doctor.isVemoraSupport && { hidePrice: true, showRepliesWithin: false }),
    ...(viewMode === 'ourDoctorMode' && onlyThePerson),
    ...(viewMode === 'foundVerifiedDoctorMode' && { hideDoctorShare: true }),
    ...(details.hasPaidServices && { showAsk: false, showRepliesWithin: false }),
  };
  // Derived again here, because an exception may have cleared `showScheduleAppointment`. For a
  // case with a booking site, `partsOf` gives show true and hide false, and the result is show
  // false and hide true.
  return { ...shown, hideScheduleAppointment: !shown.showScheduleAppointment };
}

/**
 * Laid over the defaults for cases and custom requests and, through `onlyThePerson`, for the
 * service's own doctors.
 */
const nothingToBook = {
  showScheduleAppointment: false,
  showVoucherAccepted: false,
  onlyVisitedPatients: false,
  hasVideoCalendar: false,
};

const onlyThePerson = {
  ...nothingToBook,
  showAsk: false,
  showRequestToAdd: false,
  showSubscribeButton: false,
  hideDoctorAway: true,
  hideDoctorShare: true,
  hidePrice: true,
  statusDateHidden: true,
};

/**
 * `name` takes the titled `displayName`, but the away message is built with the plain
 * `doctor.name`. The status date falls back to the creation date, and to null if neither is known.
 */
function aboutOf(doctor: DoctorRecord) {
  const { aboutText, dateCreated, dateStatusUpdated, displayName, website } = doctor;
  return {
    ...(Object.fromEntries(SHOWN.map((field) => [field, doctor[field]])) as Shown),
    name: displayName,
    about: aboutText,
    aboutDoctorVisible: Boolean(aboutText || website),
    statusChangeDate: scheduledDatesHelper.formatLongDate(dateStatusUpdated ?? dateCreated ?? null),
    ...awayStateOf(doctor.awayMode, doctor.name),
  };
}

/**
 * An empty consultation price becomes the text for a free one, while an empty deposit stays empty.
 * Missing definitions count as empty objects, so their flags are false. The paid services belong
 * to the user and not to the doctor, so `hasPaidServices` is the same for each doctor.
 */
function pricesOf(services: Needs, doctor: DoctorRecord) {
  const { doctorConsultationPrice, prepaymentDef = {}, subscriptionDef = {} } = doctor;
  return {
    doctorPrice: priceText(services, doctorConsultationPrice) || texts.free,
    depositPrice: priceText(services, prepaymentDef.depositPrice),
    requestFullPrepayment: Boolean(prepaymentDef.requestFullPrepayment),
    requestDepositPrepayment: Boolean(prepaymentDef.requestDepositPrepayment),
    subscriptionDef,
    hasPaidServices: Boolean(services.user.customData.paidServices?.length),
  };
}

/** Returns which parts of the page are visible for this doctor, before `detailsOf` applies its exceptions. */
function partsOf(doctor: DoctorRecord) {
  const { connectApproval, displayName, doctorPatientSetting, isRejected, isWaiting, shareId } = doctor;
  // With a share, both `showAsk` and `showRequestToAdd` are false. Without one, `connectApproval`
  // decides which of the two is true, so they are never shown together.
  const isConnected = Boolean(shareId);
  const hasVideoCalendar = Boolean(doctorPatientSetting.hasVideoCalendar);
  return {
    isConnected,
    allowDoctorDelete: isConnected && !config.featuresConfig.disableDeleteData,
    showAsk: !isConnected && !connectApproval,
    showRequestToAdd: !isConnected && Boolean(connectApproval),
    showScheduleAppointment: Boolean(doctor.bookingSite),
    hideScheduleAppointment: !doctor.bookingSite,
    showSubscribeButton: Boolean(doctor.subscriptionDef?.allowSubscribe),
    showStatus: isRejected || isWaiting,
    showRepliesWithin: Boolean(doctor.repliesWithinText),
    showVoucherAccepted: Boolean(doctor.patientVoucherAccepted),
    onlyVisitedPatients: Boolean(doctor.onlyVisitedPatients),
    hasVideoCalendar,
    videoCalendarInfo: hasVideoCalendar ? format(texts.doctorProvidesVideo, displayName) : '',
    hideDoctorAway: isConnected && (isWaiting || isRejected),
    hideDoctorShare: false,
    hidePrice: false,
    statusDateHidden: !isConnected,
  };
}
