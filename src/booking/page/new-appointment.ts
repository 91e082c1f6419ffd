import { texts } from '../../localization';
import { type Appointment, appointmentCard, type ThreadRecord } from '../../messages';
import type { Services } from '../../shell/services';

/** Milliseconds in which the conversation has heard of a booking. */
const PATIENCE = 1000;

const idsOf = (thread?: ThreadRecord | null) =>
  (thread?.originalShare.ordavioAppointments ?? []).map(({ od_id }) => String(od_id));

/** The partner only says that something was booked. What it was stands in the doctor's conversation, a moment before or
 *  after. */
export class NewAppointment {
  readonly #found = new Map<string, { appointment: Appointment; thread: ThreadRecord }>();
  #onFound = () => {};

  constructor(private readonly services: Pick<Services, 'priceService' | 'reports' | 'user'>) {}

  /** A conversation has changed. */
  note(item?: ThreadRecord | null, oldItem?: ThreadRecord | null): void {
    const known = idsOf(oldItem);
    const added = item?.originalShare.ordavioAppointments?.filter(({ od_id }) => !known.includes(String(od_id))) ?? [];
    for (const appointment of added) this.#found.set(String(appointment.od_id), { appointment, thread: item! });
    if (added.length) this.#onFound();
  }

  /** What came before the last page has nothing to do with what is booked there. */
  forget(): void {
    this.#found.clear();
  }

  /** With whom, when and where. Nothing when nobody can tell. */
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
