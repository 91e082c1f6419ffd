/*
 * Turns a connection and its doctor into the flat record that screens display. `describeDoctor`
 * translates the texts and merges in the fields from `statusOf` and `availabilityOf`. It keeps the
 * connection itself in the record, not a copy, and writes a clinic's current name into the
 * `doctor` it is given, so the caller's object changes too.
 */
import { doctorHelper, getLanguageText, nomenclature, parseDate } from '../../localization';
import { getAvailableDate } from '../../messages';
import { getInitialsFromName } from '../../profile';
import type { AssociatedDoctor } from '../model/associated-doctor';
import type { DoctorRecord } from '../model/doctor-record';
import { DoctorStatus } from '../model/doctor-status';
import type { Share } from '../model/share';
import { awayUntilText, displayName, initialsOf, locationText, repliesWithinText, statusText } from './doctor-texts';

/**
 * Gives an empty string where there is no text, so that the callers below can work with a string.
 */
const inLanguage = (text?: string): string => getLanguageText(text) ?? '';

/** Returns the record of a connection's doctor, ready for display. The data about prepayment and subscription are still
 *  missing: `prepareDoctorDetails` adds them. */
export function describeDoctor(share: Share, doctor: AssociatedDoctor, hasFamilyMembers: boolean): DoctorRecord {
  // Doctors who work in a clinic are shown with the clinic's current name.
  if (doctor.parentHospitalId && doctor.parentHospitalName) doctor.doctorInstitution = doctor.parentHospitalName;
  // The initials are taken from this name and not from `displayName`, because a title would count
  // as the first word: "Dr. Anna Lind" would give "DL" instead of "AL". Without a name, the
  // initials are empty and `displayName` returns a substitute text.
  const name = inLanguage(doctor.doctorName);
  const specialtyText = doctorHelper.getSpecialtyText(doctor.doctorSpecialty, doctor.doctorCustomSpecialty);
  return {
    shareId: share._id,
    doctorId: doctor.doctorId,
    childId: share.childId,
    originalShare: share,
    originalDbThread: share,

    name,
    displayName: displayName(doctor.doctorTitle, name),
    initials: initialsOf(name),
    profilePic: doctor.doctorProfileImage || '',
    specialty: doctor.doctorSpecialty,
    specialtyText,
    institutionText: inLanguage(doctor.doctorInstitution),
    aboutText: inLanguage(doctor.doctorAbout),
    languagesText: nomenclature.getText('communicationLanguage', doctor.doctorLanguages),
    locationText: locationText(doctor),
    location: doctor.doctorLocation || 'bg',
    parentHospitalId: doctor.parentHospitalId,
    parentHospitalName: inLanguage(doctor.parentHospitalName),
    experience: doctor.doctorExperience,
    website: doctor.doctorWebsite,
    bookingSite: doctor.doctorBookingSite,
    ratingScore: doctor.doctorRatingScore,
    approved: doctor.doctorApproved,
    isHospital: doctor.isHospital,
    isVemoraSupport: doctor.isVemoraSupport,
    hasAssistant: doctor.doctorHasAssistant,
    protocols: doctor.doctorProtocols,
    assets: doctor.doctorAssets,
    fieldsWhite: doctor.doctorFieldsWhite,
    doctorOrdavioProfileFields: doctor.ordavioProfileFields ?? {},

    ...statusOf(doctor, specialtyText),
    ...availabilityOf(doctor),
    connectApproval: doctor.doctorConnectApproval,
    doctorConsultationPrice: doctor.doctorPrices?.[0],
    onlyVisitedPatients: doctor.doctorPatientSetting?.onlyVisitedPatients,
    doctorPatientSetting: doctor.doctorPatientSetting ?? {},

    dataVisibilityType: share.dataVisibilityType,
    startDate: parseDate(share.startDate),
    endDate: parseDate(share.endDate),
    profileVisible: share.profileVisible,
    patientInitials: hasFamilyMembers ? getInitialsFromName(share.firstName, share.lastName) : '',
  };
}

/**
 * Derives the flags that depend on the state of the connection. Canceled and completed connections
 * count as rejected here. A status such as `RequestSent` sets none of the three flags
 * `isAccepted`, `isWaiting` and `isRejected`, but its text is still visible.
 */
function statusOf({ status, dateCreated, dateStatusUpdated }: AssociatedDoctor, specialtyText: string) {
  const { Accepted, Canceled, Completed, Rejected, Waiting } = DoctorStatus;
  // The status and the specialty exclude each other. A waiting connection shows its status, and
  // `specialtyVisible` is false. An accepted one, or one without a status, hides the status, and
  // `specialtyVisible` then holds the specialty's text itself, which may be empty.
  const statusVisible = Boolean(status) && status !== Accepted;
  return {
    status,
    statusText: statusText(status),
    statusVisible,
    specialtyVisible: !statusVisible && specialtyText,
    isAccepted: status === Accepted,
    isWaiting: status === Waiting,
    isRejected: status === Rejected || status === Canceled || status === Completed,
    dateCreated,
    dateStatusUpdated,
  } as const;
}

/**
 * Collects how fast the doctor replies and until when the doctor is away. Without a date of
 * return, `awayUntilText` has the same empty value as `awayUntilDate`, so no text is formatted.
 */
function availabilityOf(doctor: AssociatedDoctor) {
  const awayUntilDate = getAvailableDate(doctor.doctorAwayMode);
  return {
    responseType: doctor.doctorResponseType,
    repliesWithinText: repliesWithinText(doctor),
    awayMode: doctor.doctorAwayMode,
    awayUntilDate,
    awayUntilText: awayUntilDate && awayUntilText(awayUntilDate),
  };
}
