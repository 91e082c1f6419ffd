/*
 * Turns one record of an appointment into the values that its card displays. Dates and the past or
 * expired state come from the given record, while payment, cancellation and the call button also
 * depend on the latest record with the same `od_id`. `appointmentCard` works out how the two
 * records relate and passes this to `paymentOf` for the payment fields, and `editionParts` adds
 * what the page's global configuration defines. The result is a snapshot: time-dependent fields
 * change only when the card is built again.
 */
import { config } from '../../config';
import type { DoctorRecord, Share } from '../../doctors';
import { calendar, formatDate, parseDate, scheduledDatesHelper, texts } from '../../localization';
import type { DoctorPrice } from '../../payments';
import { serviceNow } from '../../shell/requests/service-clock';
import type { Services } from '../../shell/services';
import { type CardAction, isOffered } from '../cards/card-actions/card-action';
import type { Appointment } from '../model/appointment';
import { latestRecord, type TimedAppointment, timeAppointment, wallClock } from './appointment-times';
import { laterFollowups } from './followups';

/** Fields of an appointment for its card, for the strip above the messages and for the waiting room. */
export interface AppointmentCard
  extends Pick<
    TimedAppointment,
    | 'aptClinic'
    | 'aptId'
    | 'aptInPerson'
    | 'aptVideoDesc'
    | 'aptVideoDuration'
    | 'isPastApt'
    | 'od_id'
    | 'originalDateTime'
    | 'paymentDateExpired'
    | 'siteLocation'
    | 'startsAt'
    | 'timezoneText'
  > {
  isDoctor: false;
  niceTime: string;
  niceHours: string;
  /** True if the card is hidden, because a newer record of the appointment has its own card. */
  aptHidden: boolean;
  /**
   * Also true for an older record of a moved appointment, even if the appointment itself still
   * takes place.
   */
  aptCanceled: boolean;
  /**
   * Doesn't take cancellation into account, so code that looks for a call to join has to check
   * `aptCanceled` too, as `nextCall` does.
   */
  callBtnVisible: boolean;
  aptNotes?: string;

  videoPaid?: boolean;
  needsPay?: boolean;
  /** true if the appointment costs money, whether or not the patient has already paid */
  hasPay?: boolean;
  /**
   * Formatted price whether or not payment is due, whereas `showVideoPrice` is empty unless
   * payment is due, made or cancelled.
   */
  videoPrice: string;
  videoPriceInfo?: DoctorPrice;
  showVideoPrice: string;
  /**
   * Stays true on an older record's card while the latest record awaits payment. `needsPay` is
   * false there, so that only the newest card asks for money.
   */
  shouldPay?: boolean;
  allowPay?: boolean;
  payVideoText?: string;
  payDateFormatted?: string;
  paymentPossibleOnText?: string;
  payCancelled?: boolean;
  cancelNotPaidDate?: Date | null;
  paymentWarningDesc?: string;
  refundDesc?: string;
  showFollowups: boolean;

  /** Buttons that a clinic's scripts add. */
  aptActions: CardAction[];
  dangerText: string;
}

type Needs = Pick<Services, 'priceService' | 'user'>;

/**
 * Errors from unreadable records aren't handled here. `prepareAppointmentCard` catches them,
 * reports them and returns no card.
 */
