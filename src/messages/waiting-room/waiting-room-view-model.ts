import { calendar, format, scheduledDatesHelper, texts } from '../../localization';
import { serviceNow } from '../../shell/requests/service-clock';
import { ObservableObject } from '../../toolkit';
import type { AppointmentCard } from '../appointments/appointment-card';
import type { ThreadRecord } from '../model/thread-record';

/** before the appointment, in milliseconds */
const OPENS_AHEAD = 600_000;

export type RoomAppointment = Pick<
  AppointmentCard,
  'niceHours' | 'niceTime' | 'originalDateTime' | 'startsAt' | 'timezoneText'
>;

interface RoomEvents {
  roomOpened: object;
  joinVideoCall: object;
}

/** The room before a video appointment. It outlives its view: the conversation opens it again. */
export class WaitingRoomViewModel extends ObservableObject<RoomEvents> {
  isRoomOpen = false;
  waitingForDoctor = false;
  /** the doctor is in the call */
  activeCall = false;
  otherPic = '';
  otherInitials = '';
  waitingRoomExplanation = '';
  waitingRoomDate = '';
  timezoneText = '';
  #unfollow?: () => void;

  get showInitials(): boolean {
    return this.activeCall && !this.otherPic;
  }

  get showOtherPic(): boolean {
    return this.activeCall && Boolean(this.otherPic);
  }

  setIsRoomOpen({ startsAt }: Pick<RoomAppointment, 'startsAt'>): void {
    const opensAt = startsAt.getTime() - OPENS_AHEAD;
    this.isRoomOpen = false;
    this.#unfollow?.();
    if (opensAt < serviceNow()) this.#open();
    else this.#unfollow = calendar.at(opensAt, () => this.#open());
  }

  setWaitingRoomData(
    appointment: RoomAppointment,
    activeCall: boolean,
    { otherInitials, otherName, otherPic }: Pick<ThreadRecord, 'otherInitials' | 'otherName' | 'otherPic'>,
  ): void {
    this.setIsRoomOpen(appointment);
    const { niceHours, niceTime, originalDateTime, timezoneText } = appointment;
    const isToday = scheduledDatesHelper.isToday(originalDateTime);
    this.waitingRoomDate = isToday ? format(texts.untilTodayAt, niceHours) : niceTime;
    this.waitingForDoctor = !this.isRoomOpen && !activeCall;
    this.waitingRoomExplanation = activeCall
      ? format(texts.waitingRoomDoctorJoined, otherName)
      : this.isRoomOpen
        ? texts.waitingRoomOpenDescription
        : texts.waitingRoomClosedDescription;
    Object.assign(this, { activeCall, otherInitials, otherPic, timezoneText });
  }

  /** Whether the doctor knows that somebody waits. */
  showNotice(isTold: boolean): void {
    if (!this.activeCall) this.waitingRoomExplanation = isTold ? texts.waitingRoomOpenDescription : texts.doctorNotTold;
  }

  onJoinVideoCall(): void {
    this.trigger('joinVideoCall', {});
  }

  #open(): void {
    this.isRoomOpen = true;
    this.trigger('roomOpened', {});
  }
}
