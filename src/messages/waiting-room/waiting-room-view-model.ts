import { format, scheduledDatesHelper, texts } from '../../localization';
import { serviceNow } from '../../shell/requests/service-clock';
import { ObservableObject } from '../../toolkit';
import type { AppointmentCard } from '../appointments/appointment-card';
import type { ThreadRecord } from '../model/thread-record';

/** Time in milliseconds before an appointment at which its waiting room opens. */
export const OPENS_AHEAD = 600_000;

type RoomAppointment = Pick<
  AppointmentCard,
  'aptCanceled' | 'isPastApt' | 'niceHours' | 'niceTime' | 'od_id' | 'originalDateTime' | 'startsAt' | 'timezoneText'
>;

export const isOff = ({ aptCanceled, isPastApt }: Pick<AppointmentCard, 'aptCanceled' | 'isPastApt'>): boolean =>
  aptCanceled || isPastApt;

interface RoomEvents {
  roomOpened: object;
  joinVideoCall: object;
}

/** Waiting room of a video appointment. The conversation keeps this object after the view is closed, and uses it again
 *  when the waiting room is opened next. */
export class WaitingRoomViewModel extends ObservableObject<RoomEvents> {
  appointment?: RoomAppointment;
  isRoomOpen = false;
  /** True if a call is running in the conversation. */
  activeCall = false;
  /** True if the doctor couldn't be notified that the patient is waiting. */
  isNoticeLost = false;
  otherPic = '';
  otherInitials = '';
  otherName = '';

  get waitingForDoctor(): boolean {
    return !this.isRoomOpen && !this.activeCall;
  }

  get showInitials(): boolean {
    return this.activeCall && !this.otherPic;
  }

  get showOtherPic(): boolean {
    return this.activeCall && Boolean(this.otherPic);
  }

  get waitingRoomDate(): string {
    const { niceHours = '', niceTime = '', originalDateTime } = this.appointment ?? {};
    return scheduledDatesHelper.isToday(originalDateTime) ? format(texts.untilTodayAt, niceHours) : niceTime;
  }

  get timezoneText(): string {
    return this.appointment?.timezoneText ?? '';
  }

  get isOff(): boolean {
    return Boolean(this.appointment && isOff(this.appointment));
  }

  get waitingRoomExplanation(): string {
    if (this.activeCall) return format(texts.waitingRoomDoctorJoined, this.otherName);
    if (this.appointment?.aptCanceled) return texts.cancelAppointmentMessage;
    if (this.appointment?.isPastApt) return texts.waitingRoomOver;
    if (!this.isRoomOpen) return texts.waitingRoomClosedDescription;
    return this.isNoticeLost ? texts.doctorNotTold : texts.waitingRoomOpenDescription;
  }

  setIsRoomOpen({ startsAt }: Pick<RoomAppointment, 'startsAt'>): void {
    const wasOpen = this.isRoomOpen;
    this.isRoomOpen = !this.isOff && startsAt.getTime() - OPENS_AHEAD <= serviceNow();
    if (this.isRoomOpen && !wasOpen) this.trigger('roomOpened', {});
  }

  setWaitingRoomData(
    appointment: RoomAppointment,
    activeCall: boolean,
    { otherInitials, otherName, otherPic }: Pick<ThreadRecord, 'otherInitials' | 'otherName' | 'otherPic'>,
  ): void {
    Object.assign(this, { activeCall, appointment, otherInitials, otherName, otherPic });
    this.setIsRoomOpen(appointment);
  }

  onJoinVideoCall(): void {
    this.trigger('joinVideoCall', {});
  }
}
