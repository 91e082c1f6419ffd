import { texts } from '../../localization';
import { type Appointment, appointmentCard, type ThreadRecord } from '../../messages';
import type { Services } from '../../shell/services';

/** Time-out in milliseconds until the new appointment appears in the conversation with the doctor. */
const PATIENCE = 1000;

const idsOf = (thread?: ThreadRecord | null) =>
  (thread?.originalShare.ordavioAppointments ?? []).map(({ od_id }) => String(od_id));

/** Finds the details of a newly booked appointment. The booking partner only reports that the booking was successful.
 *  The details arrive in the conversation with the doctor, shortly before or after this report. */
export class NewAppointment {
  readonly #found = new Map<string, { appointment: Appointment; thread: ThreadRecord }>();
  #onFound = () => {};

  constructor(private readonly services: Pick<Services, 'priceService' | 'reports' | 'user'>) {}

  /** Remembers the appointments that are new in a conversation: those in its record `item` that were missing in the
   *  previous record `oldItem`. */
  note(item?: ThreadRecord | null, oldItem?: ThreadRecord | null): void {
    const known = idsOf(oldItem);
    const added = item?.originalShare.ordavioAppointments?.filter(({ od_id }) => !known.includes(String(od_id))) ?? [];
    for (const appointment of added) this.#found.set(String(appointment.od_id), { appointment, thread: item! });
    if (added.length) this.#onFound();
  }

  /** Forgets the appointments found so far, because they belong to an earlier booking. Called when the partner's site
   *  has loaded any page except the confirmation of a booking. */
  forget(): void {
    this.#found.clear();
  }

  /** Resolves with doctor, time and place of the appointment. Resolves with an empty string if no new appointment was
   *  found, or several. */
  async facts(): Promise<string> {
    if (!this.#found.size)
      await new Promise<void>((resolve) => {
        this.#onFound = resolve;
        setTimeout(resolve, PATIENCE);
      });
    const [booked, ...others] = this.#found.values();
    if (!booked || others.length) return '';
    const { originalShare, otherName, otherParticipant } = booked.thread;
    try {
      const card = appointmentCard(booked.appointment, originalShare, otherParticipant, this.services);
      const place = card.aptInPerson ? card.aptClinic : texts.onlineConsultationHeader;
      const time = [card.niceTime, card.timezoneText && `(${card.timezoneText})`].filter(Boolean).join('\u00a0');
      return `<b>${otherName}\n${time}\n</b>${place ?? ''}`;
    } catch (error) {
      this.services.reports.trackError(error);
      return '';
    }
  }
}