export function appointmentCard(
  appointment: Appointment,
  share: Share,
  doctor: DoctorRecord,
  services: Needs,
): AppointmentCard {
  const { profileTimezone } = services.user.customData as { profileTimezone?: string };
  const timed = timeAppointment(appointment, profileTimezone);
  const all = share.ordavioAppointments ?? [];
  // Only the latest record of an appointment has the current payment and cancellation.
  const latest = latestRecord(appointment, all);
  // With records "a" and then "b" of one appointment, this is true for "a" and false for "b". It
  // is also false if the share has no record of the appointment.
  const isSuperseded = Boolean(latest && latest.aptId !== appointment.aptId);
  const isCanceledByLatest = Boolean(latest?.oldCanceled?.includes(appointment.aptId));
  // The payment or refund may be stored on any record of the appointment, so all of them are
  // searched. The given record is added because the share may no longer contain it.
  const isRefunded =
    isCanceledByLatest && [appointment, ...all].some((one) => isSame(one, appointment) && wasPaid(one));
  // If the appointment was moved, it has a newer record. This older record then counts as cancelled.
  const aptCanceled = Boolean(appointment.aptCanceled || latest?.aptCanceled) || isSuperseded;
  const [date, hours] = config.us_culture ? ['ddd, MMMM d, ', 'h:mm tt'] : ['ddd, d MMMM, ', 'HH:mm'];
  // The day comes from `originalDateTime` and the time from `timeOfDay`, whose date can be a fixed
  // one. Swapping them would show a wrong day, or a wrong hour when summer time begins.
  const day = formatDate(timed.originalDateTime, date);
  return {
    isDoctor: false,
    aptId: timed.aptId,
    od_id: timed.od_id,
    aptClinic: timed.aptClinic,
    aptInPerson: timed.aptInPerson,
    aptVideoDesc: timed.aptVideoDesc,
    aptVideoDuration: timed.aptVideoDuration,
    siteLocation: timed.siteLocation,
    startsAt: timed.startsAt,
    originalDateTime: timed.originalDateTime,
    timezoneText: timed.timezoneText,
    isPastApt: timed.isPastApt,
    paymentDateExpired: timed.paymentDateExpired,
    niceTime: day + formatDate(timed.timeOfDay, texts._defaultTimeFormat),
    niceHours: formatDate(timed.timeOfDay, hours),
    aptHidden: isSuperseded && !isCanceledByLatest,
    aptCanceled,
    callBtnVisible: Boolean(latest) && !latest?.videoPendingPay && !latest?.aptInPerson && !timed.isPastApt,
    aptNotes: config.featuresConfig.appointmentNotesEnabled ? appointment.od_appointment?.details?.notes : undefined,
    ...paymentOf(latest, { aptCanceled, isRefunded, isSuperseded, zone: timed.zone }, doctor, services),
    showFollowups: Boolean(latest && laterFollowups(latest, all).length),
    ...editionParts(timed, doctor),
  };
}

/**
 * Compares as strings, so that the number 7 and the text "7" count as the same appointment.
 */
const isSame = (one: Appointment, other: Appointment) => String(one.od_id) === String(other.od_id);
/**
 * A refund object counts as proof of payment, whatever its amount.
 */
const wasPaid = ({ paymentRefund, videoPaid }: Appointment) => Boolean(videoPaid || paymentRefund);

interface CardState {
  aptCanceled: boolean;
  isRefunded: boolean;
  isSuperseded: boolean;
  zone?: string;
}

type PaymentParts = Partial<AppointmentCard> & Pick<AppointmentCard, 'showVideoPrice' | 'videoPrice'>;

/**
 * Reads the payment from the latest record, then uses the card's state to keep an older card from
 * showing that payment as its own.
 */
function paymentOf(
  latest: Appointment | undefined,
  { aptCanceled, isRefunded, isSuperseded, zone }: CardState,
  doctor: DoctorRecord,
  { priceService }: Needs,
): PaymentParts {
  if (!latest) return { showVideoPrice: '', videoPrice: '' };
  // The doctor's general price applies only if the record has no price object. A record with a
  // price of 0 keeps it, so a voucher appointment doesn't fall back to the doctor's price.
  const price = latest.aptVideoPrice ?? doctor.doctorConsultationPrice;
  // A price of 0 isn't shown. It means that a voucher or a subscription has paid for the appointment.
  const videoPrice = price?.price ? priceService.formatPrice(price.price, price.sign) : '';
  const shouldPay = Boolean(latest.videoPendingPay);
  const needsPay = shouldPay && !isSuperseded;
  const videoPaid = Boolean(latest.videoPaid) && !isSuperseded;
  // A cancelled appointment alone isn't enough: either the latest record says that its payment was
  // cancelled, or an older payment or refund was found.
  const payCancelled = aptCanceled && (Boolean(latest.videoPaymentCancelled) || isRefunded);
  const cancelNotPaidDate = parseDate(latest.cancelNotPaidDate);
  const { amount = 0, currency = '' } = latest.paymentRefund ?? {};
  return {
    videoPaid,
    needsPay,
    hasPay: videoPaid || needsPay,
    videoPrice,
    videoPriceInfo: price,
    ...(shouldPay && { shouldPay, ...payButton(latest, videoPrice, doctor) }),
    payCancelled,
    cancelNotPaidDate,
    paymentWarningDesc: needsPay && cancelNotPaidDate ? warningOf(cancelNotPaidDate, zone) : undefined,
    showVideoPrice: shouldPay || videoPaid || payCancelled ? videoPrice : '',
    refundDesc: amount > 0 ? texts.aptRefundDesc.replace('{0}', priceService.formatPrice(amount, currency)) : undefined,
  };
}

