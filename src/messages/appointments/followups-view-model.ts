/*
 * Prepares a fixed list of follow-ups for one appointment card. The constructor looks up the
 * card's record, derives the title and the list from it, and formats dates and times as text.
 * Opening an entry fires `openEvent` with the original appointment, not with the formatted copy.
 */
import { formatDate, texts } from '../../localization';
import type { Services } from '../../shell/services';
import { ViewModel } from '../../toolkit';
import type { Appointment } from '../model/appointment';
import type { AppointmentCard } from './appointment-card';
import { latestRecord, timeAppointment } from './appointment-times';
import { laterFollowups, mainAppointmentOf } from './followups';

interface Followup {
  originalApt: Appointment;
  date: string;
  time: string;
}

/** List of the follow-up appointments that come after a given appointment. */
export class FollowupsViewModel extends ViewModel<{ openEvent: { ordavioApt: Appointment } }> {
  readonly title: string;
  readonly price: string;
  /**
   * Computed once in the constructor, so later changes to `all` don't show up here.
   */
  readonly appointments: Followup[];

  /**
   * If no record matches the card, the title and the list stay empty, while the price still comes
   * from the card itself.
   */
  constructor(card: AppointmentCard, all: Appointment[], { user }: Pick<Services, 'user'>) {
    super();
    const current = latestRecord(card, all);
    this.title = (current && mainAppointmentOf(current, all)?.aptVideoDesc) ?? '';
    this.price = card.videoPrice;
    const { profileTimezone } = user.customData as { profileTimezone?: string };
    this.appointments = (current ? laterFollowups(current, all) : []).map((originalApt) => {
      const { originalDateTime, timeOfDay } = timeAppointment(originalApt, profileTimezone);
      return {
        originalApt,
        date: formatDate(originalDateTime, 'ddd, dd MMMM yyyy'),
        time: formatDate(timeOfDay, texts._defaultTimeFormat),
      };
    });
  }

  onAppointmentOpen({ originalApt }: Followup): void {
    this.trigger('openEvent', { ordavioApt: originalApt });
  }
}
