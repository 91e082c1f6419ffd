import { texts } from '../../localization';
import { type Appointment, appointmentCard, type ThreadRecord } from '../../messages';
import type { Services } from '../../shell/services';

/** Longest time in milliseconds to wait for the details of a new appointment. */
const PATIENCE = 1000;

const idsOf = (thread?: ThreadRecord | null) =>
  (thread?.originalShare.ordavioAppointments ?? []).map(({ od_id }) => String(od_id));

/** Finds a new appointment in the conversations, because the booking partner reports a booking without details. */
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

  /** Forgets the appointments of earlier bookings. */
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