/**
 * Called only while a payment is pending. A voucher takes precedence over a subscription, and the
 * price appears on the button only if the doctor accepts neither.
 */
function payButton(
  { videoAllowPayDate }: Appointment,
  price: string,
  { patientSubscrAccepted, patientVoucherAccepted }: DoctorRecord,
): Partial<AppointmentCard> {
  const first = parseDate(videoAllowPayDate);
  // Payment opens at the device's midnight on the first day, not at the exact time given: 30
  // March, 15:00 allows it from 30 March, 00:00. The copy is needed because `setHours` changes its
  // date, and `first` is still formatted below.
  const allowPay = !first || new Date(first).setHours(0, 0, 0, 0) <= serviceNow();
  // `first` can't be null in the second branch, because a missing date sets `allowPay` to true.
  const payDateFormatted = allowPay ? undefined : formatDate(first!, scheduledDatesHelper.FORMAT2);
  return {
    allowPay,
    payDateFormatted,
    paymentPossibleOnText: payDateFormatted && texts.paymentPossibleOn.replace('{date}', payDateFormatted),
    payVideoText: patientVoucherAccepted
      ? texts.payVoucherButton
      : patientSubscrAccepted
        ? texts.paySubscrButton
        : `${texts.payButton} ${price}`.trim(),
  };
}

/** Returns the warning that the appointment will be cancelled if it isn't paid by the deadline `until`. After the
 *  deadline, the warning says only that the appointment will be cancelled. */
function warningOf(until: Date, zone?: string): string {
  if (until.getTime() < serviceNow()) return texts.videoNoPaymentDesc;
  const { originalDateTime, timeOfDay } = wallClock(until, zone);
  // Both dates are converted to the same zone before their days are compared. A deadline at 23:00
  // UTC on 28 March is 01:00 on 29 March in Sofia, so the date must be shown there even if the
  // device is still on the 28th.
  const isToday = scheduledDatesHelper.areDatesInSameDay(
    originalDateTime,
    wallClock(calendar.minute, zone).originalDateTime,
  );
  const day = isToday ? '' : `${formatDate(originalDateTime, scheduledDatesHelper.FORMAT2)}, `;
  return texts.videoPayWithinDesc.replace('{time}', day + formatDate(timeOfDay, texts._defaultTimeFormat));
}

interface EditionConfig {
  aptCardActions?: CardAction[];
  aptDangerTextConfig?: Pick<CardAction, 'hidden' | 'text'>;
}

/** Returns the buttons and the warning that a clinic's scripts add to the card. */
function editionParts(
  appointment: TimedAppointment,
  { bookingSite, displayName: name, doctorId: id, fieldsWhite, specialty }: DoctorRecord,
): Pick<AppointmentCard, 'aptActions' | 'dangerText'> {
  type Api = { VemoraPatientApp?: { UIConfig?: { appointmentsUIConfig?: EditionConfig } } };
  // Read anew for each card, so a configuration that a script sets later applies to cards built
  // after that. Without one, the card gets no buttons and an empty warning.
  const { aptCardActions = [], aptDangerTextConfig } =
    (globalThis as Api).VemoraPatientApp?.UIConfig?.appointmentsUIConfig ?? {};
  const doctor = { id, name, bookingSite, fieldsWhite, specialty };
  return {
    aptActions: aptCardActions.filter((action) => isOffered(action, appointment, doctor)),
    dangerText: aptDangerTextConfig && isOffered(aptDangerTextConfig, appointment) ? aptDangerTextConfig.text : '',
  };
}
