/*
 * Describes the fields that requests may carry for `share` and `message` records. The nested parts
 * are constants that the two tables at the end put together, so each constant has to stand above
 * the table that uses it. `doctorPrepayment` is part of both tables, and a change to it affects
 * both kinds of record. Only `isOutgoing` is closed to requests.
 */
import { kept, named, parts, type Shapes } from '../http/shape';

const times = named('dateCreated dateUpdated');
/**
 * Used for the doctor's two prices and for the video price of an appointment. `subscriptionPrice`
 * needs its own parts, because it has a `currency` instead of a `sign`.
 */
const price = parts(named('price sign'));

/**
 * `times` isn't spread here, as it would also add `dateUpdated`; this part has `dateStatusUpdated`
 * instead. Its `dateCreated` is separate from the one of the surrounding `share`.
 */
const associatedDoctor = parts({
  ...named('doctorId doctorName doctorInstitution doctorSpecialty doctorCustomSpecialty doctorAbout doctorTitle'),
  ...named('doctorApproved doctorProfileImage doctorProfileImageId doctorExperience doctorLocation doctorCityName'),
  ...named('doctorWebsite doctorBookingSite doctorLanguages doctorConnectApproval doctorAwayMode doctorResponseType'),
  ...named('doctorPrepaymentType doctorHasAssistant doctorProtocols doctorFieldsWhite ordavioProfileFields'),
  ...named('isHospital parentHospitalId parentHospitalName isVemoraSupport status dateCreated dateStatusUpdated'),
  ...named('name message lastMessageDate lastMessageText unreadMessages'),
  // `doctorFieldsWhite` and `ordavioProfileFields` have these other names when the application sends a new connection.
  ...named('fieldsWhite doctorOrdavioProfileFields'),
  doctorPrices: price,
  doctorDepositPrice: price,
  doctorPrepaymentSetting: parts(named('consultationDuration noConsultationEnd')),
  doctorSubscriptionSetting: parts(named('approveSubscription subscriptionPlans')),
  doctorPatientSetting: parts(named('onlyVisitedPatients isBusyDoctor denyAsk hasVideoCalendar coordinators')),
  doctorRatingScore: parts(named('avg count')),
  doctorAcceptedVouchers: parts(named('voucher_policy')),
  doctorAssets: parts(named('isIsolated groupCode isolationName')),
});

/**
 * This is a finished part, not a set of names to spread: the tables use it whole, as the value of
 * a field.
 */
const doctorPrepayment = parts(
  named('provider originalAmount originalCurrency date paymentId paymentEndDate responseHours isDepositPrepayment'),
);

/**
 * `share` holds this part under the name `ordavioAppointments`. A refund has `amount` and
 * `currency`, so `price` doesn't fit it.
 */
const appointment = parts({
  ...named('aptId od_id aptDate aptVideoDuration aptVideoDesc aptInPerson aptClinic siteLocation aptCanceled'),
  ...named('oldCanceled videoPendingPay videoPaid videoAllowPayDate videoPaymentCancelled cancelNotPaidDate'),
  od_appointment: parts(named('date time datetimeUTC group block_ids in_group in_block details')),
  aptVideoPrice: price,
  paymentRefund: parts(named('amount currency')),
});

/**
 * Names are nested up to three levels below `share`: in the notation of `valuesAt`, a
 * participant's name is "groupChat.participants.participantData.name". The flag `isGroupChat` is
 * outside this part, in `share` itself.
 */
const groupChat = parts({
  ...named('groupChatId groupChatName groupChatCode isAnonymousChat isDiscussionChat isCoordinatorChat'),
  ...named('isDoctorToDoctorChat isMutedChat'),
  settings: parts(named('withoutChatParticipantsInfo')),
  participants: parts({
    ...named('participantId participantParentId isDoctor isExcluded isChatOrganizer isCoordinator'),
    participantData: parts(named('name sex birthDate birthYear profileImageId title specialty customSpecialty')),
  }),
});

/**
 * The shorthand entries `associatedDoctor`, `doctorPrepayment` and `groupChat` take their field
 * names from the constants, so renaming such a constant also renames the field in requests.
 */
const share: Shapes = {
  ...times,
  ...named('shortId childId firstName lastName language visible profileVisible dataVisibilityType startDate endDate'),
  ...named('lastSeenMessageDate isVemoraRequest requestStatus requestUrgent paymentRequired waitPaymentCase currency'),
  ...named('isCustomRequest isSpecialistDeleted isDetached dateAnswered isGroupChat'),
  associatedDoctor,
  requestData: parts(named('requestName specialty language urgent')),
  promoCode: parts(named('code discount')),
  customConnection: parts(named('withoutPrepayment')),
  payments: parts(named('id paymentId type status provider patientCancelled paymentEndDate settleDate')),
  doctorPrepayment,
  currentSubscription: parts({
    ...named('planConsultations planMonths remainingCount status expiryDate expired date'),
    subscriptionPrice: parts(named('price currency')),
    planConsultationSetting: parts(named('consultationDuration noConsultationEnd')),
  }),
  ordavioAppointments: appointment,
  groupChat,
};

/**
 * Here `images` is a plain field that a request can set, unlike in the `image` records of an
 * account, where the upload fills it. The shorthand `doctorPrepayment` ties the field's name to
 * the constant, as in `share`.
 */
const message: Shapes = {
  ...times,
  ...named('shareId date message userId images isUrgent systemMessageType isSystemMessageCard uiMessageType'),
  ...named('callRequestStart groupCallRequestStart callRequestEnd callId isAudioCall useVP8 version deviceConfig'),
  ...named('callConnected callDuration hasRecording recordingsReady conclusion conclusionType rated rating ratingText'),
  ...named('isVemoraRequest requestTaken casePaymentRequest customMessageData botData'),
  isOutgoing: kept,
  messageSender: parts(named('userId isDoctor')),
  audio: parts(named('_id images audioDuration')),
  iceServers: parts(named('url username credential')),
  recordings: parts(named('name imageId')),
  paymentMessage: parts({
    ...named('id type status price currency providerPrice providerCurrency isPaidService serviceDesc paidServiceName'),
    ...named('availableDeposit requestPrice paymentEndDate patientCancelled'),
  }),
  rejectFeedback: parts(named('reasons')),
  doctorPrepayment,
  assistantMessage: parts(named('welcome bye messages _date _id skip')),
  campaign: parts(named('name messages visible')),
};

/** Fields of connections with doctors, and of the messages in them. */
export const conversationFields = { share, message };
