/*
 * Holds tables of the fields that requests may carry for the records of an account. Plain names
 * come from `named` and are spread into a table, while `parts` describes what is inside a field.
 * The tables are only data, and `satisfies` checks their form without losing the exact keys of
 * `accountFields` in its type.
 */
import { kept, named, parts, type Shapes } from '../http/shape';

/**
 * A given `dateCreated` replaces the time that `Collection.add` would set, and `Collection.update`
 * takes over a given `dateUpdated` if it is later than the last change.
 */
const times = named('dateCreated dateUpdated');
const name = named('id name');

/**
 * The profile's own `labResults` is `kept`, so results are changed as records of their own, with
 * this table.
 */
const labResult: Shapes = {
  ...times,
  ...named('id name isPanel isActive'),
  values: parts(named('id _id value units isPanel name')),
};

/** Fields of a profile. Requests can't set those marked as `kept`. */
const profile: Shapes = {
  ...times,
  ...named('language firstName lastName birthYear sex allergies personalEmail locationCountry eyeColor hairColor'),
  ...named('bloodType rhesusFactor weight height bodyTemperature bloodGlucose pulseRate respiratoryRate'),
  ...named('weightUnit heightUnit temperatureUnit bloodGlucoseUnit askedForRating asked providerFilter patientType'),
  ...named('notifyByEmail notificationEmail'),
  fullName: parts(named('firstName middleName lastName')),
  birthDate: parts(named('day month year')),
  patientPhone: parts(named('code phoneNumber')),
  bloodPressure: parts(named('systolic diastolic')),
  coreSharedProfile: parts({
    ...named('patientTimezone address address2 city zipCode'),
    region: parts(name),
    state: parts(name),
    sexAtBirth: parts(name),
    insurance: parts(name),
    insurances: parts(named('id name code')),
  }),
  ordavioNotifications: parts(named('email_confirm email_remind sms_remind email_review synced')),
  userId: kept,
  parentId: kept,
  parentFullName: kept,
  ordavio: kept,
  mfaSettings: kept,
  familyMembers: kept,
  labResults: kept,
  oldWeights: kept,
  oldBodyTemperatures: kept,
  oldPulseRates: kept,
  oldRespiratoryRates: kept,
  oldBloodGlucoses: kept,
  oldBloodPressures: kept,
};

/**
 * The four plain fields are those that `saveUpload` takes from a form. `images` has to stay
 * `kept`: its ids are the keys of the stored bytes in `person.files`.
 */
const image: Shapes = {
  ...times,
  ...named('description date type category'),
  docPdfData: parts(named('elementsEdit elementsFill forPatient waitingSign')),
  images: kept,
  thumbnailId: kept,
  thumbnailSize: kept,
  docType: kept,
  received: kept,
  sent: kept,
  isRecording: kept,
  videoProcessing: kept,
  videoUploadFailed: kept,
};

/** Fields of these records, with checks for the values in requests. Each key is also the record's name in request
 *  paths. */
export const accountFields = {
  profile,
  labResult,
  image,
  installedProtocol: {
    ...times,
    ...named('protocolKey doctorId isHospital clientItems serverItems patientClientItems patientServerItems'),
  },
  vitalArchive: { ...times, ...named('type date'), details: parts(named('oldValue oldSystolic oldDiastolic')) },
  feedback: { ...times, ...named('hash text') },
} satisfies Record<string, Shapes>;
